import { automatic } from './automatic';
import { testDays } from './play';

testDays('automatic', automatic, 10);

import { automatic } from './byItself';
import { testDays } from './play';

testDays('byItself', automatic, 10);

import { byItself } from './byItself';
import { testDays } from './play';

testDays('byItself', byItself, 10);

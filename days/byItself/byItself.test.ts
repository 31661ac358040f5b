import { byItself } from '.';
import { testDays } from '../play';

testDays('byItself', byItself, 10);

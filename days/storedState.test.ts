import { testDays } from './play';
import { storedState } from './storedState';

testDays('storedState', storedState, 8);

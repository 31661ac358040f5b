import { testDays } from './play';
import { storedState } from './memories';

testDays('memories', storedState, 8);

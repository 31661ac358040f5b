import { testDays } from './play';
import { memories } from './memories';

testDays('memories', memories, 8);

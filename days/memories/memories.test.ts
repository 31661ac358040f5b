import { testDays } from '../play';
import { memories } from '.';

testDays('memories', memories, 10);

import { testDays } from './play';
import { transports } from './roads';

testDays('roads', transports, 5);

import { testDays } from './play';
import { transports } from './transports';

testDays('transports', transports, 5);

import { testDays } from './play';
import { roads } from './roads';

testDays('roads', roads, 5);

import { leave } from './endings';

afterEach(leave);

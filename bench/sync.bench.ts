/** @jest-environment ./e2e/environment.js */
import { newPerson } from '../e2e/app';
import { homeOfLamps } from './home';
import { expectAtMost } from './measure';

const LAMPS = 1000;
/** Time for everything that follows the ping of so many lamps. */
const REST_MS = 5000;

test('joining a large home that is in sync sends no requests that change it', async () => {
  const person = await newPerson({ homes: [homeOfLamps(LAMPS, 300)] });
  await person.comeHome();
  await person.page.waitForTimeout(REST_MS);
  const changes = person.loggedRequests('cloud').filter(what => /^(POST|PUT|DELETE) \/api-home/.test(what));
  expectAtMost(`Requests that change the cloud's records when ${LAMPS} lamps join`, changes.length, 0, changes[0] ?? '');
});

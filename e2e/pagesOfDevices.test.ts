import { complaintsIn } from './pages';

test('every page of devices opens, complains of nothing, and goes back', async () => {
  expect(await complaintsIn('devices')).toEqual([]);
}, 240_000);

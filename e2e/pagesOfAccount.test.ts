import { complaintsIn } from './pages';

test('every page of the account opens, complains of nothing, and goes back', async () => {
  expect(await complaintsIn('account')).toEqual([]);
}, 240_000);

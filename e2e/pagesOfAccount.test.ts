import { errorsOnPages } from './pages';

test('every page of the account opens, complains of nothing, and goes back', async () => {
  expect(await errorsOnPages('account')).toEqual([]);
}, 240_000);

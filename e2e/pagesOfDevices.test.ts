import { errorsOnPages } from './pages';

test('every page of devices opens, complains of nothing, and goes back', async () => {
  expect(await errorsOnPages('devices')).toEqual([]);
}, 240_000);

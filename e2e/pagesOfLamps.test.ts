import { errorsOnPages } from './pages';

test('every page of lamps opens, complains of nothing, and goes back', async () => {
  expect(await errorsOnPages('lamps')).toEqual([]);
}, 240_000);

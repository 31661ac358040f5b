import { errorsOnPages } from './pages';

test('every page of scenes opens, complains of nothing, and goes back', async () => {
  expect(await errorsOnPages('scenes')).toEqual([]);
}, 240_000);

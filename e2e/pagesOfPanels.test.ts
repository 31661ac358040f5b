import { errorsOnPages } from './pages';

test('every page of panels opens, complains of nothing, and goes back', async () => {
  expect(await errorsOnPages('panels')).toEqual([]);
}, 240_000);

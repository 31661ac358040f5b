import { errorsOnPages } from './pages';

test('every page of systems opens, complains of nothing, and goes back', async () => {
  expect(await errorsOnPages('systems')).toEqual([]);
}, 240_000);

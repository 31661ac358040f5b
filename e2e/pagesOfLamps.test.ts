import { complaintsIn } from './pages';

test('every page of lamps opens, complains of nothing, and goes back', async () => {
  expect(await complaintsIn('lamps')).toEqual([]);
}, 240_000);

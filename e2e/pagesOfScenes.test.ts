import { complaintsIn } from './pages';

test('every page of scenes opens, complains of nothing, and goes back', async () => {
  expect(await complaintsIn('scenes')).toEqual([]);
}, 240_000);

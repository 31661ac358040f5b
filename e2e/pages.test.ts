import { routes } from '../app/core/routes';
import '../app/screens/routes';
import { pages, parts } from './pages';

test('every route is opened by one of the page tests', () => {
  const known = ['Welcome', 'Main', ...Object.values(parts).flat().flatMap(area => Object.keys(pages[area]))];
  expect(Object.keys(routes).filter(route => !known.includes(route))).toEqual([]);
});

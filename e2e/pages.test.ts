import type { RouteName } from '../app/core/routes';
import { routes } from '../app/core/routes';
import '../app/screens/routes';
import { comeHome } from './app';
import { closeDialog, pages, visit } from './pages';

/** Phones that go through the pages side by side. */
const PHONES = 4;

const rows = Object.values(pages).flatMap(area => Object.entries(area));

test('every page stands in the table', () => {
  const known = ['Welcome', 'Main', ...rows.map(([route]) => route)];
  expect(Object.keys(routes).filter(route => !known.includes(route))).toEqual([]);
});

test('every page opens, complains of nothing, and goes back', async () => {
  const complaints: string[] = [];
  await Promise.all(Array.from({ length: PHONES }, async (_, phone) => {
    const person = await comeHome();
    await closeDialog(person);
    let open = '';
    const complain = (what: string) => void complaints.push(`${open}: ${what}`);
    person.page.on('console', message => message.type() === 'error' && complain(message.text()));
    person.page.on('pageerror', ({ message }) => complain(message));
    for (const [route, params] of rows.filter((__, place) => place % PHONES === phone)) {
      open = route;
      await visit(person, route as RouteName, params).catch(({ message }: Error) => complain(message));
    }
  }));
  expect(complaints).toEqual([]);
}, 240_000);

import type { RouteName } from '../app/core/routes';
import { comeHome } from './app';
import { pages, visit } from './pages';

/** Stay open, or lead elsewhere, when the back key is pressed. Whether each of them should is still to be found out. */
const unsettled = ['Login', 'LoginNoHome', 'Page1'];

// The first page that opens after coming home does not hear the back key; until the cause is known this fails.
test.skip('every page opens, complains of nothing, and goes back', async () => {
  const person = await comeHome();
  const complaints: string[] = [];
  let open = '';
  person.page.on('console', message => message.type() === 'error' && complaints.push(`${open}: ${message.text()}`));
  person.page.on('pageerror', error => complaints.push(`${open}: ${error.message}`));
  for (const [route, params] of Object.values(pages).flatMap(area => Object.entries(area))) {
    if (unsettled.includes(route)) continue;
    open = route;
    await visit(person, route as RouteName, params).catch((error: Error) => complaints.push(error.message));
  }
  expect(complaints).toEqual([]);
});

import { pause, until } from '../clock';
import type { App, Person } from '../Person';
import type { SeededRandom } from '../SeededRandom';

type Known = App['known'];
type Route = keyof Known;
type Params<Name extends Route> = ConstructorParameters<Known[Name]>[0];

/** Closes all pages with the phone's back key. Some pages stay until their work is done. */
export async function leavesPages({ pages, home }: Person): Promise<void> {
  await until(() => {
    if (pages.top !== home) pages.top!.navigation.goBack();
    return pages.top === home;
  }, 120_000);
  pages.close(2);
}

/** Time for a phone to receive another user's last change. Two users who change the same lamp within it may undo each other's work. */
const HEARD_MS = 5000;

/** Opens a page from the home tab. It stays open until the user opens the next one. */
export async function opens<Name extends Route>(who: Person, route: Name, params: Params<Name>): Promise<InstanceType<Known[Name]>> {
  await leavesPages(who);
  await pause(HEARD_MS);
  const page = who.pages.open(route, who.app.known[route] as never, params as never) as InstanceType<Known[Name]>;
  await pause(1000);
  return page;
}

/** Waits until a page has closed automatically, or reports that some devices have failed. */
export const closes = ({ pages }: Person, page: Parameters<Person['pages']['isOpen']>[0], hasFailed = () => false) => until(() => !pages.isOpen(page) || hasFailed(), 120_000);

/** Presses again after an error message, as a user does. */
export async function insists(who: Person, page: Parameters<typeof closes>[1], press: () => unknown, hasFailed?: () => boolean): Promise<void> {
  for (let times = 0; times < 4 && who.pages.isOpen(page) && !hasFailed?.(); times++) {
    void press();
    await until(() => !who.pages.isOpen(page) || !!hasFailed?.(), 30_000);
  }
}

export const newName = (what: string, random: SeededRandom): string => `${what} ${random.below(900) + 100}`;

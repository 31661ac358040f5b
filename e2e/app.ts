import { gunzipSync } from 'node:zlib';
import type { Browser, BrowserContext, Locator, Page } from 'playwright-core';
import type { RouteName } from '../app/core/routes';
import { demoLogin } from '../sim/cloud/rest/seed';
import { startInstallation, type InstallationOptions, type RunningInstallation } from '../sim/start';
import { atTheEnd } from './endings';
import { bringAlong, type Kept } from './store';

type Role = Parameters<Page['getByRole']>[0];

/** The app treats two taps at the same place within this time as a double tap. */
const DOUBLE_TAP_MS = 300;
const SAME_PLACE = 24;

declare global {
  /** Provided by `environment.js`. */
  function openBrowser(): Promise<Browser>;

  interface Window {
    lastTap?: { at: number; x: number; y: number };
  }
}

/** A user with a phone, and the installation to which the phone is connected. */
export class Person {
  constructor(
    readonly page: Page,
    readonly context: BrowserContext,
    readonly running: RunningInstallation,
  ) {}

  find(name: string | RegExp, role: Role = 'button') {
    return this.page.getByRole(role, { name, exact: typeof name === 'string' }).first();
  }

  /** Taps like a finger. Waits if needed, so that two taps at the same place don't become a double tap. */
  async tap(name: string | RegExp, role: Role = 'button'): Promise<void> {
    const target = this.find(name, role);
    const last = await this.page.evaluate(() => window.lastTap);
    if (last && Date.now() - last.at < DOUBLE_TAP_MS) {
      // Waits until the target has stopped sliding or scrolling.
      await target.click({ trial: true });
      const box = await target.boundingBox();
      // The target was on a page that has closed. Taps the next one with this name.
      if (!box) return this.tap(name, role);
      const { x, y, width, height } = box;
      const left = last.at + DOUBLE_TAP_MS - Date.now();
      if (left > 0 && Math.hypot(x + width / 2 - last.x, y + height / 2 - last.y) < SAME_PLACE) await this.page.waitForTimeout(left);
    }
    await target.click();
  }

  /** Drags a row by its handle, in a list that is being sorted. */
  async moveRow(name: string, rows: number): Promise<void> {
    const { x, y, width, height } = (await this.find(name, 'listitem').boundingBox())!;
    const { mouse } = this.page;
    await mouse.move(x + width - 30, y + height / 2);
    await mouse.down();
    await mouse.move(x + width - 30, y + (rows + 0.5) * height, { steps: 10 });
    await mouse.up();
  }

  async sees(text: string | RegExp, withinMs = 10_000): Promise<void> {
    await this.visible(text).waitFor({ timeout: withinMs });
  }

  async seesNoMore(text: string | RegExp): Promise<void> {
    await this.visible(text).waitFor({ state: 'hidden', timeout: 10_000 });
  }

  /** Finds visible text only, as hidden tabs and pages may contain the same. */
  private visible(text: string | RegExp) {
    return this.page.getByText(text, { exact: typeof text === 'string' }).filter({ visible: true }).first();
  }

  async open(query = ''): Promise<void> {
    await this.page.goto(this.running.installation.url + query);
    await this.started();
  }

  async reload(): Promise<void> {
    await this.page.reload();
    await this.started();
  }

  /** Waits until the app has loaded and left its start screen. This may take long, especially on a busy machine. */
  private async started(): Promise<void> {
    await this.page.getByRole('button').or(this.page.getByRole('tab')).first().waitFor({ timeout: 40_000 });
  }

  /** Opens a screen directly, without the pages that lead to it. */
  async openRoute(route: RouteName, params: object): Promise<void> {
    await this.inStack({ route, params });
  }

  /** The screen that lies on top. */
  frontRoute(): Promise<string> {
    return this.inStack();
  }

  /** Runs in the page, so its code must not need helper functions from the compiler. */
  private inStack(opened?: { route: string; params: object }): Promise<string> {
    return this.page.evaluate(wanted => {
      interface Navigation { push(route: string, params: object): void; getState(): { routes: { name: string }[] } }
      interface Fiber { memoizedProps?: { navigation?: Navigation }; child?: Fiber; sibling?: Fiber; stateNode: { current: Fiber } }
      const navigationIn = (fiber?: Fiber): Navigation | undefined =>
        fiber && (fiber.memoizedProps?.navigation ?? navigationIn(fiber.child) ?? navigationIn(fiber.sibling));
      const root = document.getElementById('root') as unknown as Record<string, Fiber>;
      // This key leads to one of React's two trees. Which of them is shown alternates with each render.
      const shown = root[Object.keys(root).find(key => key.startsWith('__reactContainer'))!].stateNode.current;
      const navigation = navigationIn(shown)!;
      if (wanted) navigation.push(wanted.route, Object.assign(wanted.params, { callback: () => {} }));
      const { routes } = navigation.getState();
      return routes[routes.length - 1].name;
    }, opened);
  }

  async logIn({ account, password } = demoLogin): Promise<void> {
    // The form of an earlier log-in may still slide out.
    await this.page.getByLabel('Account', { exact: true }).last().fill(account);
    await this.page.getByLabel('Password', { exact: true }).last().fill(password);
    await this.tap('I have read and agree', 'checkbox');
    await this.tap('Log in');
  }

  /** Closes the dialog about the personal version, which appears at the first visit of the home tab. */
  async closePersonalVersion(): Promise<void> {
    await this.sees('Lumeno Personal Version');
    await this.tap('Cancel');
    await this.seesNoMore('Lumeno Personal Version');
  }

  /** Starts the app for the first time, logs in, and waits until all devices of the home have answered. */
  async comeHome(): Promise<void> {
    await this.open();
    await this.tap('Agree and use');
    await this.tap('Log in');
    await this.logIn();
    await this.closePersonalVersion();
    await this.seesAllDevices();
  }

  /** Opens the home with the session and the stored data of an earlier log-in. */
  async returnHome({ token, kept }: LoggedIn): Promise<void> {
    this.running.cloud.data.sessions[token] = demoLogin.account;
    await bringAlong(this.page, kept);
    await this.open();
    await this.find('Home', 'tab').waitFor();
    await this.seesAllDevices();
  }

  /** Waits for the end of the ping of all devices, as a message covers the page until then. The log must not contain an earlier ping. */
  async seesAllDevices(): Promise<void> {
    // A large home is pinged slowly.
    await until(() => this.loggedRequests('bridge', 'storagePingCheck').length > 0, 'all devices have answered', 30_000);
  }

  /** Starts the app for the first time and opens the virtual experience, which needs no account. */
  async tryVirtually(): Promise<void> {
    await this.open();
    await this.tap('Agree and use');
    await this.tap('Virtual experience');
    await this.closePersonalVersion();
  }

  /** Returns the logged requests to one part of the installation, such as "cloud", whose text contains `part`. */
  loggedRequests(at: string, part = ''): string[] {
    return this.running.installation.log.filter(entry => entry.at === at && entry.what.includes(part)).map(({ what }) => what);
  }
}

/** Each journey has its own installation and its own phone. */
export async function newPerson(options: InstallationOptions & Phone = {}): Promise<Person> {
  const running = await startInstallation({ paceMs: 20, ...options });
  atTheEnd(() => running.installation.stop());
  return withPhone(running, options);
}

/** Somebody else, with a phone of their own, at the same installation. */
export const newPersonBeside = ({ running }: Person): Promise<Person> => withPhone(running);

interface Phone {
  locale?: string;
  viewport?: { width: number; height: number };
  timezoneId?: string;
}

async function withPhone(running: RunningInstallation, { locale = 'en-US', viewport = { width: 390, height: 844 }, timezoneId }: Phone = {}): Promise<Person> {
  const context = await (await openBrowser()).newContext({ viewport, locale, timezoneId });
  context.setDefaultTimeout(10_000);
  await context.addInitScript(() => addEventListener('click', ({ clientX: x, clientY: y }) => (window.lastTap = { at: Date.now(), x, y }), true));
  atTheEnd(() => context.close());
  return new Person(await context.newPage(), context, running);
}

/** What a phone has after the first log-in. */
export interface LoggedIn {
  token: string;
  kept: Kept;
}

/** Resolves with a user on the home tab. For the default home, the first log-in was made in `prepare.ts`, once for all journeys. */
export async function comeHome(options: Parameters<typeof newPerson>[0] = {}): Promise<Person> {
  const person = await newPerson(options);
  const { homes, locale, timezoneId } = options;
  const before = process.env.LOGGED_IN;
  if (!before || homes || locale || timezoneId) await person.comeHome();
  else await person.returnHome(JSON.parse(gunzipSync(Buffer.from(before, 'base64')).toString()) as LoggedIn);
  return person;
}

/** Returns the bounding box of an element, once it no longer moves. */
export async function boxOf(target: Locator) {
  await (await target.elementHandle())!.waitForElementState('stable');
  return (await target.boundingBox())!;
}

/** Waits for what the person caused to happen outside the phone. */
export async function until(isSo: () => boolean, what: string, withinMs = 10_000): Promise<void> {
  const latest = Date.now() + withinMs;
  while (!isSo()) {
    if (Date.now() > latest) throw new Error(`not in time: ${what}`);
    await new Promise(resolve => setTimeout(resolve, 20));
  }
}

/** Waits until `look` returns the expected value, as a page may update late, or be covered by a message for a moment. */
export async function waitForValue<Value>(look: () => Promise<Value>, expected: Value, withinMs = 10_000): Promise<void> {
  const latest = Date.now() + withinMs;
  for (;;) {
    const value = await look();
    try {
      return expect(value).toEqual(expected);
    } catch (error) {
      if (Date.now() > latest) throw error;
    }
    await new Promise(resolve => setTimeout(resolve, 50));
  }
}

import type { SimHome } from '../sim/data/homes';
import { startInstallation, type RunningInstallation } from '../sim/start';
import { until } from './clock';
import { Person } from './Person';
import type { SeededRandom } from './SeededRandom';

export interface Drawn {
  home: SimHome;
  /** A second user takes part, with another phone and its own connections. */
  isWithMember: boolean;
  /** One-way delay of the network on this day. */
  tripMs: number;
}

/** Time until the server and the other phones have a change. */
const SPREAD_MS = 15_000;
const LONGEST_WAIT_MS = 120_000;

/** Returns a function that runs an action of a user. Actions of different users are some seconds apart. */
function oneUserAtATime() {
  let last: Person | undefined;
  let freeFrom = 0;
  return async <Result>(who: Person, act: () => Promise<Result>): Promise<Result> => {
    await until(() => who === last || Date.now() >= freeFrom, LONGEST_WAIT_MS);
    last = who;
    freeFrom = Infinity;
    try {
      return await act();
    } finally {
      freeFrom = Date.now() + SPREAD_MS;
    }
  };
}

/** One random day: the simulated installation, the users who live in its home, and a log of what happens. */
export class Day {
  running!: RunningInstallation;
  people: Person[] = [];
  private readonly begun = Date.now();
  /** Log of the day in readable sentences. */
  readonly story: string[] = [];
  /** Addresses of the devices that were without power for a while, or whose answers were lost. */
  readonly unreached = new Set<string>();
  /**
   * For saving a timer, a dynamic scene or a key. The gateway keeps them in one document, which phones write whole and then copy to
   * the server. If two users save within seconds, an older copy may arrive last.
   */
  readonly savesOnGateway = oneUserAtATime();
  /** For editing a scene. If two users edit the same one, its lamps may store parts of both versions. */
  readonly editsScene = oneUserAtATime();
  /** For setting a sensor. Lamps store the hours of an older sensor, which a phone restores from the server after setting a newer one. */
  readonly setsSensor = oneUserAtATime();

  tell(text: string): void {
    this.story.push(`${((Date.now() - this.begun) / 1000).toFixed(1).padStart(6)} s  ${text}`);
  }

  async begin({ home, isWithMember, tripMs }: Drawn, { homes, mayMemberEdit }: Kind): Promise<void> {
    // A Mac has only one loopback address, which the first home's gateway gets.
    const running = this.running = await startInstallation({ paceMs: 300, homes: [home, ...homes.filter(other => other !== home)] });
    if (mayMemberEdit) {
      for (const { members } of running.cloud.data.homes) members.find(({ name }) => name === 'Robin')?.authorities.unshift('manage');
    }
    const accounts = [['Alex', 'demo@lumeno.example'], ...(isWithMember ? [['Robin', 'member@lumeno.example']] : [])];
    this.people = accounts.map(([name, account], index) => new Person(name, account, running, index + 1));
    globalThis.fetch = (async (address: string, options?: RequestInit) => {
      const url = new URL(address);
      const asking = this.people.find(({ line }) => line.isOf(url));
      if (!asking) throw new TypeError(`Nobody is at ${address}`);
      return asking.line.request(url, options);
    }) as typeof fetch;
    for (const person of this.people) {
      await person.opensApp({ homeUid: home.uid, using: home.meshes[0].meshId });
      person.line.tripMs = tripMs;
      person.reads = text => this.tell(`${person.name} reads "${text}"`);
    }
  }

  async end(): Promise<void> {
    for (const person of this.people) person.closesApp();
    await this.running.installation.stop();
  }
}

/** A random action of a user. The result is added to the log; undefined if the action wasn't possible. */
export type Step = (who: Person, day: Day, random: SeededRandom) => unknown;

export interface Kind {
  homes: readonly SimHome[];
  /** Each key continues a sentence that starts with the user's name. */
  steps: Readonly<Record<string, Step>>;
  /** If false, the second user only uses what the owner has set. */
  mayMemberEdit?: boolean;
  /** The users act at the same time. If false, each step waits for the one before. */
  areAtOnce?: boolean;
  /** The longest pause between two steps. */
  pauseMs: number;
  /** Runs after the random steps, before the last quiet minutes of the day. */
  beforeChecks?: (day: Day) => Promise<void>;
  /** What must be true at the end of the day. Each function returns the violations. */
  conditions: Readonly<Record<string, (day: Day, random: SeededRandom) => readonly string[] | Promise<readonly string[]>>>;
}

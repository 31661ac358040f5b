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

/** Time until the server has a copy of what a user has saved on the gateway. */
const COPIED_MS = 15_000;

/** One random day: the simulated installation, the users who live in its home, and a log of what happens. */
export class Day {
  running!: RunningInstallation;
  people: Person[] = [];
  private readonly begun = Date.now();
  /** Log of the day in readable sentences. */
  readonly story: string[] = [];

  tell(text: string): void {
    this.story.push(`${((Date.now() - this.begun) / 1000).toFixed(1).padStart(6)} s  ${text}`);
  }

  private saver?: Person;
  private savableFrom = 0;

  /**
   * Saves a timer, a dynamic scene or a key. The gateway keeps them in one document, which phones write whole and then copy to the
   * server. If two users save within seconds, an older copy may arrive last, so each waits for the other.
   */
  async saves<Result>(who: Person, save: () => Promise<Result>): Promise<Result> {
    await until(() => who === this.saver || Date.now() >= this.savableFrom, 2 * COPIED_MS);
    this.saver = who;
    this.savableFrom = Infinity;
    try {
      return await save();
    } finally {
      this.savableFrom = Date.now() + COPIED_MS;
    }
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

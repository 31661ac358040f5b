import type { SimHome } from '../sim/data/homes';
import { startInstallation, type RunningInstallation } from '../sim/start';
import type { Luck } from './Luck';
import { Person } from './Person';

export interface Drawn {
  home: SimHome;
  /** Two phones are in use, each on a road of its own. */
  isWithMember: boolean;
  /** On some days the network is slow from morning to evening. */
  tripMs: number;
}

/** A home with everything in it, the people who live there, and what becomes of both. */
export class Day {
  running!: RunningInstallation;
  people: Person[] = [];
  private readonly begun = Date.now();
  /** What has happened, as one would tell it. */
  readonly story: string[] = [];

  tell(text: string): void {
    this.story.push(`${((Date.now() - this.begun) / 1000).toFixed(1).padStart(6)} s  ${text}`);
  }

  async begin({ home, isWithMember, tripMs }: Drawn, { homes, mayMemberEdit }: Kind): Promise<void> {
    // A Mac has a loopback address for the gateway of one home only.
    const running = this.running = await startInstallation({ paceMs: 300, homes: [home, ...homes.filter(other => other !== home)] });
    if (mayMemberEdit) {
      for (const { members } of running.cloud.data.homes) members.find(({ name }) => name === 'Robin')?.authorities.unshift('manage');
    }
    const accounts = [['Alex', 'demo@lumeno.example'], ...(isWithMember ? [['Robin', 'member@lumeno.example']] : [])];
    this.people = accounts.map(([name, account], place) => new Person(name, account, running, place + 1));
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

/** What somebody does at random. What it answers is told beside it; nothing where it could not be done. */
export type Step = (who: Person, day: Day, luck: Luck) => unknown;

export interface Kind {
  homes: readonly SimHome[];
  /** By the words for it: "Alex" and the name are a sentence. */
  steps: Readonly<Record<string, Step>>;
  /** Else the member only uses what the owner has set. */
  mayMemberEdit?: boolean;
  /** Two people do things at the same time. Else one waits for the other. */
  areAtOnce?: boolean;
  /** The longest pause between two steps. */
  pauseMs: number;
  /** What people still do, and wait for, before the last quiet minutes of the day. */
  evening?: (day: Day) => Promise<void>;
  /** What must hold in the evening. Each answers what contradicts it. */
  conditions: Readonly<Record<string, (day: Day, luck: Luck) => readonly string[] | Promise<readonly string[]>>>;
}

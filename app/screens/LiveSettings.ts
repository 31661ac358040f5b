import { sameMeshCheck } from '../core/conditions';
import { createQueue } from '../core/createQueue';
import { withProgress } from '../core/feedback';
import { refuse } from '../core/guards';
import { observable } from '../core/observable';
import type { Screen } from '../core/Screen';
import { MeshUtil } from '../home/MeshUtil';
import { ask, write } from '../mesh/control/ask';
import type { Setting } from '../mesh/frames/setting';

const RETRY_MS = 1000;
const LOOKS = 3;

/** How one value is read and written; both as in a `SettingScreen`. */
export interface Access<Value> {
  read(): Promise<Value | undefined>;
  write(value: Value): Promise<boolean>;
}

/** For a value that has a frame of its own. */
export const writableSetting = <Value extends Written, Written extends object>(btAddr: string, setting: Setting<Value, Written>): Access<Value> => ({
  read: () => ask(btAddr, setting),
  write: value => write(btAddr, setting, value),
});

/** For a value that a device reports and nobody writes. */
export const readOnlySetting = <Value>(read: () => Promise<Value | undefined>): Access<Value> => ({ read, write: async () => false });

/** Several settings of one device, on a page where each change is sent at once and separately. */
export class LiveSettings<Values extends Record<string, object>> {
  /** A setting is missing until the device has reported it. */
  readonly values = observable<Partial<Values>>({});
  /** The last values that the device has reported or accepted. */
  private readonly accepted: Partial<Values> = {};
  /** One queue per setting, so that each answer belongs to the value that was just sent. */
  private readonly queues = new Map<keyof Values, ReturnType<typeof createQueue>>();

  constructor(private readonly page: Screen<object>, private readonly btAddr: string, private readonly accesses: { readonly [Name in keyof Values]: Access<Values[Name]> }) {}

  /** Requests the settings that the product has, each until the device has reported it. */
  load(names: readonly (keyof Values)[] = Object.keys(this.accesses)): void {
    for (const name of names) void this.read(name);
  }

  private async read<Name extends keyof Values>(name: Name): Promise<void> {
    const value = await this.accesses[name].read();
    if (value) this.received(name, value);
    else this.page.after(`read ${String(name)}`, RETRY_MS, () => void this.read(name));
  }

  /** For settings that only an answer proves to exist. Tries a few times, as a request may be lost. */
  async probe(names: readonly (keyof Values)[]): Promise<void> {
    await Promise.all(names.map(async name => {
      for (let times = LOOKS; times > 0 && this.page.isMounted; times--) {
        const value = await this.accesses[name].read();
        if (value) return this.received(name, value);
      }
    }));
  }

  /** Also called with values from pages opened from here, and with values that the device reports unasked. */
  received<Name extends keyof Values>(name: Name, value: Values[Name]): void {
    this.accepted[name] = value;
    this.show(name, value);
  }

  private show<Name extends keyof Values>(name: Name, value: Values[Name] | undefined): void {
    this.values.set({ ...this.values.get(), [name]: value });
  }

  /** Shows the new value at once, and the old one again if the device rejects it or doesn't answer. */
  async change<Name extends keyof Values>(name: Name, part: Partial<Values[Name]>): Promise<boolean> {
    const before = this.values.get()[name];
    if (!before || !MeshUtil.authorityAdminOrUser() || !MeshUtil.requireReachable(this.btAddr)) return false;
    const value = { ...before, ...part } as Values[Name];
    this.show(name, value);
    const isLast = () => this.values.get()[name] === value;
    const isSameMesh = sameMeshCheck();
    let enqueue = this.queues.get(name);
    if (!enqueue) this.queues.set(name, enqueue = createQueue());
    return enqueue(async () => {
      // A newer change has replaced this one while it was queued.
      if (!isLast() || !isSameMesh()) return false;
      const isAccepted = await withProgress(this.accesses[name].write(value));
      if (isAccepted) this.accepted[name] = value;
      else if (isLast() && this.page.isMounted) {
        this.show(name, this.accepted[name]);
        refuse('toast29');
      }
      return isAccepted;
    });
  }
}

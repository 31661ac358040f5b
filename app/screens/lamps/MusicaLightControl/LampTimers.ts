import { isJoined } from '../../../core/guards';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { type MeshTimer, meshTimers, MeshTimerUtil } from '../../../mesh/day/MeshTimerUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';

const AGAIN_MS = 5000;
/** All devices answer one question. */
const TOGETHER_MS = 50;
const PARTS = [0, 1];
const SLOTS = 20;

/** All timers that devices of the mesh keep, whatever they do. Each device tells its slots in two parts. */
export class LampTimers {
  /** By their slots; undefined until a device has told both parts. */
  readonly all = observable<readonly MeshTimer[] | undefined>(undefined);
  private told = new Map<number, MeshTimer>();
  private parts = new Set<number>();

  constructor(private readonly page: Pick<Screen<object>, 'endWith' | 'after' | 'cancel' | 'isPending'>) {}

  listen(): void {
    this.page.endWith(QxBleApi.on('onScheduleList', ({ part, scheduleList }) => {
      for (const timer of meshTimers(PARTS.map(other => (other === part ? scheduleList : undefined)))) this.told.set(timer.id, timer);
      this.parts.add(part);
      if (this.parts.size < PARTS.length) return;
      this.page.cancel('timers');
      if (!this.page.isPending('told timers')) this.page.after('told timers', TOGETHER_MS, () => this.show());
    }));
  }

  private show(): void {
    this.all.set([...this.told.values()].sort((one, other) => one.id - other.id));
  }

  /** What is there shows until the devices have told the new. */
  read(): void {
    this.page.cancel('told timers');
    this.told = new Map();
    this.parts = new Set();
    MeshTimerUtil.getMeshTimers();
    this.page.after('timers', AGAIN_MS, () => this.read());
  }

  /** The slots that any device uses. */
  get taken(): readonly number[] {
    return (this.all.get() ?? []).map(({ id }) => id);
  }

  get hasRoom(): boolean {
    return !!this.all.get() && this.taken.length < SLOTS;
  }

  turn(timer: MeshTimer): void {
    if (!isJoined() || !MeshUtil.authorityAdminOrUser()) return;
    const isEnabled = !timer.isEnabled;
    MeshTimerUtil.onOffMeshTimer(timer.id, isEnabled);
    this.all.set(this.all.get()?.map(one => (one === timer ? { ...timer, isEnabled } : one)));
    this.read();
  }
}

import { isJoined } from '../../../core/guards';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { MeshTimerUtil, otherSlots, type SceneTimer, sceneTimers } from '../../../mesh/day/MeshTimerUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';

const AGAIN_MS = 5000;
/** All devices answer one question. */
const TOGETHER_MS = 50;
const PARTS = [0, 1];
const SLOTS = 20;

/**
 * The timers that begin a scene, which all devices of the mesh keep. Each device tells its slots in two parts, and among
 * them what it keeps for itself, which stays as it is.
 */
export class LampTimers {
  /** By their slots; undefined until a device has told both parts. */
  readonly all = observable<readonly SceneTimer[] | undefined>(undefined);
  private told = new Map<number, SceneTimer>();
  /** Slots that devices use for something else, and which devices keep them for themselves. What was once told is spared until the page closes. */
  private readonly others = new Map<number, ReadonlySet<string>>();
  private parts = new Set<number>();

  constructor(private readonly page: Pick<Screen<object>, 'endWith' | 'after' | 'cancel' | 'isPending'>) {}

  listen(): void {
    this.page.endWith(QxBleApi.on('onScheduleList', ({ part, scheduleList }) => {
      const slots = PARTS.map(other => (other === part ? scheduleList : undefined));
      for (const timer of sceneTimers(slots)) this.told.set(timer.id, timer);
      for (const { id, keeper } of otherSlots(slots)) this.others.set(id, new Set([...this.keepersOf(id), ...(keeper ? [keeper] : [])]));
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

  /** The slots that any device uses, as far as they have answered by now. */
  get taken(): readonly number[] {
    return [...new Set([...this.told.keys(), ...this.others.keys()])];
  }

  /** Devices that use the slot for themselves: they were off when the timer was made, or have come later. */
  keepersOf(id: number): readonly string[] {
    return [...this.others.get(id) ?? []];
  }

  get hasRoom(): boolean {
    return !!this.all.get() && this.taken.length < SLOTS;
  }

  turn(timer: SceneTimer): void {
    if (!isJoined() || !MeshUtil.authorityAdminOrUser()) return;
    const isEnabled = !timer.isEnabled;
    MeshTimerUtil.onOffMeshTimer(timer.id, isEnabled, this.keepersOf(timer.id));
    this.all.set(this.all.get()?.map(one => (one === timer ? { ...timer, isEnabled } : one)));
    this.read();
  }
}

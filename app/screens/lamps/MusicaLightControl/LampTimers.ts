import { requireMesh } from '../../../core/guards';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { MeshSlots } from '../../../home/scenes/MeshSlots';
import { MeshTimerUtil, type SceneTimer } from '../../../mesh/day/MeshTimerUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';

const RETRY_MS = 5000;
/** All devices answer the same request, so their answers are collected for this long. */
const TOGETHER_MS = 50;
const SLOTS = 20;

/** The timers that begin a scene, which all devices of the mesh keep. */
export class LampTimers {
  /** In slot order; undefined until a device has reported both parts of its list. */
  readonly all = observable<readonly SceneTimer[] | undefined>(undefined);
  readonly slots = new MeshSlots();

  constructor(private readonly page: Pick<Screen<object>, 'addCleanup' | 'after' | 'cancel' | 'isPending'>) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('onScheduleList', reported => {
      this.slots.hear(reported);
      if (!this.slots.isTold) return;
      this.page.cancel('timers');
      if (!this.page.isPending('told timers')) this.page.after('told timers', TOGETHER_MS, () => this.all.set(this.slots.timers));
    }));
  }

  /** The old list stays visible until the devices have reported the new one. */
  read(): void {
    this.page.cancel('told timers');
    this.slots.ask();
    this.page.after('timers', RETRY_MS, () => this.read());
  }

  get hasRoom(): boolean {
    return !!this.all.get() && this.slots.taken.length < SLOTS;
  }

  toggle(timer: SceneTimer): void {
    if (!requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    const isEnabled = !timer.isEnabled;
    MeshTimerUtil.onOffMeshTimer(timer.id, isEnabled, this.slots.keepersOf(timer.id));
    this.all.set(this.all.get()?.map(one => (one === timer ? { ...timer, isEnabled } : one)));
    this.read();
  }
}

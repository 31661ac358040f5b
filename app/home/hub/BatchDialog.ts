import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith } from '../../core/conditions';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import type { HubPage } from './HubPage';

const QUIET_MS = 30_000;
/** After a device has told its rooms, the next one soon does. */
const NEXT_DEVICE_MS = 15_000;
const LONGEST_MS = 600_000;

/** While all found devices get their rooms, a dialog that no touch closes covers the app. It goes when nothing more is heard of them. */
export class BatchDialog {
  private latest = 0;

  constructor(private readonly page: HubPage) {}

  listen(): void {
    const { page } = this;
    page.on('loading', kind => {
      if (kind !== LoadingKind.BATCH) return;
      this.latest = Date.now() + LONGEST_MS;
      this.endAfter(QUIET_MS);
    });
    page.endWith(QxBleApi.on('load', phase => (phase === 0 || phase === 1) && this.goOn(QUIET_MS)));
    page.endWith(QxBleApi.on('onMeshStatus', status => status === MeshState.LOST && this.goOn(QUIET_MS)));
    page.endWith(QxBleApi.on('onGroupStatus', () => this.goOn(NEXT_DEVICE_MS)));
  }

  private goOn(timeMs: number): void {
    if (this.page.isPending('batch')) this.endAfter(Math.min(timeMs, this.latest - Date.now()));
  }

  private endAfter(timeMs: number): void {
    this.page.after('batch', timeMs, () => {
      AppGlobals.ADD_ALL_ROOM_ID = -1;
      AppGlobals.ADD_ALL_ROOM_NAME = '';
      if (isBusyWith(LoadingKind.BATCH)) AppGlobals.LOADING_TYPE = LoadingKind.NONE;
      this.page.onRequestCloseAddAll();
      events.emit('loading', LoadingKind.NONE);
    });
  }
}

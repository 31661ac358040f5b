import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll, isVisitor } from '../../core/conditions';
import { atEndOf } from '../../core/lifetimes';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { saveMissedMembership } from '../data/FreshUIUtil';
import type { HubPage } from '../hub/HubPage';
import { Batch } from './Batch';
import { RecordsPass } from './RecordsPass';

/** Keeps mesh and cloud in sync. The mesh decides which devices exist and where they belong; the cloud stores the users' settings. */
export class HomeSync {
  readonly batch: Batch;
  private readonly records: RecordsPass;

  constructor(private readonly page: HubPage) {
    this.records = new RecordsPass(page, () => isAddingAll() && this.batch.stepped());
    this.batch = new Batch(page, () => this.records.ended());
  }

  listen(): void {
    this.batch.listen();
    // The user may close the dialog about the first ping before any list has come.
    this.page.addCleanup(QxBleApi.on('pingNum', () => PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM && this.records.requestComparison()));
    this.page.on('network_error', error => error === 0 && saveMissedMembership());
    this.page.on('records_wanted', () => {
      this.records.requestComparison();
      getAllDevices('HomeSync');
    });
    this.page.addCleanup(() => this.records.forget());
    this.page.addCleanup(atEndOf('mesh', () => {
      this.records.forget();
      this.batch.forget();
    }));
  }

  /** Call this with every list of the mesh's devices. */
  take(units: readonly DeviceUnitRecord[], isOfOneDevice: boolean): void {
    if (isVisitor()) return;
    this.batch.rooms.take(units);
    if (PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM) this.records.requestComparison();
    const isOtherWork = isOfOneDevice || AppGlobals.REPLACE_BTADDR !== '' || AppGlobals.ADD_SINGLE_BTADDR !== '';
    if (!isOtherWork || isAddingAll()) this.records.syncServerDevices(units);
  }
}

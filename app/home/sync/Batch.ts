import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll, isBusyWith, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { toastLong } from '../../core/feedback';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { updateMeshName } from '../../mesh/transport/join';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasLanBroker } from '../../mesh/transport/transport';
import { updateGroupName } from '../configuration/configurationGroups';
import { loadHomeUnits } from '../data/ServerUtil/unitGroups';
import type { HubPage } from '../hub/HubPage';
import { BatchRooms } from './BatchRooms';
import { updateAllName } from './defaultNames';

/** Time to wait for the next step after a device has made progress. */
const STEP_MS = 15_000;
const QUIET_MS = 30_000;
/** Delay before the end once all devices are done. */
const COMPLETE_MS = 5000;
/** Longest time without any device that gets its room. */
const LONGEST_MS = 600_000;
/** A message has room for so many names. */
const MOST_NAMES = 8;

/** Puts all new devices into one room and names them. Ends, and closes its dialog, when nothing more is received from them. */
export class Batch {
  readonly rooms: BatchRooms;
  private latest = 0;

  /** `recorded` resolves when the cloud has the devices' records. */
  constructor(private readonly page: HubPage, private readonly recorded: () => Promise<void>) {
    this.rooms = new BatchRooms(page, () => this.stepped(), () => this.addAllDevices(QUIET_MS));
  }

  listen(): void {
    const { page } = this;
    page.on('loading', kind => {
      // If the user is late to report that all lamps are in the mesh, the batch may already have ended.
      if (kind === LoadingKind.BATCH) this.endAfter(isAddingAll() ? QUIET_MS : 0);
      // Some lamps still flash, and the user will be asked about them again. Only the last answer ends the adding of devices.
      else if (kind === LoadingKind.ADD_ALL && page.isPending('batch')) this.endAfter(QUIET_MS);
    });
    page.addCleanup(QxBleApi.on('load', phase => (phase === 0 || phase === 1) && this.addAllDevices(QUIET_MS)));
    page.addCleanup(QxBleApi.on('onMeshStatus', status => status === MeshState.LOST && this.addAllDevices(QUIET_MS)));
    page.addCleanup(QxBleApi.on('onDeviceAddStatus', ({ addr }) => this.rooms.added(addr)));
    page.addCleanup(QxBleApi.on('onGroupStatus', status => this.rooms.answered(status)));
  }

  /** Puts off the end. */
  addAllDevices(delayMs: number): void {
    if (isAddingAll() || this.page.isPending('batch')) this.endAfter(delayMs);
  }

  /** Call this when a device was placed, asked or recorded. The number of these steps is limited. */
  stepped(): void {
    this.latest = Date.now() + LONGEST_MS;
    this.addAllDevices(STEP_MS);
  }

  /** Call this when the phone has left the mesh. */
  forget(): void {
    if (this.page.isPending('batch')) this.close();
    this.rooms.clear();
  }

  private endAfter(delayMs: number): void {
    if (!this.page.isPending('batch')) this.latest = Date.now() + LONGEST_MS;
    // Until the user has reported that no lamp flashes any more, further devices may join.
    const hasAll = isBusyWith(LoadingKind.BATCH) && this.rooms.isComplete;
    const longest = hasAll ? COMPLETE_MS : delayMs;
    this.page.after('batch', Math.min(longest, this.latest - Date.now()), () => this.finish());
  }

  private close(): void {
    this.page.cancel('batch');
    this.page.onRequestCloseAddAll();
    if (isBusyWith(LoadingKind.BATCH)) AppGlobals.LOADING_TYPE = LoadingKind.NONE;
    events.emit('loading', LoadingKind.NONE);
  }

  private finish(): void {
    const { ADD_ALL_ROOM_ID: roomId, ADD_ALL_ROOM_NAME: roomName, USING_NAME } = AppGlobals;
    const { placed, missed } = this.rooms.result();
    if (isAddingAll()) {
      updateMeshName(USING_NAME);
      void updateGroupName(roomId, roomName, false);
    }
    this.close();
    Object.assign(AppGlobals, { ADD_ALL_ROOM_ID: -1, ADD_ALL_ROOM_NAME: '' });
    this.rooms.clear();
    if (missed.length) tellMissed(missed);
    void this.name(placed);
  }

  private async name(devices: readonly DeviceUnitRecord[]): Promise<void> {
    const isSameMesh = sameMeshCheck();
    const naming = updateAllName(devices, this.recorded(), isSameMesh);
    // The devices' names have been sent. The cloud may take minutes, during which only the gateway reaches the home's other areas.
    if (hasLanBroker()) RemoteUtil.setDataTransmitByBLE(false);
    const areNamed = await naming;
    if (!isSameMesh()) return;
    if (!areNamed) toastLong(MessageCatalog.t('toast6'));
    await loadHomeUnits();
    if (!isSameMesh()) return;
    // Records that the cloud still lacks are created with the next list.
    getAllDevices('Page1');
  }
}

/** "Operation failed: Lamp, Curtain". */
function tellMissed(names: readonly string[]): void {
  const more = names.length > MOST_NAMES ? ' …' : '';
  toastLong(`${MessageCatalog.t('toast29')}: ${names.slice(0, MOST_NAMES).join(', ')}${more}`);
}

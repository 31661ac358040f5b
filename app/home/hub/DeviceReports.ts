import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll, isBusyWith, isDemo, isVisitor } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { getAllDevices } from '../../mesh/control/askLists';
import { senderAddress } from '../../mesh/control/sender';
import { removeUnits } from '../../mesh/devices/units';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { hasLanBroker, setTransport } from '../../mesh/transport/transport';
import { tellDiscovered } from '../adding/discovered';
import { isNamedHere } from '../configuration/configurationDevices';
import { isLeaving } from '../configuration/deviceRemoval';
import { GateWayUtil } from '../gateway/GateWayUtil';
import { deviceLocation } from '../lists/QuickSceneUtil/deviceLocation';
import { onVendorDataReceived } from '../replies';
import type { BusyOverlay } from './BusyOverlay';
import type { HubPage } from './HubPage';

const { NONE, DEVICE_JOINED, DELETE_MANY, REPLACE } = LoadingKind;

/** Answers within this time still belong to the deletion. */
const DELETED_MS = 5000;
/** Devices are often renamed many at a time. */
const NAMES_MS = 200;

/** What devices answer when they are added, deleted or renamed. */
export class DeviceReports {
  constructor(private readonly page: HubPage, private readonly busy: BusyOverlay) {}

  listen(): void {
    const { page } = this;
    page.addCleanup(QxBleApi.on('onDeviceAddStatus', status => this.added(status)));
    page.addCleanup(QxBleApi.on('onDeviceDeleted', status => isDemo() || this.deleted(status)));
    page.addCleanup(QxBleApi.on('onDeviceNameChanged', status => isDemo() || this.renamed(status)));
    tellDiscovered(page);
    page.addCleanup(QxBleApi.on('onVendorDataReceived', reply => onVendorDataReceived(reply)));
    page.addCleanup(QxBleApi.on('onLightDefaultTransitionTimeChanged', reply => events.emit('light_transition_time', reply)));
  }

  private added({ status, addr }: BridgeEvents['onDeviceAddStatus']): void {
    // Adding many devices has its own dialog, which names the missing ones at the end.
    if (isAddingAll()) return;
    this.busy.hide();
    if (status !== 0) {
      events.emit('add_single_device', '0');
      AreaUtil.returnFromAdding();
      return void refuse('toast8');
    }
    if (hasLanBroker()) setTransport('bluetoothBesideLan');
    AppGlobals.IS_ADD_SINGLE_DEVICE = true;
    toastShort(MessageCatalog.t('toast18'));
    events.emit('add_single_device', addr);
    const { place } = this.page.state;
    deviceLocation(addr, place, place, place);
  }

  private deleted(reply: BridgeEvents['onDeviceDeleted']): void {
    // By now the mesh may no longer know whose virtual address this was.
    const address = senderAddress(reply) || AppGlobals.DELETE_BTADDR;
    const isToldLater = isLeaving(address);
    // Another phone may be deleting devices too, and all phones receive the answers.
    const isAwaited = !!address && (isToldLater || address === AppGlobals.DELETE_BTADDR);
    const hasMany = isBusyWith(DELETE_MANY);
    const isOneOfMany = hasMany && !isToldLater;
    if (reply.status !== 0) {
      if (isOneOfMany) return events.emit('delete_all_device', reply);
      if (!isAwaited) return;
      AppGlobals.DELETE_BTADDR = '';
      refuse('toast7');
      return events.emit('loading', NONE);
    }
    if (address) AppGlobals.DELETE_ALL_BTADDR.push(address);
    this.page.after('deleted', hasMany ? AppGlobals.DELETE_ALL_TIME : DELETED_MS, () => {
      AppGlobals.DELETE_BTADDR = '';
      AppGlobals.DELETE_ALL_BTADDR = [];
    });
    if (isOneOfMany) return events.emit('delete_all_device', reply);
    if (!address) return;
    events.emit('delete_device', address);
    GateWayUtil.deleteGateWay(address);
    // Whichever phone has deleted the device, this one must no longer list it as reachable.
    removeUnits(address);
    if (!isAwaited) return;
    if (!isToldLater) toastShort(MessageCatalog.t('toast17'));
    events.emit('loading', NONE);
  }

  /** All phones of the home receive this. Success is shown by the code that saves the name, after its last step. */
  private renamed(reply: BridgeEvents['onDeviceNameChanged']): void {
    if (reply.status === 0 && reply.addr) events.emit('device_name_changed', reply);
    // Visitors have no records: only the mesh knows what its devices are called.
    if (reply.status === 0 && isVisitor()) this.page.after('names', NAMES_MS, () => getAllDevices('renamed'));
    if (!isNamedHere(senderAddress(reply))) return;
    // While many devices are added, the app itself names new climate panels. The user must still be asked whether lamps flash.
    if (!isAddingAll() && !isBusyWith(DEVICE_JOINED, REPLACE)) events.emit('loading', NONE);
    if (reply.status !== 0) refuse('toast6');
  }
}

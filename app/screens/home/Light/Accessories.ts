import { AppGlobals } from '../../../core/AppGlobals';
import { isBusyWith } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastLong, toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { DeviceScan, type FoundDevice } from '../../../home/adding/DeviceScan';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { addSingleDevice } from '../../../mesh/control/deviceOperations';
import { senderAddress } from '../../../mesh/control/sender';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { removeUnits, unitsNow } from '../../../mesh/devices/units';
import { QxBleApi, type BridgeEvents, type HomekitAccessory } from '../../../mesh/QxBleApi';
import { AreaUtil } from '../../../mesh/transport/AreaUtil';
import type { Light } from './Light';
import type { Row } from './rows';

const NOT_ADDED = '0';
/** Time to find a gateway in the mesh after Apple Home has added it. */
const FINDING_MS = 30_000;

const loading = (kind: number): void => events.emit('loading', kind);

/** Adds devices to the mesh and to Apple Home, and removes them from both. */
export class Accessories {
  readonly scan = new DeviceScan();
  /** The accessory whose menu is open. */
  target?: Row;
  /** A device that has just joined the mesh. It gets its name as soon as Apple Home lists it. */
  unnamed?: FoundDevice;
  private listed?: HomekitAccessory;
  /** The device that is being added to the mesh. */
  private device?: FoundDevice;
  /** Address of a gateway that Apple Home has added. */
  private gateway = '';

  constructor(private readonly page: Light) {}

  listen(): void {
    const { page } = this;
    page.addCleanup(QxBleApi.on('onDeviceAddStatus', status => this.added(status)));
    page.addCleanup(QxBleApi.on('onDeviceDeleted', reply => this.deleted(reply)));
    page.addCleanup(QxBleApi.on('onHomekitAddAccessory', reply => this.taken(reply)));
    page.addCleanup(QxBleApi.on('onHomekitRemoveAccessory', ({ status }) => {
      loading(LoadingKind.NONE);
      if (status !== 0) return void refuse('toast29');
      page.apple.askRooms();
      toastShort(MessageCatalog.t('toast28'));
    }));
    page.on('scan_data', device => device.btAddr === this.gateway && this.addGateway(device));
    page.on('add_single_device', btAddr => {
      if (btAddr === NOT_ADDED) this.device = undefined;
    });
    page.addCleanup(() => this.forget());
  }

  /** Stops adding devices, so that one for this home isn't added to another. */
  forget(): void {
    this.scan.stop();
    if (this.gateway) this.stopFindingGateway();
    Object.assign(this, { device: undefined, unnamed: undefined, listed: undefined });
  }

  open(): void {
    Object.assign(this, { unnamed: undefined, listed: undefined });
    this.page.setState({ dialog: 'add' });
  }

  // a lamp

  /** Without the gateway no lamp would come into Apple Home. */
  findLights(): void {
    const { gateway } = this.page.apple;
    if (!gateway?.reachable) {
      toastLong(MessageCatalog.t(gateway ? 'home_kit_tips6' : 'home_kit_tips5'));
      return this.page.setState({ dialog: 'add' });
    }
    this.scan.start(() => true);
    this.page.setState({ dialog: 'found' });
  }

  stopFinding(): void {
    this.scan.stop();
    this.page.onRequestClose();
  }

  confirm(): void {
    const device = this.scan.take();
    if (device) this.add(device);
  }

  /** Identifies the device by the code on it. */
  readCode(): void {
    this.stopFinding();
    const callback = (device?: FoundDevice) => device && this.add(device);
    this.page.navigation.navigate('ScanDeviceByQR', { tag: 'Light', callback });
  }

  private add(device: FoundDevice): void {
    this.device = device;
    this.page.onRequestClose();
    loading(LoadingKind.ADD_DEVICE);
    addSingleDevice(device.btAddr, device.level);
  }

  private added({ status, addr }: BridgeEvents['onDeviceAddStatus']): void {
    const { device, page } = this;
    page.busy.hide();
    if (status !== 0) {
      events.emit('add_single_device', NOT_ADDED);
      AreaUtil.returnFromAdding();
      return void refuse('toast8');
    }
    toastShort(MessageCatalog.t('toast18'));
    events.emit('add_single_device', addr);
    this.device = undefined;
    if (addr !== device?.btAddr) return;
    this.unnamed = device;
    if (DeviceFunctionByPidCidUtil.isPowerSwitch(device.pid, device.cid)) {
      // The phone would lose the mesh when this device falls asleep.
      QxBleApi.exitNet();
      QxBleApi.joinNet();
      return page.setState({ dialog: 'name' });
    }
    loading(LoadingKind.DEVICE_JOINED);
  }

  /** Called with every new list from Apple Home. */
  look(): void {
    const { unnamed, page } = this;
    if (!unnamed || page.state.dialog) return;
    this.listed = page.apple.rooms.flatMap(({ accessories }) => accessories).find(({ btAddr }) => btAddr === unnamed.btAddr);
    if (isBusyWith(LoadingKind.DEVICE_JOINED)) loading(LoadingKind.NONE);
    if (this.listed) page.setState({ dialog: 'name' });
  }

  name(name: string): void {
    if (!BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return;
    const { listed, page: { room, state: { home } } } = this;
    this.leaveUnnamed();
    // Battery switches are in no list of Apple Home.
    if (!listed || !home) return;
    QxBleApi.renameAccessory(home.name, room, name, listed.uuid);
    QxBleApi.assignAccessory(home.name, room, name, listed.uuid);
  }

  leaveUnnamed(): void {
    Object.assign(this, { unnamed: undefined, listed: undefined });
    this.page.onRequestClose();
  }

  // the gateway

  /** Adds the gateway to Apple Home first, which has its own steps for that. */
  pairGateway(): void {
    const { home } = this.page.state;
    this.page.onRequestClose();
    if (home) QxBleApi.addAccessory(home.name);
  }

  private taken({ status, bridged, btAddr }: BridgeEvents['onHomekitAddAccessory']): void {
    const { page } = this;
    if (status !== 0) return void refuse('toast29');
    page.apple.askRooms();
    if (bridged) return;
    page.apple.joinOf(btAddr);
    this.gateway = btAddr;
    AppGlobals.IS_SCAN_DEVICE = true;
    QxBleApi.scanDevice();
    page.after('gateway', FINDING_MS, () => {
      this.stopFindingGateway();
      // A gateway that was already in the mesh isn't found by a scan.
      if (!unitsNow().device(btAddr)) refuse('toast34');
    });
  }

  private stopFindingGateway(): void {
    this.gateway = '';
    this.page.cancel('gateway');
    AppGlobals.IS_SCAN_DEVICE = false;
    QxBleApi.scanStopDevice();
  }

  private addGateway(device: FoundDevice): void {
    this.stopFindingGateway();
    loading(LoadingKind.ADD_DEVICE);
    addSingleDevice(device.btAddr, device.level);
  }

  // existing accessories

  openMenu(row: Row): void {
    this.target = row;
    this.page.setState({ dialog: row.apperanceType === AppGlobals.GATE_WAY ? 'gateway' : 'delete' });
  }

  /** Only Apple Home stores this name, and has its own rules for it. */
  rename(name: string): void {
    const { target, page: { room, state: { home } } } = this;
    if (!target || !home) return;
    this.page.onRequestClose();
    QxBleApi.renameAccessory(home.name, room, name, target.uuid);
  }

  delete(): void {
    const { target, page: { room, state: { home } } } = this;
    this.page.onRequestClose();
    if (!target || !home) return;
    loading(LoadingKind.DELETE);
    if (target.apperanceType === AppGlobals.GATE_WAY) QxBleApi.removeAccessory(home.name, room, target.name, target.uuid);
    MeshUtil.deleteDevice(target.controlId);
  }

  private deleted(reply: BridgeEvents['onDeviceDeleted']): void {
    const address = senderAddress(reply) || AppGlobals.DELETE_BTADDR;
    // Another phone may be deleting too, and all phones receive the answers.
    const isAwaited = address === AppGlobals.DELETE_BTADDR;
    if (!address || (reply.status !== 0 && !isAwaited)) return;
    if (isAwaited) {
      AppGlobals.DELETE_BTADDR = '';
      loading(LoadingKind.NONE);
    }
    if (reply.status !== 0) return void refuse('toast7');
    events.emit('delete_device', address);
    removeUnits(address);
    toastShort(MessageCatalog.t('toast17'));
    this.page.apple.askRooms();
  }
}

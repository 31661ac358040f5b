import { hasNetwork } from '../../cloud/HttpUtil/plain';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { isBusyWith, sameMeshCheck } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { kindsOn, type DeviceKind } from '../../core/deviceKinds';
import { events, type RoomRef } from '../../core/events';
import { toastLong, toastShort, withProgress } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { addSingleDevice, pingSingleDevice } from '../../mesh/control/deviceOperations';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { gatewayType } from '../../mesh/devices/gatewayTypes';
import { authorityAdminOrUser } from '../../mesh/devices/lookups';
import { watchUnits } from '../../mesh/devices/units';
import { QxBleApi } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasLanBroker, isOnBluetooth } from '../../mesh/transport/transport';
import { isIos } from '../../platform/os';
import { AddingAll } from './AddingAll';
import { BridgeMesh } from './BridgeMesh';
import { DeviceScan, type FoundDevice } from './DeviceScan';
import { FirstButtons } from './FirstButtons';
import { addingKinds, kindOf, type AddingKind } from './kinds';
import { noteBatteryDevice, registerBatteryDevice, unnamedPlace } from './newBatteryDevices';
import { registerAirPanel, registerNewDevice, registerSerialModule, type WantedRoom } from './registration';

/** The parts of a tab that adding devices needs. */
export interface AddingPage extends Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'cancel' | 'navigation'> {
  /** Its route. */
  readonly tag?: string;
  /** The room that it shows. */
  readonly addingRoom: RoomRef;
  /** Called after each attempt, successful or not: the tab then shows the present devices. */
  added(): void;
}

interface AddingState {
  step?: 'menu' | 'areas' | 'found' | 'stillFlashing' | 'name';
  /** Kind of the new device, or of those to scan for. Undefined adds all devices nearby. */
  kind?: AddingKind;
  /** Units of the new device, once it has joined the mesh. */
  units: readonly DeviceUnitRecord[];
  /** The device's name and room are being saved. */
  isSaving?: boolean;
}

interface Saved {
  /** Error message for the user. */
  error?: string;
  /** The user has to retry here, as nothing else creates the missing records. */
  isUnfinished?: boolean;
}

const closed: AddingState = { units: [] };
const addedKinds: readonly DeviceKind[] = [...kindsOn('light'), AppGlobals.AIR_HVAC_TYPE, AppGlobals.GATE_WAY];
/** Time to wait for the units of a device that has joined the mesh. If none arrive, its records are created when it next reports. */
const UNITS_MS = 60_000;
const ASK_MS = 3000;
const WAIT = 'newUnits';
const NOT_ADDED = '0';
const { isPower, isPowerSensor } = DeviceFunctionByPidCidUtil;

/** Firmware of battery devices by product id. They fall asleep before they could report it. */
const sleepingFirmware: Readonly<Record<number, number | undefined>> = { 44: 61749, 28: 61750, 15: 61710, 14: 61730, 58: 61754 };
const OTHER_PANELS = 61725;
const OTHER_SENSORS = 61710;

/** Adds a device, from the menu to its name and room. There is one instance per tab, which ends with the tab, the mesh and the home. */
export class Adding {
  readonly state = observable<AddingState>(closed);
  readonly scan = new DeviceScan();
  private readonly buttons: FirstButtons;
  private readonly bridgeMesh = new BridgeMesh();
  private readonly all = new AddingAll();
  /** The device being added, until it has its name and room. */
  private device?: FoundDevice;
  /** Returns to the previous area, if another one was chosen for the device. */
  private wayBack?: () => void;
  /** Room that was created for the device in an attempt that failed later; a retry uses it again. */
  private newRoom?: RoomRef;
  /** Name of the previous device, offered again as the next one often has a similar name. */
  lastName = '';

  constructor(private readonly page: AddingPage) {
    this.buttons = new FirstButtons(page);
  }

  listen(): void {
    const { page } = this;
    this.buttons.listen();
    page.on('add_single_device', btAddr => this.answered(btAddr));
    page.on('show_add_all_devices_tips', () => this.all.isRunning && this.show({ step: 'stillFlashing' }));
    page.addCleanup(watchUnits(() => this.heard()));
    for (const ending of [atEndOf('mesh', () => this.forget()), () => this.close()]) page.addCleanup(ending);
  }

  private show(change: Partial<AddingState>): void {
    this.state.set({ ...this.state.get(), ...change });
  }

  private isAllowed(): boolean {
    return (!isUnset(ConfigStore.getValue('using')) || refuse('toast4')) && authorityAdminOrUser();
  }

  /** Shows what can be added, or begins with one kind at once. */
  open(kind?: AddingKind): void {
    if (!this.isAllowed()) return;
    if (this.device) this.end();
    if (kind) this.addDevice(kind);
    else this.state.set({ ...closed, step: 'menu' });
  }

  /** Without a kind, adds all devices nearby. */
  addDevice(kind?: AddingKind): void {
    // A bridge creates an area of its own, a gateway serves the current one.
    const isOfChosenArea = !kind?.isWithoutRoom || kind === addingKinds.serialModule;
    if (AppGlobals.HOME_MESH_LIST.length > 1 && isOfChosenArea) this.state.set({ ...closed, step: 'areas', kind });
    else this.begin(kind);
  }

  chooseArea({ meshId, pwd, name, uid }: HomeMesh, kind: AddingKind | undefined): void {
    this.wayBack = AreaUtil.chooseArea(meshId, pwd, name, uid);
    this.begin(kind);
  }

  private begin(kind?: AddingKind): void {
    if (!kind) {
      this.state.set(closed);
      return this.all.start(this.page.addingRoom);
    }
    this.scan.start(device => kind.lists(device));
    this.state.set({ ...closed, step: 'found', kind });
  }

  /** The phone joins the chosen area together with a new device. If none was added, it has to join here. */
  private joinArea(): void {
    if (AppGlobals.HOME_MESH_LIST.length > 1 && isOnBluetooth() && AppGlobals.JOIN_MESH !== 1) AreaUtil.rejoin();
  }

  /** `isSo`: the user says that the lamps have stopped flashing, which means that they have joined the mesh. */
  answerFlashing(isSo: boolean): void {
    this.show({ step: undefined });
    this.all.answerFlashing(isSo);
    if (!this.all.isRunning) this.joinArea();
  }

  confirm(): void {
    const device = authorityAdminOrUser() && this.scan.take();
    if (device) void this.add(device);
  }

  /** Adds the device whose QR code the user scans. */
  readCode(): void {
    const { wayBack } = this;
    this.forget();
    const callback = (device?: FoundDevice) => {
      if (device) void this.add(device);
      else if (wayBack) wayBack();
      else this.joinArea();
    };
    this.page.navigation.navigate('ScanDeviceByQR', { tag: this.page.tag, callback });
  }

  private async add(device: FoundDevice): Promise<void> {
    this.device = device;
    Object.assign(AppGlobals, { DELETE_BTADDR: '', DELETE_ALL_BTADDR: [] } satisfies Partial<typeof AppGlobals>);
    const kind = this.state.get().kind ?? kindOf(device);
    this.show({ step: undefined, kind });
    events.emit('loading', LoadingKind.ADD_DEVICE);
    const isWanted = () => this.device === device;
    const error = kind === addingKinds.bridge ? await this.bridgeMesh.prepare(device.btAddr, isWanted) : undefined;
    if (!isWanted()) return;
    if (!error) return addSingleDevice(device.btAddr, device.level);
    events.emit('loading', LoadingKind.NONE);
    toastLong(error);
    this.end();
  }

  /** Called when the device has joined the mesh, or has failed to. */
  private answered(btAddr: string): void {
    const { device } = this;
    const { step, isSaving } = this.state.get();
    // The event may arrive twice, or for a device that was given up earlier.
    if (!device || isSaving || step === 'name') return;
    if (btAddr === NOT_ADDED) return this.end();
    if (btAddr !== device.btAddr) return;
    events.emit('loading', LoadingKind.DEVICE_JOINED);
    if (isPower(device.pid, device.cid)) return this.nameSleeping(device);
    AppGlobals.ADD_SINGLE_BTADDR = btAddr;
    this.askForUnits(btAddr, UNITS_MS / ASK_MS);
    this.heard();
  }

  private askForUnits(btAddr: string, times: number): void {
    if (!times) return this.end();
    pingSingleDevice(btAddr);
    this.page.after(WAIT, ASK_MS, () => this.askForUnits(btAddr, times - 1));
  }

  private heard(): void {
    const { device } = this;
    const { step, kind, isSaving } = this.state.get();
    if (!device || isSaving || AppGlobals.ADD_SINGLE_BTADDR !== device.btAddr || step === 'name') return;
    const wanted = kind?.units ?? addedKinds;
    const units = AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId, apperanceType }) => controlId === device.btAddr && wanted.includes(apperanceType));
    if (!units.length) return;
    if (kind?.register) void this.registerUnnamed(units[0], kind.register);
    else this.askForName(units);
  }

  private async registerUnnamed(unit: DeviceUnitRecord, register: NonNullable<AddingKind['register']>): Promise<void> {
    const { device } = this;
    this.page.cancel(WAIT);
    PingUtil.IS_PING_SINGLE = false;
    this.show({ isSaving: true });
    const error = await register(unit);
    if (this.device !== device) return;
    events.emit('loading', LoadingKind.NONE);
    this.end();
    if (error) this.tellFailure(error);
  }

  private askForName(units: readonly DeviceUnitRecord[]): void {
    this.page.cancel(WAIT);
    PingUtil.IS_PING_SINGLE = false;
    events.emit('loading', LoadingKind.NONE);
    this.show({ step: 'name', units });
  }

  /** A battery device is never in the mesh's device list, and the phone loses the mesh when it falls asleep. So the phone joins again. */
  private nameSleeping({ btAddr: controlId, pid, cid }: FoundDevice): void {
    if (isIos) QxBleApi.exitNet();
    AppGlobals.IS_ADD_SINGLE_DEVICE = false;
    QxBleApi.joinNet();
    const isSensor = isPowerSensor(pid, cid);
    const unit = {
      controlId, index: 0, name: controlId, pid, cid, appId: sleepingFirmware[pid] ?? (isSensor ? OTHER_SENSORS : OTHER_PANELS),
      apperanceType: isSensor ? AppGlobals.SENSOR_TYPE : AppGlobals.SWITCH_TYPE,
      unitCount: 1, version: '', meshId: String(AppGlobals.MESH_ID), group: [] as number[],
    } as DeviceUnitRecord;
    noteBatteryDevice(unit);
    this.buttons.prepare({ btAddr: controlId, pid, cid });
    this.askForName([unit]);
  }

  async register(name: string, room: WantedRoom): Promise<void> {
    const { kind, units, isSaving } = this.state.get();
    const isNamed = BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH) && (room.groupId !== undefined || BleUtil.isName(room.name, AppGlobals.GROUP_NAME_LENGTH));
    if (isSaving || !isNamed) return;
    this.lastName = name;
    const { device } = this;
    this.show({ isSaving: true });
    const isOnline = await hasNetwork();
    if (this.device !== device) return;
    if (!isOnline) return this.show({ isSaving: false });
    const { error, isUnfinished } = await withProgress(this.save(kind, units, name, room));
    if (this.device !== device) return;
    if (isUnfinished) this.show({ isSaving: false });
    else this.end();
    if (error) this.tellFailure(error);
    else toastShort(MessageCatalog.t('toast13'));
  }

  private async save(kind: AddingKind | undefined, units: readonly DeviceUnitRecord[], name: string, wanted: WantedRoom): Promise<Saved> {
    const { device } = this;
    const isSameMesh = sameMeshCheck();
    const [first] = units;
    // Climate panels belong to the light room: this converts the room's id.
    if (kind === addingKinds.airPanel) return { error: await registerAirPanel(first, name, (wanted.groupId ?? 0) % AppGlobals.LIGHT_GROUP_NUM) };
    if (kind === addingKinds.bridge) {
      const refusal = await this.bridgeMesh.register(first, name);
      if (!refusal && this.device === device) this.openGateway(first);
      // Without this record the phone would leave the bridge's mesh, with no way back.
      return { error: refusal, isUnfinished: !!refusal };
    }
    if (kind === addingKinds.serialModule) {
      const refusal = await registerSerialModule(first, name);
      // Without the records of its buttons the module can't be configured.
      return { error: refusal, isUnfinished: !!refusal };
    }
    const known = wanted.groupId === undefined && this.newRoom?.name === wanted.name ? this.newRoom : wanted;
    const { controlId: btAddr, pid, cid } = first;
    const { room, error, isIncomplete } = await (isPower(pid, cid) ? registerBatteryDevice(first, name, known) : registerNewDevice(units, name, known));
    if (isSameMesh()) this.buttons.setSwitchDefaultSetting({ btAddr, pid, cid, roomId: room.groupId });
    if (this.device === device) this.newRoom = room;
    // The mesh never reports sleeping devices, so missing records would not be created later.
    return { error, isUnfinished: isIncomplete && isPower(pid, cid) };
  }

  private openGateway({ controlId: btAddr, pid, cid, version }: DeviceUnitRecord): void {
    this.page.navigation.navigate('GateWaySetting', { gateWayType: gatewayType(pid, cid), isLine: true, btAddr, version, isNew: true });
  }

  /**
   * Called when the user cancels, at any step. A device that has joined the mesh stays there and gets its
   * records without a name. A save in progress continues.
   */
  close(): void {
    const { step, kind, units, isSaving } = this.state.get();
    if (step === 'name' && !isSaving) void this.saveUnnamed(units, kind);
    if (this.device) return this.end();
    const { wayBack } = this;
    this.forget();
    if (step !== 'found') return;
    if (wayBack) wayBack();
    else this.joinArea();
  }

  /** Without records, nobody could name the device before the phone next enters the mesh. */
  private async saveUnnamed(units: readonly DeviceUnitRecord[], kind?: AddingKind): Promise<void> {
    // A bridge leaves its mesh again.
    if (kind === addingKinds.bridge) return;
    const [first] = units;
    const { controlId: name, pid, cid } = first;
    let error: string | undefined;
    if (isPower(pid, cid)) ({ error } = await registerBatteryDevice(first, name, unnamedPlace(first)));
    else if (kind === addingKinds.serialModule) error = await registerSerialModule(first, name);
    else if (kind === addingKinds.airPanel) error = await registerAirPanel(first, name, 0);
    else ({ error } = await registerNewDevice(units, name, unnamedPlace(first)));
    this.page.added();
    if (error) this.tellFailure(error);
  }

  private tellFailure(error: string): void {
    toastLong(error);
    events.emit('records_wanted', 1);
  }

  /** Ends the attempt, successful or not, and returns the phone to the transport that it used before. */
  private end(): void {
    this.bridgeMesh.leave();
    this.forget();
    if (hasLanBroker()) RemoteUtil.setDataTransmitByBLE(false);
    this.page.added();
  }

  /** Back to the beginning. Unlike `end`, doesn't tell the tab. */
  private forget(): void {
    this.scan.stop();
    this.page.cancel(WAIT);
    if (this.device && AppGlobals.ADD_SINGLE_BTADDR === this.device.btAddr) {
      AppGlobals.ADD_SINGLE_BTADDR = '';
      PingUtil.IS_PING_SINGLE = false;
      // Nothing waits for the device's units any more.
      if (isBusyWith(LoadingKind.DEVICE_JOINED)) events.emit('loading', LoadingKind.NONE);
    }
    this.device = undefined;
    this.wayBack = undefined;
    this.newRoom = undefined;
    this.all.isRunning = false;
    this.state.set(closed);
    this.bridgeMesh.discard();
  }
}

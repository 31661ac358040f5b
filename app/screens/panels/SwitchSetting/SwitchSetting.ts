import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { UnitState } from '../../../core/types/mesh';
import type { ReplySource } from '../../../core/types/vendor';
import { readVersion } from '../../../home/data/newerFirmware';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { followRooms, unlessDeleted, type Room } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { saveDemoPanel } from '../../../home/panels/demoPanel';
import {
  type BacklightHours, isHiddenBy, isLoad, isPanelItself, isSensorProduct, lightRoomOf, type PanelChanges, panelParts, type PanelPart, type Plan, SENSOR_UNITS,
} from '../../../home/panels/panelParts';
import { savePanel, visitPanel } from '../../../home/panels/savePanel';
import { onPanelPage } from '../../../home/replacing/replacementRules';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask } from '../../../mesh/control/ask';
import { senderAddress } from '../../../mesh/control/sender';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { elevenKeyButtons, SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { unitsNow } from '../../../mesh/devices/units';
import { driverProduct } from '../../../mesh/frames/lamps';
import { BatteryDevice } from '../../BatteryDevice';
import { FirmwareOffer } from '../../FirmwareOffer';
import { Migration } from '../../lights/migration/Migration';
import { mayChangeHome } from '../../mayChangeHome';
import { Backlight } from './Backlight';

export interface PanelParams {
  btAddr: string;
  name: string;
  appId: number;
  /** 0: offline. */
  isLine: number;
  /** "61904 2.4"; empty until the panel has reported it. */
  version: string;
  pid: number;
  cid: number;
  layout?: string;
  /** The page closes. */
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SwitchSetting: PanelParams;
  }
}

interface PanelState {
  isOnline: boolean;
  version: string;
  appId: number;
  /** The product as which the panel runs now; convertible panels report it. */
  pid: number;
  /** Undefined until they are known, as are the rooms. */
  parts?: readonly PanelPart[];
  rooms?: readonly Room[];

  // what the user has chosen
  name?: string;
  roomId?: number;
  model?: number;
  hours?: BacklightHours;
  /** By unit. */
  hidden: Readonly<Record<number, boolean>>;

  isHelpOpen?: boolean;
}

const { isLowPowerButton11, isLumenoRuvEriz, isPowerSwitch, isSwitchChangePid, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;
const NOT_SET = 255;

/** A wall switch or touch panel. */
export class SwitchSetting extends Screen<PanelState, PanelParams> {
  state: PanelState = {
    isOnline: this.params.isLine !== 0, version: this.params.version, appId: this.params.appId, pid: this.params.pid, hidden: {},
  };

  readonly backlight = new Backlight(this);
  readonly battery = isPowerSwitch(this.params.pid, this.params.cid) ? new BatteryDevice(this, {
    btAddr: this.params.btAddr,
    version: this.params.version,
    ask: () => MeshUtil.getButtonSetting(this.params.btAddr),
    answered: () => this.panelAnswered(),
    changed: (appId, version) => {
      this.setState({ appId, version });
      void this.firmware.check();
    },
  }) : undefined;
  readonly firmware = new FirmwareOffer(this, () => ({ btAddr: this.params.btAddr, pid: this.pid, cid: this.cid, appId: this.state.appId, version: this.state.version }));
  readonly migration = new Migration(this, onPanelPage);
  private isBlank = false;
  private isSaved = false;

  protected override mounted(): void {
    visitPanel(this.params.btAddr);
    this.closeWithDevice(this.params.btAddr);
    const isOwn = (reply: ReplySource) => senderAddress(reply) === this.params.btAddr;
    this.on('get_button_settings', reply => isOwn(reply) && this.battery?.answered());
    this.on('get_button_config', reply => {
      if (!isOwn(reply)) return;
      this.isBlank = reply.config.every(byte => (byte & 0xff) === NOT_SET);
      this.battery?.answered();
    });
    // A key was set on the page above.
    this.on('button_setting_status', reply => {
      if (!isOwn(reply)) return;
      if (reply.status === 0) this.isBlank = false;
      this.battery?.answered();
    });
    // Reads the device itself, as the lists of controllable units leave out panels.
    this.on('devices_change', () => this.reached(unitsNow().device(this.params.btAddr)));
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.on('home_device_unit_group', () => this.readParts());
    this.firmware.follow(version => this.setState({ version }));
    this.readRecords();
    followRooms(this, 'light', rooms => this.setState({ rooms, roomId: unlessDeleted(rooms, this.state.roomId) }));
    if (this.battery) this.battery.start();
    else if (this.state.isOnline) this.panelAnswered();
  }

  /** The panel is back online, or another one has replaced it. */
  private reached(panel?: Pick<UnitState, 'pid' | 'appId' | 'version'>): void {
    if (!panel || this.battery || this.state.isOnline) return;
    const { pid, appId, version } = panel;
    this.setState({ pid, appId, version });
    this.panelAnswered();
  }

  /** The panel's settings can be read now. */
  private panelAnswered(): void {
    this.setState({ isOnline: true });
    this.backlight.load();
    void this.firmware.check();
    if (this.battery || isDemo()) return;
    MeshUtil.getButtonSetting(this.params.btAddr);
    if (this.isConvertible) void this.askProduct();
  }

  private async askProduct(): Promise<void> {
    const reported = await ask(this.params.btAddr, driverProduct);
    if (reported) this.setState({ pid: reported.pid });
  }

  private readRecords(): void {
    this.readParts();
    if (!this.state.parts) void ServerUtil.loadHomeUnits();
  }

  private readParts(): void {
    this.setState({ parts: panelParts(this.params.btAddr) });
  }

  // what the page shows: what the user has chosen, else what is known

  get pid(): number {
    return this.state.pid;
  }

  get cid(): number {
    return this.params.cid;
  }

  get model(): number {
    return this.state.model ?? this.pid;
  }

  private get plan(): Plan {
    return { pid: this.pid, cid: this.cid, model: this.model, hidden: this.state.hidden };
  }

  private get itself(): PanelPart | undefined {
    return this.state.parts?.find(isPanelItself);
  }

  private get knownName(): string {
    return this.itself?.name || this.params.name;
  }

  get name(): string {
    return this.state.name ?? this.knownName;
  }

  /** Undefined until the room is known. */
  get room(): { roomId: number; name: string } | undefined {
    const { rooms, parts, roomId = parts && lightRoomOf(this.itself?.group) } = this.state;
    if (!rooms || roomId === undefined) return undefined;
    return rooms.find(room => room.roomId === roomId) ?? { roomId: 0, name: MessageCatalog.t('room0') };
  }

  get loads() {
    // A desk lamp has a built-in panel, and its light can't be hidden from the lists.
    if (isLumenoRuvEriz(this.pid, this.cid)) return [];
    return (this.state.parts ?? []).filter(isLoad).map(part => ({ unit: part.unit, name: part.name, isHidden: isHiddenBy(this.plan, part.unit, part) }));
  }

  get sensors() {
    if (!isSensorProduct(this.model, this.cid)) return [];
    return SENSOR_UNITS.map(unit => {
      const part = this.state.parts?.find(known => known.unit === unit && !isPanelItself(known));
      return { unit, name: part?.name ?? this.name, isHidden: isHiddenBy(this.plan, unit, part) };
    });
  }

  get isConvertible(): boolean {
    return isSwitchChangePid(this.model, this.cid) || isSwitchSensorChangePid(this.model, this.cid);
  }

  get hours(): BacklightHours | undefined {
    return this.state.hours ?? this.backlight.settings.values.get().hours;
  }

  /** Only offline panels can be replaced. Battery panels are excluded, as they sleep most of the time. */
  get canBeReplaced(): boolean {
    return !this.state.isOnline && !this.battery && SwitchLayoutConst.getSwitchButtons(this.pid, this.cid) !== 0;
  }

  // what the user does

  requireReachable(): boolean {
    return this.state.isOnline || refuse('toast21');
  }

  /** Call this before changing a row of the panel. */
  mayChange(): boolean {
    return this.requireReachable() && MeshUtil.authorityAdminOrUser();
  }

  rename(name: string): void {
    if ((this.state.version || refuse('toast21')) && this.mayChange()) this.setState({ name });
  }

  hide(unit: number, isHidden: boolean): void {
    if (this.mayChange()) this.setState({ hidden: { ...this.state.hidden, [unit]: isHidden } });
  }

  chooseRoom(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('RoomSelect', {
      roomId: this.room?.roomId ?? 0, apperanceType: AppGlobals.SWITCH_TYPE, callback: (roomId, rooms) => this.setState({ roomId, rooms }),
    });
  }

  chooseModel(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('ModelSelect', {
      model: this.model, tag: 'SwitchSetting', cid: this.cid, callback: (model: number) => this.setState({ model: Number(model) }),
    });
  }

  openMore(): void {
    const { isOnline: isLine, version, appId } = this.state;
    this.navigation.navigate('SwitchAndSensorMoreSetting', {
      btAddr: this.params.btAddr, isLine, pid: this.pid, version, tag: 'SwitchSetting', isOta: !!this.firmware.offer.get(), cid: this.cid, appId,
      apperanceType: AppGlobals.SWITCH_TYPE, roomId: this.room?.roomId ?? 0,
    });
  }

  /** `key` as it is numbered on the panel. */
  openKey(key: number): void {
    const { btAddr } = this.params;
    const { pid, cid, name } = this;
    if (!this.requireReachable() || isSensorProduct(pid, cid)) return;
    if (this.battery && !this.state.version) return this.battery.isWanted.set(true);
    this.battery?.stopPolling();
    const buttonChoose = isLowPowerButton11(pid, cid) ? elevenKeyButtons[key - 1] ?? key : key;
    this.navigation.navigate('SwitchButtonSetting', {
      btAddr, buttonChoose, name, appId: this.state.appId, pid, cid, roomId: this.room?.roomId ?? 0, tag: 'SwitchSetting',
    });
  }

  /** Starts replacing this panel by another one, which takes over all its settings. */
  replace(): void {
    if (MeshUtil.authorityAdminOrUser()) this.migration.ask({ btAddr: this.params.btAddr, pid: this.pid, cid: this.cid, apperanceType: AppGlobals.SWITCH_TYPE });
  }

  async save(): Promise<void> {
    if (!(await mayChangeHome()) || this.isSaved) return;
    if (!this.state.version) return void refuse('toast21');
    if (!this.requireReachable() || !BleUtil.isName(this.name, AppGlobals.DEVICE_NAME_LENGTH)) return;
    this.isSaved = true;
    if (isDemo()) saveDemoPanel(this.changes);
    else void savePanel(this.changes);
    this.navigation.goBack();
  }

  private get changes(): PanelChanges {
    const { name, params: { btAddr }, isBlank, hours, state: { roomId, version } } = this;
    const level = this.backlight.settings.values.get().level?.percent;
    return { ...this.plan, btAddr, firmware: readVersion(version), name, isRenamed: name !== this.knownName, roomId, level, hours, isBlank };
  }

  protected override unmounted(): void {
    MeshUtil.initSyncControl(AppGlobals.ALL_DEVICES_UNITS);
    if (!this.isSaved) this.backlight.close();
    this.params.callback?.();
  }
}

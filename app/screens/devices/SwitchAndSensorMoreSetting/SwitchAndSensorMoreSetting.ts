import { CurtainUtil } from '../../../commands/CurtainUtil';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { isDemo, sameMeshCheck } from '../../../core/conditions';
import type { DeviceKind } from '../../../core/deviceKinds';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { SaveLocalUtil } from '../../../home/data/SaveLocalUtil';
import { getMeshInfo } from '../../../home/data/ServerUtil/meshes';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { write } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { listedDevices } from '../../../mesh/devices/lookups';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { unitsNow } from '../../../mesh/devices/units';
import { driverProduct } from '../../../mesh/frames/lamps';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { Deletion } from '../../Deletion';
import { followVersion } from '../../FirmwareOffer';
import { LiveSettings } from '../../LiveSettings';
import { usualModel } from '../lightModels';
import { type Check, type Row, deviceRows, workRows } from './rows';
import { liveValues, type LiveValues } from './liveValues';

interface Params {
  btAddr: string;
  pid: number;
  cid: number;
  /** Id of the firmware; pages of older sensors are opened without it. */
  appId?: number;
  /** App id and version, as in "61904 2.4"; empty until the device has reported it. */
  version: string;
  isLine: number | boolean;
  /** There is newer firmware. */
  isOta: boolean;
  /** The page below, which closes together with this one when the device is deleted. */
  tag: 'DeviceSetting' | 'SwitchSetting' | 'EditSensor' | 'EditSensorNew' | 'Module485Setting';
  apperanceType: DeviceKind;
  name?: string;
  /** Only for panels. */
  roomId?: number;
  /** Only for sensors: a `SensorModeConst`, and whether sensing can be switched off. */
  mode?: number;
  isSensorOnOff?: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SwitchAndSensorMoreSetting: Params;
  }
}

interface State {
  version: string;
  isOnline: boolean;
  /** The home's meshes. `area`: the device's new one, after it was moved. */
  areas: readonly HomeMesh[];
  area?: HomeMesh;
  isReversed: boolean;
  dialog?: 'direction' | 'reset';
  isResetting?: boolean;
}

type ProductTest = (pid: number, cid: number) => boolean;

const { isSwitchSensorChangePid, isCurtain1, isDreamCurtain, isCurtainNoWithClearStroke, isPower, isLightChangePid, isCurrent } = DeviceFunctionByPidCidUtil;
const rows = [...workRows, ...deviceRows];
/** This page and the one that led here. */
const WITH_OPENER = 2;

/** Further settings and facts about a device, depending on its product. */
export class SwitchAndSensorMoreSetting extends Screen<State, Params> {
  state: State = { version: this.params.version, isOnline: !!this.params.isLine, areas: AppGlobals.HOME_MESH_LIST, isReversed: false };

  readonly settings = new LiveSettings<LiveValues>(this, this.params.btAddr, liveValues(this.params));
  readonly deletion = new Deletion(this, this.params.btAddr, () => this.state.isOnline && !this.hasLeft, this.is(isPower));
  /** The unit's state when it was last checked. */
  private lastState = '';

  protected override mounted(): void {
    const { btAddr } = this.params;
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.deletion.listen();
    this.on('home_mesh', ({ meshs }) => this.setState({ areas: [...meshs].sort(BleUtil.dataSort) }));
    this.on('devices_change', () => {
      this.reached();
      this.followUnit();
    });
    followVersion(this, btAddr, version => this.setState({ version }));
    this.addCleanup(QxBleApi.on('onLowPowerDeviceFound', found => {
      if (found.btAddr !== btAddr) return;
      this.setState({ version: `${found.appid} ${found.verMajor}.${found.verMinor}`, isOnline: true });
      this.look();
    }));
    void RoomDataUtil.loadAreas();
    this.settings.load(this.shown(rows).flatMap(({ of, isFor }) => (of && isFor ? [of] : [])));
    this.look();
  }

  /** The controller may have got new firmware on a page above, which it doesn't report. */
  protected override focused(): void {
    if (this.settings.values.get().controller) this.settings.load(['controller']);
  }

  /** Reads missing values, as a battery device may have been asleep, and the battery's again, as it may be a new one. */
  private look(): void {
    if (isDemo()) return;
    const { values } = this.settings;
    void this.settings.probe(rows.flatMap(({ of, isFor }) => (of && !isFor && (of === 'battery' || !values.get()[of]) ? [of] : [])));
  }

  /** Not for battery devices, which may be asleep although the mesh lists them. */
  private reached(): void {
    if (this.state.isOnline || this.is(isPower) || !unitsNow().device(this.params.btAddr)) return;
    this.setState({ isOnline: true });
    this.look();
  }

  /** The device was unplugged while the page was open. Battery devices may also be missing from the list while they are awake. */
  private get hasLeft(): boolean {
    return !this.is(isPower) && !listedDevices().has(this.params.btAddr);
  }

  /** A sensor reports through the state of its unit whether it is sensing. */
  private followUnit(): void {
    const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === this.params.btAddr);
    const state = String([unit?.onOff, unit?.motionOnOff]);
    if (state === this.lastState) return;
    this.lastState = state;
    const { values } = this.settings;
    void this.settings.probe((['recognition', 'sensing'] as const).filter(name => values.get()[name]));
  }

  // what the page shows

  is(...tests: readonly ProductTest[]): boolean {
    return tests.some(test => test(this.params.pid, this.params.cid));
  }

  hasLayout(...layouts: readonly string[]): boolean {
    return layouts.includes(SwitchLayoutConst.getSwitchLayout(this.params.pid, this.params.cid));
  }

  get isPanel(): boolean {
    return this.params.apperanceType === AppGlobals.SWITCH_TYPE;
  }

  /** Rows that depend on the device's answer appear once it has arrived. */
  shown(table: readonly Row[]): readonly Row[] {
    return table.filter(({ isFor, of, isInAllThemes }) => (AppGlobals.IS_THEME_IMAGE_LOCAL || isInAllThemes) && (isFor ? isFor(this) : !of || !!this.settings.values.get()[of]));
  }

  get area(): HomeMesh {
    return this.state.area ?? getMeshInfo(this.params.btAddr);
  }

  get hasStroke(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL && this.is(isCurtain1, isDreamCurtain) && !this.is(isCurtainNoWithClearStroke);
  }

  get canBeReset(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL && this.is(isLightChangePid, isCurrent);
  }

  /** False for lights, which are deleted on their tiles, and on a panel's sensor page (in a downloaded theme only on the older one). */
  get canBeDeleted(): boolean {
    const { tag } = this.params;
    const isSensorPage = tag === 'EditSensor' || (tag === 'EditSensorNew' && AppGlobals.IS_THEME_IMAGE_LOCAL);
    return tag !== 'DeviceSetting' && !(isSensorPage && this.is(isSwitchSensorChangePid));
  }

  // what the user does

  private readonly checks: Record<Check, () => boolean> = {
    role: () => MeshUtil.authorityAdminOrUser(),
    real: () => !isDemo(),
    mains: () => !this.is(isPower),
    online: () => this.state.isOnline || refuse('toast21'),
  };

  /** Runs the checks in this order, until one fails. */
  may(...checks: readonly Check[]): boolean {
    return checks.every(check => this.checks[check]());
  }

  /** Whether a tap on the row leads anywhere. */
  leadsOn({ press, checks = [] }: Row): boolean {
    return !!press && checks.every(check => (check !== 'real' && check !== 'mains') || this.checks[check]());
  }

  /** Parameters for the pages that the rows open. */
  get device() {
    const { btAddr, pid, cid, name = '' } = this.params;
    return { btAddr, pid, cid, name };
  }

  /** The motor can only be told to reverse, and doesn't report its direction. So choosing the one that is shown reverses it, too. */
  turnRound(isReversed: boolean): void {
    if (!this.may('real', 'role')) return;
    MeshUtil.changeCurtainDir(this.params.btAddr);
    this.setState({ isReversed });
  }

  clearStroke(): void {
    if (this.may('real', 'online', 'role')) CurtainUtil.clearCurtainStroke(this.params.btAddr);
  }

  /** Makes the driver run as its usual product. */
  async reset(): Promise<void> {
    const { btAddr: bdAddr, pid: present, cid } = this.params;
    this.setState({ dialog: undefined });
    const pid = usualModel(present, cid);
    if (pid === undefined) return void refuse('toast29');
    this.setState({ isResetting: true });
    const error = await withProgress(this.runAs(bdAddr, pid));
    this.setState({ isResetting: false });
    if (error) return toastShort(error);
    toastShort(MessageCatalog.t('toast28'));
    events.emit('reset_model_power', 1);
    if (this.isMounted) this.navigation.pop(WITH_OPENER);
  }

  /** Resolves with the error, if any. */
  private async runAs(bdAddr: string, pid: number): Promise<string | undefined> {
    const isSameMesh = sameMeshCheck();
    const isAccepted = await write(bdAddr, driverProduct, { pid });
    if (!isAccepted || !isSameMesh()) return MessageCatalog.t('toast29');
    const { error } = isDemo() ? {} : await DeviceUtil.updateDevice(bdAddr, { pid });
    if (!error && isSameMesh()) SaveLocalUtil.saveDevicePid({ bdAddr, pid });
    return error;
  }
}

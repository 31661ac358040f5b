import { CurtainUtil } from '../../../commands/CurtainUtil';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { isDemo, stillHere } from '../../../core/conditions';
import type { DeviceKind } from '../../../core/deviceKinds';
import { events } from '../../../core/events';
import { awaited, toastShort } from '../../../core/feedback';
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
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { unitsNow } from '../../../mesh/devices/units';
import { driverProduct } from '../../../mesh/frames/lamps';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { Deletion } from '../../Deletion';
import { followVersion } from '../../FirmwareOffer';
import { LiveSettings } from '../../LiveSettings';
import { usualModel } from '../lightModels';
import { type Check, type Row, deviceRows, workRows } from './rows';
import { toldValues, type ToldValues } from './told';

interface Params {
  btAddr: string;
  pid: number;
  cid: number;
  /** Of the firmware; older sensors are opened without it. */
  appId?: number;
  /** "61904 2.4"; empty until the device has told it. */
  version: string;
  isLine: number | boolean;
  /** There is newer firmware. */
  isOta: boolean;
  /** The page below, which closes together with this one when the device is gone. */
  tag: 'DeviceSetting' | 'SwitchSetting' | 'EditSensor' | 'EditSensorNew' | 'Module485Setting';
  apperanceType: DeviceKind;
  name?: string;
  /** Of a panel. */
  roomId?: number;
  /** Of a sensor: a `SensorModeConst`, and whether it can be told to heed nothing. */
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
  /** The meshes of the home; the device's own, once it was given another one. */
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

/** What else a device can be told and asked, by its product. */
export class SwitchAndSensorMoreSetting extends Screen<State, Params> {
  state: State = { version: this.params.version, isOnline: !!this.params.isLine, areas: AppGlobals.HOME_MESH_LIST, isReversed: false };

  readonly told = new LiveSettings<ToldValues>(this, this.params.btAddr, toldValues(this.params));
  readonly deletion = new Deletion(this, this.params.btAddr, () => this.state.isOnline);
  /** How the unit stood when it was looked at last. */
  private standing = '';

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
    this.endWith(QxBleApi.on('onLowPowerDeviceFound', found => {
      if (found.btAddr !== btAddr) return;
      this.setState({ version: `${found.appid} ${found.verMajor}.${found.verMinor}`, isOnline: true });
      this.look();
    }));
    void RoomDataUtil.loadAreas();
    this.told.load(this.shown(rows).flatMap(({ of, isFor }) => (of && isFor ? [of] : [])));
    this.look();
  }

  /** The controller may have got new firmware above, of which it tells nobody. */
  protected override focused(): void {
    if (this.told.values.get().controller) this.told.load(['controller']);
  }

  /** A battery device may have slept until now, and its battery may be a new one. */
  private look(): void {
    if (isDemo()) return;
    const { values } = this.told;
    void this.told.look(rows.flatMap(({ of, isFor }) => (of && !isFor && (of === 'battery' || !values.get()[of]) ? [of] : [])));
  }

  /** A battery device may sleep although the mesh has it. */
  private reached(): void {
    if (this.state.isOnline || this.is(isPower) || !unitsNow().device(this.params.btAddr)) return;
    this.setState({ isOnline: true });
    this.look();
  }

  /** What a sensor does it tells with its unit. */
  private followUnit(): void {
    const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === this.params.btAddr);
    const standing = String([unit?.onOff, unit?.motionOnOff]);
    if (standing === this.standing) return;
    this.standing = standing;
    const { values } = this.told;
    void this.told.look((['recognition', 'sensing'] as const).filter(name => values.get()[name]));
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

  /** Those that the device's answer brings up are there once it has come. */
  shown(table: readonly Row[]): readonly Row[] {
    return table.filter(({ isFor, of, isPlain }) => (AppGlobals.IS_THEME_IMAGE_LOCAL || isPlain) && (isFor ? isFor(this) : !of || !!this.told.values.get()[of]));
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

  /** Lights have that on their tiles. A panel that is a sensor too is deleted as a panel; with a theme from the server only where it has the older sensor page. */
  get canBeDeleted(): boolean {
    const { tag } = this.params;
    const isSensorPage = tag === 'EditSensor' || (tag === 'EditSensorNew' && AppGlobals.IS_THEME_IMAGE_LOCAL);
    return tag !== 'DeviceSetting' && !(isSensorPage && this.is(isSwitchSensorChangePid));
  }

  // what the person does

  private readonly checks: Record<Check, () => boolean> = {
    role: () => MeshUtil.authorityAdminOrUser(),
    real: () => !isDemo(),
    mains: () => !this.is(isPower),
    online: () => this.state.isOnline || refuse('toast21'),
  };

  /** In this order. */
  may(...checks: readonly Check[]): boolean {
    return checks.every(check => this.checks[check]());
  }

  /** What leads nowhere takes no touch. */
  leadsOn({ press, checks = [] }: Row): boolean {
    return !!press && checks.every(check => (check !== 'real' && check !== 'mains') || this.checks[check]());
  }

  /** As the pages behind the rows want it. */
  get device() {
    const { btAddr, pid, cid, name = '' } = this.params;
    return { btAddr, pid, cid, name };
  }

  /** The motor only takes it that it shall turn the other way round. As it does not tell how it turns, choosing what shows already does that, too. */
  turnRound(isReversed: boolean): void {
    if (!this.may('real', 'role')) return;
    MeshUtil.changeCurtainDir(this.params.btAddr);
    this.setState({ isReversed });
  }

  clearStroke(): void {
    if (this.may('real', 'online', 'role')) CurtainUtil.clearCurtainStroke(this.params.btAddr);
  }

  /** The driver runs as the product that it came as. */
  async reset(): Promise<void> {
    const { btAddr: bdAddr, pid: present, cid } = this.params;
    this.setState({ dialog: undefined });
    const pid = usualModel(present, cid);
    if (pid === undefined) return void refuse('toast29');
    this.setState({ isResetting: true });
    const error = await awaited(this.runAs(bdAddr, pid));
    this.setState({ isResetting: false });
    if (error) return toastShort(error);
    toastShort(MessageCatalog.t('toast28'));
    events.emit('reset_model_power', 1);
    if (this.isMounted) this.navigation.pop(WITH_OPENER);
  }

  /** Answers why not. */
  private async runAs(bdAddr: string, pid: number): Promise<string | undefined> {
    const isHere = stillHere();
    const isAccepted = await write(bdAddr, driverProduct, { pid });
    if (!isAccepted || !isHere()) return MessageCatalog.t('toast29');
    const { error } = isDemo() ? {} : await DeviceUtil.updateDevice(bdAddr, { pid });
    if (!error && isHere()) SaveLocalUtil.saveDevicePid({ bdAddr, pid });
    return error;
  }
}

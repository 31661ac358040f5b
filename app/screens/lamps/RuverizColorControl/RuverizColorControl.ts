import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { Lamp } from '../../lights/colour/Lamp';

interface Params {
  controlId: string;
  name: string;
  /** The page that opened it. In a room one tile stands for all parts of the lamp. */
  router: RouteName;
  isHsl?: boolean;
  isCtl?: boolean;
  item: { index: number; pid: number; cid: number };
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RuverizColorControl: Params;
  }
}

interface State {
  /** The part that is set, or all of them. */
  lamp: Lamp;
}

const { isLumenoDengdai, isLumenoRuveriz197 } = DeviceFunctionByPidCidUtil;
const ALL = AppGlobals.UNIT_MASK_ALL;

/** A desk lamp, whose parts are set separately or all together. */
export class RuverizColorControl extends Screen<State, Params> {
  /** The parts have different kinds of light: they can't be set together, and the lamp has no sensor settings. */
  private readonly isMixed = isLumenoDengdai(this.params.item.pid, this.params.item.cid);
  readonly hasParts = this.params.router === 'Page2' || this.params.router === 'RoomDevice';
  private readonly lamps = new Map<number, Lamp>();
  state: State = { lamp: this.lampOf(this.hasParts && this.isMixed ? 0 : this.params.item.index) };

  private lampOf(index: number): Lamp {
    const lamp = this.lamps.get(index) ?? new Lamp(this, { isGroup: false, controlId: this.params.controlId, index });
    this.lamps.set(index, lamp);
    return lamp;
  }

  private open(lamp: Lamp): void {
    const { isHsl = false, isCtl = false, item: { pid, cid } } = this.params;
    lamp.open({ isHsl, isCtl, product: { pid, cid } });
  }

  protected override mounted(): void {
    this.open(this.state.lamp);
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  get parts(): { value: number; name: string }[] {
    const { pid, cid } = this.params.item;
    const units = this.isMixed && !isLumenoRuveriz197(pid, cid) ? [0, 1, 2] : [0, 1];
    const parts = units.map(unit => ({ value: unit, name: RoomDataUtil.deviceUnitName(pid, cid, unit) }));
    return this.isMixed ? parts : [{ value: ALL, name: MessageCatalog.t('page2_txt1') }, ...parts];
  }

  choose(index: number): void {
    const isKnown = this.lamps.has(index);
    const lamp = this.lampOf(index);
    if (!isKnown) this.open(lamp);
    this.setState({ lamp });
  }

  get canSense(): boolean {
    return this.hasParts && !this.isMixed;
  }

  openSensing(): void {
    const { controlId: btAddr, name } = this.params;
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('RuverizSensor', { btAddr, name });
  }
}

import type { HslColour } from '../../../components/charts/CIE1931Chart';
import { LightUtil } from '../../../commands/LightUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { isControlled } from '../../../core/deviceKinds';
import { observable } from '../../../core/observable';
import { keepSame } from '../../../core/same';
import type { Screen } from '../../../core/Screen';
import type { DeviceUnitRecord, UnitState } from '../../../core/types/mesh';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import { colourOf, showsColour } from '../../../mesh/devices/colourOf';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { productOfGroup, type Product } from '../../../mesh/devices/lampProduct';
import { unitsAt, unitsNow, watchUnits } from '../../../mesh/devices/units';
import { combinedState, unitNow } from '../../../mesh/devices/unitStates';
import { whiteOf, type White } from '../../../mesh/devices/whites';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { isPoint } from './points';

/** `index` may be `UNIT_MASK_ALL`, for all units of the device. */
export type LampTarget = { isGroup: false; controlId: string; index: number } | { isGroup: true; controlId: number };

/** Colours are raw, as the mesh has them. */
export interface Light {
  onOff: boolean;
  /** Percent. */
  level: number;
  temperature: number;
  deltaUv: number;
  /** The last `deltaUv` that was a real distance, and not the code of a colour point. */
  distance: number;
  hue: number;
  saturation: number;
  /** True if the lamp shows its colour, false if its white; undefined while unknown. */
  isColour: boolean | undefined;
  /** Percent of the second channel. */
  level1: number;
  /** Position within the lowest percent, from 0 to 100. */
  deepLevel: number;
}

export interface LampKind {
  product: Product;
  isHsl: boolean;
  isCtl: boolean;
  /** White can be chosen on the black-body line and beside it. */
  isPellard: boolean;
}

/** What a page does with the lamp. */
export interface LampUse {
  /** Its changes go to the lamp. */
  sends: boolean;
  /** It shows what the lamp reports. */
  follows: boolean;
  /** Values set here are for later use, and stay whatever the lamp does meanwhile. */
  isForLater?: boolean;
  /** Only the hue of a colour is used; its saturation is always full. */
  isHueOnly?: boolean;
}

export type Colour = Pick<Light, 'hue' | 'saturation'>;

const FULL = 65535;
const RELEASED = 1;
/** By then the lamp has reported its new light, if it has received it. */
const ANSWER_MS = 5000;
const REPORT_MS = 1000;
/** Level for switching on a lamp whose last level is unknown. */
const DEFAULT_LEVEL = 50;
const SECOND_UNIT = 1;

const dark: Light = { onOff: false, level: 0, temperature: 0, deltaUv: 0, distance: 0, hue: 0, saturation: FULL, isColour: undefined, level1: 0, deepLevel: 100 };

/** A room's group also contains its wall panels, which have no light. */
const unitsOf = (target: LampTarget): readonly UnitState[] =>
  (target.isGroup ? unitsNow().group(target.controlId).filter(({ apperanceType }) => isControlled(apperanceType)) : unitsAt(target.controlId, target.index));

/** Not every lamp reports its second channel. */
type Told = Omit<Light, 'level1' | 'distance'> & Partial<Light>;

/** For several lamps, each value is the highest of theirs. */
function lightOf(units: readonly UnitState[], { isGroup }: LampTarget): Told {
  // White lamps report a saturation too, but it has no meaning.
  const able = (ability: 'isHsl' | 'isCtl') => (units.some(unit => unit[ability]) ? units.filter(unit => unit[ability]) : units);
  const most = (name: 'temperature' | 'deltaUv' | 'hue' | 'saturation', of: readonly UnitState[]) => Math.max(...of.map(unit => unit[name] ?? 0));
  const [colours, whites] = [able('isHsl'), able('isCtl')];
  const state = combinedState(units.map(unitNow));
  const second = unitsNow().unit(units[0].controlId, SECOND_UNIT);
  const [temperature, hue] = [most('temperature', whites), most('hue', colours)];
  return {
    ...state,
    temperature, deltaUv: most('deltaUv', whites), hue, saturation: most('saturation', colours),
    isColour: showsColour({ ...abilitiesOf(units), temperature, hue, functionId: ranLast(units) }),
    ...(isGroup ? { level1: state.level } : second && { level1: unitNow(second).level }),
    deepLevel: Math.max(...units.map(({ bright }: Partial<DeviceUnitRecord>) => deepStepOf(bright ?? FULL))),
  };
}

/** A lamp or a group, for a page that shows and sets it. Values are in the units that the page shows. */
export class Lamp {
  readonly kind = observable<LampKind>({ product: { pid: 0, cid: 0 }, isHsl: false, isCtl: false, isPellard: false });
  readonly light = observable(dark);
  /** The last colour that was chosen by its coordinates. */
  readonly byCoordinates = observable<HslColour | undefined>(undefined);
  /** Called when the user changes the light here. */
  onSet?: () => void;
  /** As last reported by the lamp. */
  private reported?: Told;
  /** Values that were set here and that the lamp has not reported yet. */
  private pending: Partial<Light> = {};
  /** The last thing that the user chose here was a colour, and not a white or a rhythm. */
  private isColourChosen = false;

  constructor(private readonly page: Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'closeAsDeleted' | 'closeWithDevice'>, readonly target: LampTarget, readonly use: LampUse = { sends: true, follows: true }) {}

  /**
   * `known` and `chosen` apply until the mesh reports the lamp, or permanently if the page doesn't follow it.
   * Of `hue` and `temperature`, the one that wasn't chosen is -1; both are if neither was.
   */
  open(known: Partial<LampKind> = {}, chosen: Partial<Light> = {}): void {
    const { hue = 0, temperature = 0 } = chosen;
    this.learn(known);
    // If exactly one of them is set, the user has chosen it. If both are -1, nothing was chosen.
    const isChosen = (hue < 0) !== (temperature < 0);
    const isColour = isChosen ? temperature < 0 : hue < 0 ? undefined : showsColour({ ...this.kind.get(), hue, temperature });
    this.show({ ...chosen, hue: Math.max(hue, 0), temperature: Math.max(temperature, 0), isColour });
    const { onOff, level } = this.light.get();
    if (this.use.isForLater && isChosen) this.pending = { ...this.light.get() };
    else if (this.use.isForLater && chosen.level !== undefined) this.pending = { onOff, level };
    this.follow();
    this.page.addCleanup(watchUnits(() => this.follow()));
    if (this.use.follows && !this.use.isForLater) this.closeWithTarget();
  }

  /** Closes the page if another user deletes the lamp or the group. */
  private closeWithTarget(): void {
    const { target: { isGroup, controlId }, page } = this;
    page.closeWithDevice(controlId);
    // One event may stand for several changes.
    page.on('home_group', () => isGroup && isGroupGone(controlId) && page.closeAsDeleted());
  }

  /** "#rrggbb" of its light; undefined where nobody knows it. */
  get colour(): string | undefined {
    const { product, isHsl, isCtl } = this.kind.get();
    const { QX_PROFILE_FUNCTION_ID_CTL: white, QX_PROFILE_FUNCTION_ID_HSL: colour } = AppGlobals;
    const light = this.light.get();
    return colourOf({ ...product, isHsl, isCtl, ...light, apperanceType: AppGlobals.LIGHT_TYPE, functionId: light.isColour ? colour : white });
  }

  get white(): White {
    const { pid, cid } = this.kind.get().product;
    return whiteOf(pid, cid);
  }

  private learn(kind: Partial<LampKind>): void {
    const before = this.kind.get();
    const now = { ...before, ...kind, product: keepSame(before.product, kind.product ?? before.product) };
    if (keepSame(before, now) !== before) this.kind.set(now);
  }

  private show(light: Partial<Light>): void {
    const before = this.light.get();
    const now = { ...before, ...light, ...(this.use.isHueOnly && { saturation: FULL }) };
    if (!isPoint(now.deltaUv)) now.distance = now.deltaUv;
    if (keepSame(before, now) !== before) this.light.set(now);
  }

  private follow(): void {
    const units = unitsOf(this.target);
    // If the mesh doesn't know the lamp, or no longer does, the last values stay.
    if (!units.length) return;
    this.learn(kindOf(units, this.target.isGroup));
    if (!this.use.follows) return;
    const now = lightOf(units, this.target);
    const names = Object.keys(now) as (keyof Light)[];
    if (!this.use.isForLater) for (const name of names) if (now[name] === this.pending[name]) delete this.pending[name];
    // A value that was set here stays until the lamp reports it, and then until the lamp reports another one.
    const news = names.filter(name => now[name] !== this.reported?.[name] && !(name in this.pending));
    this.reported = now;
    if (news.length) this.show(Object.fromEntries(news.map(name => [name, now[name]])));
  }

  /** Shows the light at once. Commands are throttled while the finger moves, but always sent on release. */
  private set(type: Gesture, light: Partial<Light>, command: () => void): void {
    // The virtual home reports the new light during the command.
    if (!isDemo()) Object.assign(this.pending, light);
    this.onSet?.();
    this.show(light);
    if (this.use.sends && BleUtil.isSend(type)) command();
    this.awaitReport();
  }

  /** If the lamp hasn't accepted its new light, the page shows the present one again. */
  private awaitReport(): void {
    const { sends, follows, isForLater } = this.use;
    if (!sends || !follows || isForLater || isDemo()) return;
    // A page may have one `Lamp` for each unit of a device, and each needs its own timer.
    const slot = `lampAnswer ${this.target.isGroup ? '' : this.target.index}`;
    this.page.after(slot, ANSWER_MS, () => {
      QxBleApi.allDevicesStatus();
      this.page.after(slot, REPORT_MS, () => {
        this.pending = {};
        this.show(this.reported ?? dark);
        this.follow();
      });
    });
  }

  /** The level to which the lamp returns when switched on. */
  private get lastLevel(): number {
    return (this.use.follows && Math.max(0, ...unitsOf(this.target).map(({ level }) => level))) || DEFAULT_LEVEL;
  }

  /** The level for a new colour or white. A lamp that is off is switched on, so that the user sees the result. */
  private get litLevel(): number {
    return this.light.get().level || this.lastLevel;
  }

  toggle(): void {
    const { target } = this;
    const onOff = !this.light.get().onOff;
    this.set(RELEASED, { onOff, level: onOff ? this.lastLevel : 0 }, () => {
      if (target.isGroup) MeshUtil.onOffGroup(target.controlId, onOff);
      else MeshUtil.onOff(target.controlId, target.index, onOff);
    });
  }

  setLevel(percent: number, type: Gesture): void {
    const { target } = this;
    this.set(type, { level: percent, onOff: percent > 0, ...(target.isGroup && { level1: percent }) }, () => {
      if (target.isGroup) MeshUtil.levelGroup(target.controlId, percent, type);
      else MeshUtil.level(target.controlId, target.index, percent, type);
    });
  }

  /** Sets the second channel. Groups have none, so their level is set instead. */
  setLevel1(percent: number, type: Gesture): void {
    const { target } = this;
    if (target.isGroup) this.setLevel(percent, type);
    else this.set(type, { level1: percent }, () => MeshUtil.level(target.controlId, SECOND_UNIT, percent, type));
  }

  /** Dims within the lowest percent, in a hundred steps. */
  setDeepLevel(step: number, type: Gesture): void {
    const { target } = this;
    const level = step > 0 ? DEEPEST + DEEP_STEP * (step - 1) : 0;
    this.set(type, { deepLevel: step, level: Math.min(step, 1), onOff: step > 0 }, () => {
      LightUtil.deepControl(target.isGroup, target.controlId, target.isGroup ? 0 : target.index, level, RELEASED);
    });
  }

  setTemperature(shown: number, type: Gesture): void {
    const { white } = this;
    this.setWhite(white.raw(shown), white.unit === 'step' ? this.light.get().deltaUv : 0, type);
  }

  setDeltaUv(shown: number, type: Gesture): void {
    const { white } = this;
    this.setWhite(white.raw(white.shown(this.light.get().temperature)), white.duv!.raw(shown), type);
  }

  /** `temperature` and `deltaUv` are raw; some values of `deltaUv` stand for colour points. */
  setWhite(temperature: number, deltaUv: number, type: Gesture, level = this.litLevel): void {
    const { target } = this;
    // A room's lamps keep their own levels, and those that are off stay off.
    const isRoom = target.isGroup && target.controlId < AppGlobals.GROUP_START_ID;
    const white = { temperature, deltaUv, isColour: false };
    this.isColourChosen = false;
    this.set(type, isRoom ? white : { ...white, level, onOff: level > 0 }, () => {
      if (target.isGroup) MeshUtil.temperatureGroupKorrant(target.controlId, level, temperature, deltaUv, type);
      else MeshUtil.temperatureKorrant(target.controlId, target.index, level, temperature, deltaUv, type);
    });
  }

  /** The lamp fades after the moving dial; a slow connection carries only the release. */
  followDay(white: number, type: Gesture): void {
    const { target, litLevel: level } = this;
    this.isColourChosen = false;
    this.set(type, { temperature: white, deltaUv: 0, isColour: false, level, onOff: true }, () => {
      if (!target.isGroup) MeshUtil.temperature(target.controlId, target.index, level, BleUtil.qxLevel2Percent(white), type);
    });
  }

  /** `lightness` is raw: a colour from a chart brings its own. */
  setColour({ hue, saturation }: Colour, type: Gesture, lightness = BleUtil.percent2Level(this.litLevel)): void {
    const { target, use: { isHueOnly } } = this;
    const raw = { hue: Math.trunc(hue), saturation: isHueOnly ? FULL : Math.trunc(saturation) };
    const level = BleUtil.qxLevel2Percent(lightness);
    this.isColourChosen = true;
    this.set(type, { ...raw, isColour: true, level, onOff: level > 0 }, () => {
      if (target.isGroup) MeshUtil.hSLGroupByPellard(target.controlId, lightness, raw.hue, raw.saturation, type);
      else MeshUtil.hSLByPellard(target.controlId, target.index, lightness, raw.hue, raw.saturation, type);
    });
  }

  /** True if the user has chosen a colour, which replaces the rhythm in a scene. */
  get hasNewColour(): boolean {
    return this.isColourChosen && this.kind.get().isHsl;
  }

  /** Call this after a rhythm was chosen: in a scene, it replaces the colour that was chosen before. */
  followRhythm(): void {
    this.isColourChosen = false;
  }

  /** The light for storing. Of `hue` and `temperature`, the one that isn't shown is -1; both are while the lamp's light is unknown. */
  result() {
    const { level, hue, saturation, temperature, deltaUv, isColour } = this.light.get();
    if (!isColour) return { level, hue: -1, saturation, temperature: isColour === undefined ? -1 : temperature, deltaUv: deltaUv & ~1 };
    // An odd `deltaUv` marks a colour, but a scene needs 0 for a colour that was chosen here.
    const marked = this.hasNewColour ? 0 : this.isColourChosen ? hue | 1 : deltaUv && deltaUv | 1;
    return { level, hue, saturation, temperature: -1, deltaUv: marked };
  }
}

const DEEPEST = 90;
const DEEP_STEP = 6;

const deepStepOf = (raw: number): number => (raw > 0 ? Math.min(Math.max(Math.round((raw - DEEPEST) / DEEP_STEP) + 1, 1), 100) : 0);

const ranLast = (units: readonly Partial<DeviceUnitRecord>[]) => units.find(({ isHsl }) => isHsl)?.functionId;

const abilitiesOf = (units: readonly UnitState[]) => ({ isHsl: units.some(({ isHsl }) => isHsl), isCtl: units.some(({ isCtl }) => isCtl) });

function kindOf(units: readonly UnitState[], isGroup: boolean): LampKind {
  const { pid, cid } = isGroup ? productOfGroup(units) : units[0];
  return {
    product: { pid, cid },
    ...abilitiesOf(units),
    isPellard: units.every(({ pid, cid }) => DeviceFunctionByPidCidUtil.isPellard(pid, cid)),
  };
}

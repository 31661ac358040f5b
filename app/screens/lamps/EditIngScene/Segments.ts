import { AppGlobals } from '../../../core/AppGlobals';
import { observable } from '../../../core/observable';
import { keepSame } from '../../../core/same';
import type { Screen } from '../../../core/Screen';
import type { UnitReport } from '../../../core/types/mesh';
import type { SceneUnitRow } from '../../../home/scenes/sceneRows';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import { unitsNow } from '../../../mesh/devices/units';
import { QxBleApi } from '../../../mesh/QxBleApi';

/** Percent, and the colour as the mesh has it. */
interface SegmentLight {
  level: number;
  hue: number;
  saturation: number;
}

interface State {
  /** As last reported by the lamp or set here. */
  lights: readonly (SegmentLight | undefined)[];
  chosen: number;
  /** Changes apply to both segments. */
  areBoth: boolean;
}

/** Level of a segment that was off when its colour is chosen, so that the user sees the colour. */
const DEFAULT_LEVEL = 50;

const lightOf = ({ onoff, level, hue, saturation }: UnitReport): SegmentLight => ({ level: onoff ? BleUtil.qxLevel2Percent(level) : 0, hue, saturation });

/** The lamp's two segments, each with its own light. The second one is missing from all lists of units. */
export class Segments {
  readonly state = observable<State>({ lights: [undefined, undefined], chosen: 0, areBoth: false });
  /** The user has changed the light here. */
  isSet = false;
  private reported: readonly (SegmentLight | undefined)[] = [];

  constructor(private readonly page: Pick<Screen<object>, 'addCleanup'>, private readonly btAddr: string) {}

  open(): void {
    this.page.addCleanup(QxBleApi.on('allDevicesStatus', report => this.hear(report[this.btAddr] ?? [])));
    QxBleApi.allDevicesStatus();
  }

  /** A value that was set here stays until the lamp reports a new one. */
  private hear(reports: readonly UnitReport[]): void {
    if (AppGlobals.SLIDER_IS_MOVE) return;
    const { reported } = this;
    const now = this.state.get().lights.map((_, unit) => {
      const report = reports.find(entry => entry.unit === unit);
      return report ? keepSame(reported[unit], lightOf(report)) : reported[unit];
    });
    this.reported = now;
    this.show({ lights: this.state.get().lights.map((light, unit) => (now[unit] === reported[unit] ? light : now[unit])) });
  }

  show(change: Partial<State>): void {
    this.state.set({ ...this.state.get(), ...change });
  }

  get light(): SegmentLight | undefined {
    const { lights, chosen } = this.state.get();
    return lights[chosen];
  }

  private set(type: Gesture, change: Partial<SegmentLight>, command: (unit: number) => void, areBoth = this.state.get().areBoth): void {
    const { lights, chosen } = this.state.get();
    this.isSet = true;
    this.show({ lights: lights.map((light, unit) => (light && (areBoth || unit === chosen) ? { ...light, ...change } : light)) });
    if (BleUtil.isSend(type)) command(areBoth ? AppGlobals.UNIT_MASK_ALL : chosen);
  }

  setLevel(level: number, type: Gesture, areBoth?: boolean): void {
    this.set(type, { level }, unit => MeshUtil.level(this.btAddr, unit, level, type), areBoth);
  }

  setColour({ hue, saturation }: Pick<SegmentLight, 'hue' | 'saturation'>, type: Gesture): void {
    const level = this.light?.level || DEFAULT_LEVEL;
    this.set(type, { level, hue, saturation }, unit => MeshUtil.hSLByPellard(this.btAddr, unit, BleUtil.percent2Level(level), hue, saturation, type));
  }

  /** The segments as rows of a scene. */
  rows(name: string): SceneUnitRow[] {
    const { group = [], pid = 0, cid = 0 } = unitsNow().unit(this.btAddr, 0) ?? {};
    return this.state.get().lights.flatMap((light, index) => (light ? {
      isGroup: false, controlId: this.btAddr, index, name, apperanceType: AppGlobals.LIGHT_TYPE, group, pid, cid,
      isHsl: true, isCtl: false, isLevel: true, onOff: light.level > 0, temperature: 0, ...light,
    } : []));
  }
}

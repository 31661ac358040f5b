import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceUnitRecord, UnitState } from '../../../core/types/mesh';
import { FreshUIUtil } from '../../../home/data/FreshUIUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Light, Rhythm } from '../../../mesh/day/nodes';
import type { RhythmTarget } from '../../../mesh/day/RhythmSender';
import { unitsAt, unitsNow } from '../../../mesh/devices/units';
import { show } from '../../scenes/items/control';

const RELEASED = 1;

type Stood = UnitState & Partial<DeviceUnitRecord>;

function showAgain({ isGroup, controlId, index }: RhythmTarget, { isCtl, onOff, level, temperature, deltaUv = 0, hue, saturation, functionId }: Stood): void {
  if (!onOff) {
    if (isGroup) MeshUtil.onOffGroup(controlId, false);
    else MeshUtil.onOff(controlId, index, false);
  } else if (functionId === AppGlobals.QX_PROFILE_FUNCTION_ID_HSL) {
    const raw = BleUtil.percent2Level(level);
    if (isGroup) MeshUtil.hSLGroupByPellard(controlId, raw, hue, saturation, RELEASED);
    else MeshUtil.hSLByPellard(controlId, index, raw, hue, saturation, RELEASED);
  } else if (isCtl) {
    if (isGroup) MeshUtil.temperatureGroupKorrant(controlId, level, temperature, deltaUv, RELEASED);
    else MeshUtil.temperatureKorrant(controlId, index, level, temperature, deltaUv, RELEASED);
  } else if (isGroup) {
    MeshUtil.levelGroup(controlId, level, RELEASED);
  } else {
    MeshUtil.level(controlId, index, level, RELEASED);
  }
}

const lookOf = ({ isCtl, onOff, level, temperature, deltaUv, hue, saturation, functionId }: Stood): string =>
  (onOff ? [functionId, isCtl, level, temperature, deltaUv, hue, saturation].join() : 'off');

/** The lamps show a node's light while it is chosen, or a whole day. */
export class Preview {
  /** The state of the lamps before the preview. */
  private before?: readonly UnitState[];

  constructor(private readonly target: RhythmTarget) {}

  begin(): void {
    const { target } = this;
    this.before ??= target.isGroup ? [...unitsNow().group(target.controlId)] : unitsAt(target.controlId, target.index);
  }

  show({ level, temp }: Light, part: 'level' | 'temperature', gesture: 0 | 1): void {
    const { target } = this;
    this.begin();
    show({ ...target, level, temperature: temp, hue: -1 }, part, gesture);
  }

  /** Restores the lamps. Those that are on return to their rhythm, if they have one. */
  end(rhythm?: Rhythm): void {
    const { target, before = [] } = this;
    const { LONGITUDE, LATITUDE } = AppGlobals;
    const isLed = ({ onOff }: Stood) => onOff && !!rhythm?.isOn;
    for (const { controlId, index } of before.filter(isLed)) MeshUtil.syncRhythm(LONGITUDE, LATITUDE, controlId, index, rhythm!.nodes);
    // A group may have a thousand lamps: one command is enough if all had the same state.
    const isOne = target.isGroup && !before.some(isLed) && new Set(before.map(lookOf)).size === 1;
    if (isOne) showAgain(target, before[0]);
    else for (const unit of before) if (!isLed(unit)) showAgain({ isGroup: false, controlId: unit.controlId, index: unit.index }, unit);
    if (this.before) FreshUIUtil.getAllDevicesStatus();
    this.before = undefined;
  }
}

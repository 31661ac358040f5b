import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceUnitRecord, UnitState } from '../../../core/types/mesh';
import { FreshUIUtil } from '../../../home/data/FreshUIUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Light, Rhythm } from '../../../mesh/day/nodes';
import type { RhythmTarget } from '../../../mesh/day/RhythmSender';
import { unitsNow } from '../../../mesh/devices/units';
import { show } from '../../scenes/items/control';

const RELEASED = 1;

function showAgain({ controlId, index, isCtl, onOff, level, temperature, deltaUv = 0, hue, saturation, functionId }: UnitState & Partial<DeviceUnitRecord>): void {
  if (!onOff) MeshUtil.onOff(controlId, index, false);
  else if (functionId === AppGlobals.QX_PROFILE_FUNCTION_ID_HSL) MeshUtil.hSLByPellard(controlId, index, BleUtil.percent2Level(level), hue, saturation, RELEASED);
  else if (isCtl) MeshUtil.temperatureKorrant(controlId, index, level, temperature, deltaUv, RELEASED);
  else MeshUtil.level(controlId, index, level, RELEASED);
}

/** The lamps show a node's light while it is chosen. */
export class Preview {
  /** As the lamps stood before the first one. */
  private before?: readonly UnitState[];

  constructor(private readonly target: RhythmTarget) {}

  show({ level, temp }: Light, part: 'level' | 'temperature', gesture: 0 | 1): void {
    const { target } = this;
    const units = unitsNow();
    this.before ??= target.isGroup ? [...units.group(target.controlId)] : [units.unit(target.controlId, target.index) ?? []].flat();
    show({ ...target, level, temperature: temp, hue: -1 }, part, gesture);
  }

  /** Lamps that are on go back to their rhythm by themselves, if they have one. */
  end(rhythm?: Rhythm): void {
    const { LONGITUDE, LATITUDE } = AppGlobals;
    for (const unit of this.before ?? []) {
      if (unit.onOff && rhythm?.isOn) MeshUtil.syncRhythm(LONGITUDE, LATITUDE, unit.controlId, unit.index, rhythm.nodes);
      else showAgain(unit);
    }
    if (this.before) FreshUIUtil.getAllDevicesStatus();
    this.before = undefined;
  }
}

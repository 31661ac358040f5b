import { AppGlobals } from '../../../core/AppGlobals';
import type { StatusMap, UnitReport } from '../../../core/types/mesh';
import { BleUtil } from '../../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { UnitTile } from './types';

const colours = ({ temperature, hue, saturation, functionId }: UnitReport) => ({ temperature, hue, saturation, functionId });

/** The units after a status report; those that it does not name stay the same objects. */
export function applyStatus(units: UnitTile[], status: StatusMap): UnitTile[] {
  return units.map(unit => {
    const reports = status[unit.controlId];
    if (!reports?.length || unit.apperanceType === AppGlobals.SWITCH_TYPE) return unit;
    if (DeviceFunctionByPidCidUtil.isLumenoRuveriz159(unit.pid, unit.cid)) {
      const lit = reports.filter(({ onoff }) => onoff === 1);
      return {
        ...unit,
        ...colours(reports[reports.length - 1]),
        onOff: lit.length > 0,
        level: Math.max(0, ...lit.map(({ level }) => BleUtil.qxLevel2Percent(level))),
      };
    }
    const report = reports.find(({ unit: index }) => index === unit.index);
    if (!report) return unit;
    const onOff = report.onoff === 1;
    return { ...unit, ...colours(report), onOff, level: unit.isLevel && onOff ? BleUtil.qxLevel2Percent(report.level) : 0 };
  });
}

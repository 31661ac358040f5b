import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnitRecord, UnitReport } from '../../core/types/mesh';
import { BleUtil } from '../BleUtil';
import { DeviceFunctionByPidCidUtil } from './DeviceFunctionByPidCidUtil';

type News = Partial<DeviceUnitRecord>;

/** Some products report a property of their only visible unit as a second unit. */
function newsOfSecondUnit({ pid, cid }: DeviceUnitRecord, { level, onoff }: UnitReport): News {
  const { isDreamCurtain, isRollerShutterWithAngleCurtain, isMultipleLoadsSensor } = DeviceFunctionByPidCidUtil;
  return {
    ...((isDreamCurtain(pid, cid) || isRollerShutterWithAngleCurtain(pid, cid)) && { angle: BleUtil.qxLevel2Percent(level) }),
    ...(isMultipleLoadsSensor(pid, cid) && { motionOnOff: onoff === 1 }),
  };
}

/**
 * The unit after its device has reported; the same record if nothing has changed. A wall switch keeps
 * its state, as its loads show it.
 */
export function afterReport(unit: DeviceUnitRecord, reports: readonly UnitReport[] | undefined): DeviceUnitRecord {
  const own = unit.apperanceType === AppGlobals.SWITCH_TYPE ? undefined : reports?.find(entry => entry.unit === unit.index);
  if (!reports || !own) return unit;
  const { level, onoff, temperature, hue, saturation, functionId, deltaUv = unit.deltaUv } = own;
  const news: News = { temperature, hue, saturation, functionId, deltaUv, onOff: onoff === 1 };
  // A unit that is off reports level 0, but will return to its previous level.
  if (unit.isLevel && (level || onoff === 1)) Object.assign(news, { bright: level, level: BleUtil.qxLevel2Percent(level) });
  if (reports.length === 2) Object.assign(news, newsOfSecondUnit(unit, reports[1]));
  const isNews = (Object.keys(news) as (keyof News)[]).some(name => news[name] !== unit[name]);
  return isNews ? { ...unit, ...news } : unit;
}

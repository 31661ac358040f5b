import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { DeviceUnitRecord, StatusMap, UnitReport } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { initDevicesData } from '../lists/deviceLists';
import { SaveLocalUtil } from './SaveLocalUtil';
import { showRhythm, showUnitsOn } from './unitRhythm';

/** Some products report what belongs to their one shown unit as a second unit. */
function applySecondUnit(unit: DeviceUnitRecord, { level, onoff }: UnitReport): void {
  const { isDreamCurtain, isRollerShutterWithAngleCurtain, isMultipleLoadsSensor } = DeviceFunctionByPidCidUtil;
  const { pid, cid } = unit;
  if (isDreamCurtain(pid, cid) || isRollerShutterWithAngleCurtain(pid, cid)) unit.angle = BleUtil.qxLevel2Percent(level);
  if (isMultipleLoadsSensor(pid, cid)) unit.motionOnOff = onoff === 1;
}

function applyReport(unit: DeviceUnitRecord, { level, onoff, temperature, hue, saturation, functionId, deltaUv }: UnitReport): void {
  if (unit.isLevel) Object.assign(unit, { bright: level, level: BleUtil.qxLevel2Percent(level) });
  Object.assign(unit, { temperature, hue, saturation, functionId, deltaUv, onOff: onoff === 1 });
}

const isSameList = (one: readonly number[], other: readonly number[]): boolean =>
  one.length === other.length && one.every((id, i) => id === other[i]);

/** The sensor's groups are those that the person chose, whatever its switch belongs to. */
const isConvertibleSensor = ({ apperanceType, pid, cid }: DeviceUnitRecord): boolean =>
  apperanceType === AppGlobals.SENSOR_TYPE && DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(pid, cid);

/** Takes what the mesh reports in bulk over into the app's units. */
export const FreshUIUtil = {
  /** A wall switch keeps its state: its loads show it. */
  freshUIByDevicesStatus(report: StatusMap): void {
    for (const unit of AppGlobals.ALL_DEVICES_UNITS) {
      const reports = unit.apperanceType === AppGlobals.SWITCH_TYPE ? undefined : report[unit.controlId];
      const own = reports?.find(entry => entry.unit === unit.index);
      if (!reports || !own) continue;
      if (reports.length === 2) applySecondUnit(unit, reports[1]);
      applyReport(unit, own);
    }
    events.emit('devices_change', report);
    initDevicesData();
  },

  /** What the mesh says counts, so a difference goes to the cache and the cloud. */
  freshUIByGroupChange(report: Record<string, { unit: number; groups: number[] }[]>): void {
    const changed = AppGlobals.ALL_DEVICES_UNITS.flatMap(unit => {
      const group = report[unit.controlId]?.find(entry => entry.unit === unit.index)?.groups;
      if (!group || isSameList(unit.group, group) || isConvertibleSensor(unit)) return [];
      return [{ bdAddr: unit.controlId, unit: unit.index, group }];
    });
    SaveLocalUtil.saveGroupsOfUnits(changed);
    for (const { bdAddr, unit, group } of changed) void DeviceUnitService.updateDeviceUnitGroups(bdAddr, unit, group);
  },

  /** The bridge answers with a status report. */
  getAllDevicesStatus(): void {
    QxBleApi.allDevicesStatus();
  },

  syncRhythm(address: string, unit: number, longitude: number, latitude: number): void {
    showUnitsOn([{ bdAddr: address, unit }], longitude, latitude);
  },

  getDeviceUnitRhythmData(longitude: number, latitude: number, address: string, unit: number): void {
    showRhythm({ bdAddr: address, unit }, longitude, latitude);
  },
};

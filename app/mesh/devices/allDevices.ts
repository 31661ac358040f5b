import { AppGlobals, type FirmwareVersion } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import { events } from '../../core/events';
import { log } from '../../core/log';
import type { BridgeDevice, DeviceUnitRecord, UnitView } from '../../core/types/mesh';
import { PingUtil } from '../transport/PingUtil';
import { DeviceFunctionTable } from './DeviceFunctionTable';
import { addOnce, type ProductList } from './productLists';
import { deviceLookups, deviceUnits } from './unitList';
import type { UnitRules } from './unitRules';
import { replaceUnits } from './unitStates';

/** The product list that a wall panel belongs to, depending on the number of loads that it drives. */
function panelList({ appearance, abilities, isConvertible }: UnitRules, loads: number): ProductList | undefined {
  if (appearance !== AppGlobals.APPEARANCE_MOTORIZED_SWITCH) return undefined;
  if (!abilities.isOnOff && !isConvertible) return 'BUTTON_SETTING';
  return loads === 2 || loads === 3 || loads === 4 ? `BUTTON_SETTING_${loads}LOAD` : undefined;
}

/** Replaces the home's units with those of these devices. Returns copies, which the caller may modify. */
export function initAllDevicesData(devices: readonly BridgeDevice[] = []): DeviceUnitRecord[] {
  log('MeshUtilinitAllDevicesData:', devices.length);
  const lookups = deviceLookups();
  const panels = new Map<string, [list: ProductList, pid: number, cid: number]>();
  const units: DeviceUnitRecord[] = [];
  const ownUnits: DeviceUnitRecord[] = [];
  for (const device of devices) {
    const rules = device.unitInfoList?.length ? lookups.rules(device) : undefined;
    if (!rules) continue;
    const features = lookups.features(device);
    units.push(...deviceUnits(device, rules, features));
    ownUnits.push(...deviceUnits(device, rules, features));
    const list = panelList(rules, device.unitInfoList.length);
    const { pid, cid } = units[units.length - 1];
    if (list) panels.set(`${list} ${pid} ${cid}`, [list, pid, cid]);
  }
  for (const panel of panels.values()) addOnce(...panel);

  replaceUnits(units);
  // A list requested while devices are still answering lacks most of a large home.
  const isEarly = PingUtil.PING_STATUS === 0 && devices.length < AppGlobals.ALL_DEVICES_NUM;
  if (!isEarly) PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  events.emit('devices_change', 1);
  initSyncControl(ownUnits);
  return ownUnits;
}

/** Checks whether the whole mesh supports one command for many devices, and synchronised control. */
export function initSyncControl(units: readonly DeviceUnitRecord[]): void {
  const { ONE_CMD_MULTI_DEVICES, SYNC_CONTROL } = DeviceFunctionTable;
  const lacks = (feature: string) => ({ deviceFunction }: DeviceUnitRecord) => !deviceFunction.includes(feature);
  const single = units.filter(lacks(ONE_CMD_MULTI_DEVICES));
  DeviceFunctionTable.IS_SYNC_CONTROL = !units.some(lacks(SYNC_CONTROL));
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES = !single.length;
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = !single.some(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE);
}

/** While a single device is being configured, its firmware limits the commands too. `initSyncControl` resets this. */
export function suitFirmware({ appId, versionMajor, versionMinor }: FirmwareVersion): void {
  const { ONE_CMD_MULTI_DEVICES, SYNC_CONTROL } = DeviceFunctionTable;
  const features = DeviceFunctionTable.getDeviceFunction(appId, versionMajor, versionMinor);
  DeviceFunctionTable.IS_SYNC_CONTROL &&= features.includes(SYNC_CONTROL);
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES &&= features.includes(ONE_CMD_MULTI_DEVICES);
}

function viewOf(unit: DeviceUnitRecord): UnitView {
  const { controlId, name, appId, onOff, isHsl, isCtl, isLevel, isOnOff, apperanceType, group, index, unitCount, isSensor } = unit;
  const { temperature, hue, saturation, pid, cid, version, deviceFunction, deltaUv, angle, profileVer } = unit;
  return {
    controlId, name, appId, onOff, isHsl, isCtl, isLevel, isOnOff, apperanceType, group, index, level: onOff ? unit.level : 0, unitCount, isSensor,
    groupName: '', isLine: 1, sort: 0,
    temperature, hue, saturation, pid, cid, version, deviceFunction, deltaUv, isGroup: false, angle, profileVer,
  };
}

/** Every unit, as list entries for a screen. */
export function initAllDevices(): UnitView[] {
  return AppGlobals.ALL_DEVICES_UNITS.map(viewOf);
}

export function initAllDevicesByType(kinds: readonly DeviceKind[]): UnitView[] {
  return AppGlobals.ALL_DEVICES_UNITS.filter(({ apperanceType }) => kinds.includes(apperanceType)).map(viewOf);
}

import { AppGlobals, type FirmwareVersion } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { log } from '../../core/log';
import type { BridgeDevice, DeviceUnitRecord, UnitView } from '../../core/types/mesh';
import { DeviceFunctionTable } from '../DeviceFunctionTable';
import { PingUtil } from '../PingUtil';
import { addOnce, type ProductList } from './productLists';
import { getApperance } from './products';
import { deviceLookups, deviceUnits } from './unitList';
import type { UnitRules } from './unitRules';
import { get as httpGet } from '../../cloud/HttpUtil/plain';

/** The list of wall panels that this one belongs to, by the loads that it drives. */
function panelList({ appearance, abilities, isConvertible }: UnitRules, loads: number): ProductList | undefined {
  if (appearance !== AppGlobals.APPEARANCE_MOTORIZED_SWITCH) return undefined;
  if (!abilities.isOnOff && !isConvertible) return 'BUTTON_SETTING';
  return loads === 2 || loads === 3 || loads === 4 ? `BUTTON_SETTING_${loads}LOAD` : undefined;
}

/** Makes these devices the home's units. Answers records of its own, which the caller may change. */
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

  AppGlobals.ALL_DEVICES_UNITS = units;
  // A list that is asked for while devices still have time to answer lacks most of a large home.
  const isEarly = PingUtil.PING_STATUS === 0 && devices.length < AppGlobals.ALL_DEVICES_NUM;
  if (!isEarly) PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  events.emit('devices_change', 1);
  initSyncControl(ownUnits);
  return ownUnits;
}

/** Whether the whole mesh can take one command for many devices, and controls in step. */
export function initSyncControl(units: readonly DeviceUnitRecord[]): void {
  const { ONE_CMD_MULTI_DEVICES, SYNC_CONTROL } = DeviceFunctionTable;
  const lacks = (feature: string) => ({ deviceFunction }: DeviceUnitRecord) => !deviceFunction.includes(feature);
  const single = units.filter(lacks(ONE_CMD_MULTI_DEVICES));
  DeviceFunctionTable.IS_SYNC_CONTROL = !units.some(lacks(SYNC_CONTROL));
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES = !single.length;
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = !single.some(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE);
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

/** Every unit, for a list that a screen makes of them. */
export function initAllDevices(): UnitView[] {
  return AppGlobals.ALL_DEVICES_UNITS.map(viewOf);
}

export function initAllDevicesByType(kinds: readonly string[]): UnitView[] {
  return AppGlobals.ALL_DEVICES_UNITS.filter(({ apperanceType }) => kinds.includes(apperanceType)).map(viewOf);
}

/** Versions have two parts of 8 bits; the catalogue may write them as text. */
const versionNumber = ({ versionMajor, versionMinor }: FirmwareVersion): number => 256 * Number(versionMajor) + Number(versionMinor);
const isOlder = (a: FirmwareVersion, b: FirmwareVersion): boolean => versionNumber(a) < versionNumber(b);

/** The oldest version of each firmware on the mesh. Gateways are upgraded elsewhere. */
function oldestFirmware(devices: readonly BridgeDevice[]): FirmwareVersion[] {
  const oldest = new Map<number, FirmwareVersion>();
  for (const device of devices) {
    if (getApperance(device.companyId, device.productId) === AppGlobals.APPEARANCE_NETWORK_DEVICE) continue;
    const own = { appId: device.appId & 0xffff, versionMajor: device.versionMajor & 0xff, versionMinor: device.versionMinor & 0xff };
    const known = oldest.get(own.appId);
    if (!known || isOlder(own, known)) oldest.set(own.appId, own);
  }
  return [...oldest.values()];
}

/** Asks whether there is newer firmware for any of the devices. */
export async function getOtaData(devices: readonly BridgeDevice[]): Promise<void> {
  AppGlobals.OTA_DATA = oldestFirmware(devices);
  if (!AppGlobals.OTA_DATA.length) return;
  const home = AppGlobals.UUID;
  const query = AppGlobals.OTA_DATA.map(({ appId }) => `appId=${appId}`).join('&');
  const outcome = await httpGet<{ body?: FirmwareVersion[] }>(AppGlobals.GET_OTA + query);
  if (!outcome.ok || AppGlobals.UUID !== home) return;
  const catalogue = outcome.reply.body ?? [];
  AppGlobals.IS_OTA = AppGlobals.OTA_DATA.some(own => {
    const offered = catalogue.find(({ appId }) => Number(appId) === own.appId);
    return !!offered && isOlder(own, offered);
  });
  events.emit('is_ota', AppGlobals.IS_OTA);
}

import { AppGlobals } from '../../core/AppGlobals';
import type { BridgeDevice, DeviceUnitRecord, UnitInfo } from '../../core/types/mesh';
import { BleUtil } from '../BleUtil';
import { DeviceFunctionTable } from '../DeviceFunctionTable';
import { unitRules, type Abilities, type UnitRules } from './unitRules';

/** From the nodes that the mesh reports to the units that the app shows and controls. */

/** Raw mesh values, except for the angle in percent. */
interface Shown {
  bright: number;
  temperature: number;
  hue: number;
  saturation: number;
  deltaUv: number;
  angle: number;
}

/** Takes over what the unit shows; while it is off, that is what it will return to. The rest stays from the unit before. */
function show(unit: UnitInfo, { isHsl, isCtl, isLevel }: Abilities, shown: Shown): void {
  if (isHsl) {
    const runsWhite = unit.functionId === AppGlobals.QX_PROFILE_FUNCTION_ID_CTL;
    const isOff = (runsWhite ? unit.ctl : unit.hsl).lightness === 0;
    const hsl = isOff ? unit.restoreHsl : unit.hsl;
    const ctl = isOff ? unit.restoreCtl : unit.ctl;
    shown.hue = hsl.hue;
    shown.saturation = hsl.saturation;
    shown.temperature = ctl.temperature;
    shown.bright = (runsWhite ? ctl : hsl).lightness;
  } else if (isCtl) {
    const ctl = unit.ctl.lightness === 0 ? unit.restoreCtl : unit.ctl;
    shown.temperature = ctl.temperature;
    shown.bright = ctl.lightness;
    shown.deltaUv = unit.ctl.deltaUv;
  } else if (isLevel) {
    shown.bright = unit.level || unit.restoreLevel;
  }
}

/** The device's units, then those that a convertible shows as a sensor, then the panel's buttons. */
export function deviceUnits(device: BridgeDevice, rules: UnitRules, deviceFunction: string[]): DeviceUnitRecord[] {
  const { unitInfoList: units, btAddrStr: controlId, deviceName } = device;
  const { appearance, isConvertible } = rules;
  const isSwitch = appearance === AppGlobals.APPEARANCE_MOTORIZED_SWITCH;
  const name = deviceName && deviceName !== 'null' ? deviceName : controlId;
  const unitCount = isConvertible ? 2 * units.length : units.length;
  const shown: Shown = { bright: 0, temperature: 0, hue: 0, saturation: 0, deltaUv: 0, angle: 0 };
  let { abilities } = rules;

  const record = (unit: UnitInfo, n: number, index: number, apperanceType: string, motionOnOff: boolean): DeviceUnitRecord => ({
    controlId,
    name: isSwitch && abilities.isOnOff ? `${name}#${n}` : name,
    appId: device.appId & 0xffff,
    onOff: !!unit.onoff,
    isHsl: abilities.isHsl,
    isCtl: abilities.isCtl,
    isLevel: abilities.isLevel,
    isOnOff: abilities.isOnOff,
    apperanceType,
    group: unit.groupList,
    index,
    level: BleUtil.qxLevel2Percent(shown.bright),
    unitCount,
    isSensor: true,
    groupName: '',
    isLine: 1,
    sort: 0,
    temperature: shown.temperature,
    hue: shown.hue,
    saturation: shown.saturation,
    pid: device.productId & 0xffff,
    cid: device.companyId & 0xffff,
    version: device.ver,
    deviceFunction,
    levelToggleUP: unit.levelToggleUP,
    temperatureToggleUP: unit.temperatureToggleUP,
    functionId: unit.functionId,
    rssi: device.rssi,
    deltaUv: shown.deltaUv,
    angle: shown.angle,
    profileVer: device.profileVer,
    meshId: device.vendorList?.[0]?.data ?? '',
    versionMajor: device.versionMajor & 0xff,
    versionMinor: device.versionMinor & 0xff,
    bright: shown.bright,
    motionOnOff,
  });

  const records: DeviceUnitRecord[] = [];
  const second = units[1] as UnitInfo | undefined;
  if (second && rules.hasAngle) shown.angle = BleUtil.qxLevel2Percent(second.level);
  for (let n = 0; n < (rules.showsOneUnit ? 1 : units.length); n++) {
    abilities = (n > 0 && rules.unitAbilities[n - 1]) || abilities;
    show(units[n], abilities, shown);
    records.push(record(units[n], n, n, rules.kind, !!(second && rules.hasSensorLoad ? second : units[n]).onoff));
  }

  if (isConvertible && !isSwitch) {
    units.forEach((unit, n) => {
      show(unit, abilities, shown);
      records.push(record(unit, n, 2 + n, AppGlobals.SENSOR_TYPE, false));
    });
  }
  if (isConvertible || (isSwitch && abilities.isOnOff)) {
    const last = records[records.length - 1];
    records.push({
      ...last,
      name,
      apperanceType: AppGlobals.SWITCH_TYPE,
      group: [0],
      index: unitCount,
      level: 0,
      temperature: 0,
      hue: 0,
      saturation: 0,
      isSensor: false,
    });
  }
  return records;
}

/** Looks each product and each firmware up once for the whole pass over the mesh. */
export function unitBuilder(): (device: BridgeDevice) => { units: DeviceUnitRecord[]; rules?: UnitRules } {
  const rulesOf = new Map<number, UnitRules | undefined>();
  const featuresOf = new Map<number, string[]>();

  const once = <Value>(known: Map<number, Value>, key: number, find: () => Value): Value => {
    if (!known.has(key)) known.set(key, find());
    return known.get(key)!;
  };

  return device => {
    if (!device.unitInfoList?.length) return { units: [] };
    const [pid, cid, appId] = [device.productId & 0xffff, device.companyId & 0xffff, device.appId & 0xffff];
    const [major, minor] = [device.versionMajor & 0xff, device.versionMinor & 0xff];
    const rules = once(rulesOf, pid * 65536 + cid, () => unitRules(pid, cid));
    if (!rules) return { units: [] };
    const features = once(featuresOf, (appId * 256 + major) * 256 + minor, () => DeviceFunctionTable.getDeviceFunction(appId, major, minor));
    return { units: deviceUnits(device, rules, features), rules };
  };
}

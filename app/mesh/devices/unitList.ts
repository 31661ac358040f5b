import { AppGlobals } from '../../core/AppGlobals';
import type { BridgeDevice, DeviceUnitRecord, UnitInfo } from '../../core/types/mesh';
import { BleUtil } from '../BleUtil';
import { DeviceFunctionTable } from './DeviceFunctionTable';
import { unitRules, type Abilities, type UnitRules } from './unitRules';

/** Converts the devices that the mesh reports to the units that the app shows and controls. */

/** Raw mesh values, except `level` and `angle`, which are in percent. */
interface Shown {
  level: number;
  bright: number;
  temperature: number;
  hue: number;
  saturation: number;
  deltaUv: number;
  angle: number;
}

/** Copies the unit's values to `shown`; while it is off, those that it will return to. Other values remain from the previous unit. */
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
  shown.level = BleUtil.qxLevel2Percent(shown.bright);
}

type Own = Pick<DeviceUnitRecord, 'name' | 'apperanceType' | 'index' | 'group' | 'isSensor' | 'motionOnOff' | 'unitCount' | 'deviceFunction'>;

/** Written out field by field: copying a record of this size takes longer than creating one. */
const recordOf = (device: BridgeDevice, unit: UnitInfo, abilities: Abilities, shown: Shown, own: Own): DeviceUnitRecord => ({
  controlId: device.btAddrStr,
  name: own.name,
  appId: device.appId & 0xffff,
  onOff: !!unit.onoff,
  isHsl: abilities.isHsl,
  isCtl: abilities.isCtl,
  isLevel: abilities.isLevel,
  isOnOff: abilities.isOnOff,
  apperanceType: own.apperanceType,
  group: own.group,
  index: own.index,
  level: shown.level,
  unitCount: own.unitCount,
  isSensor: own.isSensor,
  groupName: '',
  isLine: 1,
  sort: 0,
  temperature: shown.temperature,
  hue: shown.hue,
  saturation: shown.saturation,
  pid: device.productId & 0xffff,
  cid: device.companyId & 0xffff,
  version: device.ver,
  deviceFunction: own.deviceFunction,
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
  motionOnOff: own.motionOnOff,
});

/** The device's units, then the sensor units of a convertible device, then the panel's buttons. */
export function deviceUnits(device: BridgeDevice, rules: UnitRules, deviceFunction: string[]): DeviceUnitRecord[] {
  const { unitInfoList: units, deviceName } = device;
  const { isConvertible, hasAngle, hasSensorLoad } = rules;
  const isSwitch = rules.appearance === AppGlobals.APPEARANCE_MOTORIZED_SWITCH;
  const isLoadSwitch = isSwitch && rules.abilities.isOnOff;
  const name = deviceName && deviceName !== 'null' ? deviceName : device.btAddrStr;
  const unitCount = isConvertible ? 2 * units.length : units.length;
  const second = units.length > 1 ? units[1] : undefined;
  const angle = second && hasAngle ? BleUtil.qxLevel2Percent(second.level) : 0;
  const shown: Shown = { level: 0, bright: 0, temperature: 0, hue: 0, saturation: 0, deltaUv: 0, angle };
  const records: DeviceUnitRecord[] = [];
  let { abilities } = rules;
  let unit = units[0];

  for (let n = 0; n < (rules.showsOneUnit ? 1 : units.length); n++) {
    unit = units[n];
    abilities = (n > 0 && rules.unitAbilities[n - 1]) || abilities;
    show(unit, abilities, shown);
    records.push(recordOf(device, unit, abilities, shown, {
      name: isLoadSwitch ? `${name}#${n}` : name,
      apperanceType: rules.kind,
      index: n,
      group: unit.groupList,
      isSensor: true,
      motionOnOff: !!(second && hasSensorLoad ? second : unit).onoff,
      unitCount,
      deviceFunction,
    }));
  }
  if (isConvertible && !isSwitch) {
    for (let n = 0; n < units.length; n++) {
      unit = units[n];
      show(unit, abilities, shown);
      const own = { name, apperanceType: AppGlobals.SENSOR_TYPE, index: 2 + n, group: unit.groupList, isSensor: true, motionOnOff: false };
      records.push(recordOf(device, unit, abilities, shown, { ...own, unitCount, deviceFunction }));
    }
  }
  if (isConvertible || isLoadSwitch) {
    const { motionOnOff } = records[records.length - 1];
    const own = { name, apperanceType: AppGlobals.SWITCH_TYPE, index: unitCount, group: [0], isSensor: false, motionOnOff };
    Object.assign(shown, { level: 0, temperature: 0, hue: 0, saturation: 0 });
    records.push(recordOf(device, unit, abilities, shown, { ...own, unitCount, deviceFunction }));
  }
  return records;
}

/** Looks up product rules and firmware features, each only once. */
export function deviceLookups() {
  const rulesOf = new Map<number, UnitRules | undefined>();
  const featuresOf = new Map<number, string[]>();

  return {
    rules({ productId, companyId }: BridgeDevice): UnitRules | undefined {
      const pid = productId & 0xffff;
      const cid = companyId & 0xffff;
      const key = pid * 0x10000 + cid;
      if (!rulesOf.has(key)) rulesOf.set(key, unitRules(pid, cid));
      return rulesOf.get(key);
    },

    features({ appId, versionMajor, versionMinor }: BridgeDevice): string[] {
      const id = appId & 0xffff;
      const major = versionMajor & 0xff;
      const minor = versionMinor & 0xff;
      const key = id * 0x10000 + major * 0x100 + minor;
      const features = featuresOf.get(key) ?? DeviceFunctionTable.getDeviceFunction(id, major, minor);
      featuresOf.set(key, features);
      return features;
    },
  };
}

import { AppGlobals } from '../../core/AppGlobals';
import { perMesh } from '../../core/lifetimes';

/** Range of firmware versions that support a feature. */
export interface FeatureRow {
  /** Firmware application id. */
  appid: number;
  function: string;
  startVersionMajor: number;
  startVersionMinor: number;
  endVersionMajor: number;
  endVersionMinor: number;
}

const ONE_CMD_MULTI_DEVICES = 'oneCmdMultiDevices';
const SCENE_ADD_WITH_PARAMETERS = 'sceneAddWithParameters';
const SYNC_CONTROL = 'syncControl';
const SENSOR_SETTING = 'sensorSetting';
const features = [ONE_CMD_MULTI_DEVICES, SCENE_ADD_WITH_PARAMETERS, SYNC_CONTROL, SENSOR_SETTING];

/** By application id and feature. Until the table is loaded, every feature counts as supported. */
let rows = new Map<string, FeatureRow>();

/** The minor version is only checked within the first major version, not in later ones. */
function isWithin(row: FeatureRow, major: number, minor: number): boolean {
  if (major === row.startVersionMajor) return minor >= row.startVersionMinor && minor <= row.endVersionMinor;
  return major > row.startVersionMajor && major <= row.endVersionMajor;
}

/** Features that firmware supports, according to the catalogue service's table. */
export const DeviceFunctionTable = perMesh(() => ({
  /** True if every unit of the mesh supports it. Screens clear the flag while they configure a device that doesn't. */
  IS_SYNC_CONTROL: true,
  IS_ONE_CMD_MULTI_DEVICES: true,
  /** True if every light supports it. */
  IS_ONE_CMD_MULTI_DEVICES_LIGHTS: true,
}), {
  ONE_CMD_MULTI_DEVICES,
  SCENE_ADD_WITH_PARAMETERS,
  SYNC_CONTROL,
  SENSOR_SETTING,

  load(table: readonly FeatureRow[]): void {
    rows = new Map(table.map(row => [`${row.appid}${row.function}`, row]));
  },

  /** Features that this firmware supports: first those listed in the table, then those without a row, which always count as supported. */
  getDeviceFunction(appId: number | string, major: number | string, minor: number | string): string[] {
    const rowOf = (feature: string) => rows.get(`${appId}${feature}`);
    const supported = features.filter(feature => {
      const row = rowOf(feature);
      return row && isWithin(row, Number(major), Number(minor));
    });
    return [...supported, ...features.filter(feature => !rowOf(feature))];
  },

  /** Empty for a device that is not in the current mesh. */
  getDeviceFunctions(btAddr: string): string[] {
    const device = AppGlobals.ALL_DEVICES.find(({ btAddrStr }) => btAddrStr === btAddr);
    if (!device) return [];
    return DeviceFunctionTable.getDeviceFunction(device.appId & 0xffff, device.versionMajor & 0xff, device.versionMinor & 0xff);
  },
});

import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { RecordingBridge } from '../QxBleApi/recording';
import { setTransport } from '../transport/transport';

/** For tests: a mesh with one lamp that the bridge knows, and a recording of all bridge calls. */

export const bridge = RecordingBridge.install();

export const LAMP = 'AA:BB:CC:DD:EE:FF';
/** The lamp's address in frame order (reversed). */
export const LAMP_BYTES = [0xff, 0xee, 0xdd, 0xcc, 0xbb, 0xaa];
export const LAMP_VIRTUAL = [1, 2, 3, 4];

export function unit(record: Partial<DeviceUnitRecord>): DeviceUnitRecord {
  const common = { controlId: LAMP, index: 0, name: '', apperanceType: 'light', onOff: false, level: 0, bright: 0, group: [], pid: 9, cid: 32771 };
  return { ...common, ...record } as DeviceUnitRecord;
}

/** Joins a mesh with these units over the phone's own Bluetooth link. */
export function joinMesh(units: DeviceUnitRecord[]): void {
  const device = { btAddrStr: LAMP, vAddr: LAMP_VIRTUAL, appId: 61697, productId: 9, companyId: 32771 };
  Object.assign(AppGlobals, {
    ALL_DEVICES: [device], ALL_DEVICES_NUM: 1, ALL_DEVICES_UNITS: units, IS_CONTROL_BTADDR: true, MESH_DEMO: 0, UUID: 'home', SLIDER_IS_MOVE: false,
  });
  setTransport('bluetooth');
  bridge.sent();
}

import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { log } from '../../core/log';
import { Timers } from '../../core/Timers';
import { MeshProfileConst } from '../profile';
import { QxBleApi } from '../QxBleApi';
import { PingUtil } from '../transport/PingUtil';
import { ScanUtil } from '../transport/ScanUtil';
import { hasLanBroker, setTransport } from '../transport/transport';
import { isAddressText, reversedAddress } from './addressing';

/** Adds devices to the mesh, pings them and resets them. */

const ADVERTISING_MS = 2000;

const calls = new Timers();

/** `addLevel` is the level that the scan reported for the device. */
export function addSingleDevice(btAddr: string, addLevel?: number): void {
  log('MeshUtiladdSingleDevice:', btAddr, addLevel);
  if (!isAddressText(btAddr)) return;
  ScanUtil.scanDevice(false);
  if (addLevel === MeshProfileConst.QX_ADD_DEVICE_LEVEL_2) QxBleApi.addSingleDeviceLevel(btAddr, addLevel);
  else QxBleApi.addSingleDevice(btAddr);
}

/** Devices can only be added over the phone's own Bluetooth link. */
export function addAllDevices(): void {
  log('MeshUtiladdAllDevices:');
  AppGlobals.ADD_ALL_DEVICE_NO_NUM = 0;
  if (hasLanBroker()) setTransport('bluetoothBesideLan');
  QxBleApi.addAllDevice();
}

export function addAllDeviceStop(): void {
  log('MeshUtiladdAllDeviceStop:');
  AppGlobals.ADD_ALL_DEVICE_NO_NUM = 0;
  QxBleApi.addAllDeviceStop();
  events.emit('loading', LoadingKind.BATCH);
}

export function pingSingleDevice(btAddr: string): void {
  log('MeshUtilpingSingleDevice:', btAddr);
  const address = reversedAddress(btAddr);
  if (!address.length) return;
  PingUtil.PING_SINGLE_BTADDR = btAddr;
  PingUtil.IS_PING_SINGLE = true;
  QxBleApi.pingDelay(address, MeshProfileConst.PING_TYPE_SHORT, 0);
}

export function sendDeviceConfigChanged(btAddr: string): void {
  log('MeshUtilsendDeviceConfigChanged:', btAddr);
  QxBleApi.sendDeviceConfigChanged(reversedAddress(btAddr));
}

/** Wakes the devices that sleep to save their battery. */
export function wakePower(): void {
  log('MeshUtilwakePower:');
  QxBleApi.pingLowPowerAll();
}

/** The data channel on which devices answer during a firmware upgrade. */
const OTA_CHANNEL = 251;

export function otaPing(): void {
  log('MeshUtilotaPing:');
  QxBleApi.API_register_mesh_data_channel(OTA_CHANNEL);
}

export function setFingerEnable(isEnabled: boolean): void {
  log('MeshUtilsetFingerEnable:', isEnabled);
  QxBleApi.setFingerEnable(isEnabled ? 1 : 0);
}

/** Works whatever mesh the devices are in. The phone advertises the reset for a while and then stops, even if the page has closed. */
export function resetDevices(...btAddrs: string[]): void {
  for (const btAddr of btAddrs) QxBleApi.resetDevice(reversedAddress(btAddr));
  calls.after('reset', ADVERTISING_MS, () => QxBleApi.stopAdvertise());
}

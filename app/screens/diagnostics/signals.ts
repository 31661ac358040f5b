import { anything, fromJson, list, maybe, record } from '../../core/shape';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';

const heardBy = record<{ child_rssi_list?: unknown[] }>({ child_rssi_list: maybe(list(anything)) });

/** Signal strengths of the device's neighbours, in dBm. While these are unknown, the weakest signal that the device accepts. */
export function signalsOf({ mac, setting_rssi: threshold }: BridgeEvents['onSettingRssiGot']): unknown[] {
  const heard = fromJson(heardBy, QxBleApi.getDeviceBean(mac))?.child_rssi_list;
  return heard?.length ? heard : [threshold];
}

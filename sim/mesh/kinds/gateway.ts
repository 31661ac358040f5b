import { gatewayHome, gatewayKey, gatewayServer } from '../../../app/mesh/frames/gateways';
import { VENDOR_OP_LUMENO, VENDOR_OP_WIFI_GATE_WAY } from '../../../app/mesh/frames/operations';
import { lanHostOf } from '../../data/homes';
import { light } from '../abilities/light';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import type { Device } from '../Device';

const AUTOMATIC = Array.from({ length: 12 }, () => 0);
const NET_MASK = [255, 0, 0, 0];
const MQTT_PORT = [1883 >> 8, 1883 & 255];

const fixedAddress = ({ state }: Device) => (state.settings.ip as number[] | undefined) ?? AUTOMATIC;
/** Address, router and net mask. */
function currentAddress({ mesh }: Device): number[] {
  const host = lanHostOf(mesh?.meshId ?? '').split('.').map(Number);
  return [...host, ...host, ...NET_MASK];
}

const networkMode = ({ state }: Device) => (state.settings.networkMode as number | undefined) ?? 0;

function setAddress(device: Device, ip: number[], mode: number): void {
  Object.assign(device.state.settings, { ip, networkMode: mode });
  device.answer('onIpSetStatus', { status: 0 });
}

/** Carries the mesh to the brokers, and tells where its own servers stand on the LAN. */
export const gateway: Behaviour = together(light, {
  device: {
    getIpInfo: device => device.answer('onIpCurrentGet', { ip: [...currentAddress(device), ...MQTT_PORT, networkMode(device)] }),
    getIpSetting: device => device.answer('onIpSettingGet', { ip: fixedAddress(device) }),
    setIpDHCP: (device, mode) => setAddress(device, AUTOMATIC, mode),
    setIpStatic: (device, numbers, mode) => setAddress(device, [...numbers], mode),
    advancedSceneGet: device => device.answer('onAdvancedSceneStatus', { data: [...new Uint8Array(Uint32Array.from(device.mesh?.sceneRunner?.running ?? [], ({ id }) => id).buffer)] }),
    advancedSceneControl(device, data) {
      device.mesh?.sceneRunner?.control(Buffer.from([...data]).readUInt32LE(), data[4] === 0);
    },
  },
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('key', gatewayKey, { isMissing: 1 }, () => ({ isMissing: 0 })),
      keeps('server', gatewayServer, { isMissing: 1 }, () => ({ isMissing: 0 })),
    ],
    [VENDOR_OP_WIFI_GATE_WAY]: [keeps('home', gatewayHome, { homeUid: [] })],
  },
});

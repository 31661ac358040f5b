import {
  gatewayBaudRate, gatewayBroker, gatewayConnection, gatewayHome, gatewayKey, gatewayModule, gatewayServer, gatewayWifi, homeKitReset, moduleImage,
  RESET_APP_STATUS,
} from '../../../app/mesh/frames/gateways';
import { VENDOR_OP_LUMENO, VENDOR_OP_WIFI_GATE_WAY } from '../../../app/mesh/frames/operations';
import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/setting';
import { light } from '../abilities/light';
import { keeps, tells } from '../abilities/settings';
import { type Behaviour, together, type VendorCommand } from '../commands';
import type { Device } from '../Device';
import type { DeviceState } from '../state';

const AUTOMATIC = Array.from({ length: 12 }, () => 0);
const NET_MASK = [255, 0, 0, 0];
/** Firmware application id of a bridge's network module. */
const MODULE_APP_ID = 61882;
const MQTT_PORT = [1883 >> 8, 1883 & 255];

const fixedAddress = ({ state }: Device) => (state.settings.ip as number[] | undefined) ?? AUTOMATIC;
/** IP address, router and subnet mask. */
function currentAddress(device: Device): number[] {
  const fixed = fixedAddress(device);
  if (fixed.some(part => part !== 0)) return fixed;
  const host = device.mesh!.lanHost.split('.').map(Number);
  return [...host, ...host, ...NET_MASK];
}

const networkMode = ({ state }: Device) => (state.settings.networkMode as number | undefined) ?? 0;

function setAddress(device: Device, ip: number[], mode: number): void {
  Object.assign(device.state.settings, { ip, networkMode: mode });
  device.answer('onIpSetStatus', { status: 0 });
}

const moduleVersion = ({ settings }: DeviceState) => ({ appId: MODULE_APP_ID, versionMajor: 1, versionMinor: settings.moduleImage ? 6 : 5 });

/** The network module downloads the image by itself. */
const loadModule: VendorCommand = ({ state }, data) => {
  const image = moduleImage.read(data);
  if (image) state.settings.moduleImage = String.fromCharCode(...image.url);
  return image && [];
};

/** The gateway can be paired again at once. */
const leaveHomeKit: VendorCommand = (_, data) => homeKitReset.read(data) && [RESET_APP_STATUS, ANSWER_ACCEPTED];

/** Connects the mesh to the brokers, and reports the LAN address of its servers. */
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
      keeps('baudRate', gatewayBaudRate, { baudRate: 115_200 }),
      keeps('server', gatewayServer, { isMissing: 1 }, () => ({ isMissing: 0 })),
      leaveHomeKit,
    ],
    [VENDOR_OP_WIFI_GATE_WAY]: [
      keeps('home', gatewayHome, { homeUid: '' }),
      keeps('wifi', gatewayWifi, {}),
      keeps('broker', gatewayBroker, { host: '', port: '' }),
      keeps('connection', gatewayConnection, { networkType: 0 }),
      tells(gatewayModule, ({ state }) => moduleVersion(state)),
      loadModule,
    ],
  },
});

import type { BridgeDevice, StatusMap, UnitInfo } from '../../app/core/types/mesh';
import { discoverableLevel } from '../../app/mesh/frames/lamps';
import type { BridgeCalls } from '../../app/mesh/QxBleApi/types';
import { appleHomeOf } from './appleHome';
import { sendFirmware } from './meshUpgrade';
import type { Phone } from './Phone';
import { readReport } from './relayFrames';
import { CTL, HSL, raw } from './Unit';

const APP_VERSION = '1.0.0';

function remember(phone: Phone, btAddr: string, unit: number, change: (info: UnitInfo) => Partial<UnitInfo>): void {
  const info = phone.devices.get(btAddr)?.unitInfoList[unit];
  if (info) Object.assign(info, change(info));
}

const brightness = (info: UnitInfo, level: number) => ({
  onoff: level ? 1 : 0,
  level,
  hsl: { ...info.hsl, lightness: level },
  ctl: { ...info.ctl, lightness: level },
});

const statusOf = ({ unitInfoList }: BridgeDevice): StatusMap[string] => unitInfoList.map(({ onoff, level, hsl, ctl, functionId }, unit) => ({
  unit, onoff: Number(onoff), level, temperature: ctl.temperature, hue: hsl.hue, saturation: hsl.saturation, deltaUv: ctl.deltaUv, functionId,
}));

/** Calls that the phone handles by itself. All others become frames. */
export const operationsOf = (phone: Phone): Partial<BridgeCalls> => ({
  switchNet: (meshId, password, name) => phone.join({ meshId, password, name }),
  joinNet: () => phone.network && phone.join(phone.network),
  exitNet: () => phone.leave(),
  API_set_mesh_info(meshId, password, name) {
    phone.network = { meshId, password, name };
  },
  setDataTransmitByBLE(byBluetooth) {
    phone.sendsByBluetooth = byBluetooth;
  },
  setDataTransmitMeshID(meshId) {
    phone.targetMeshId = meshId;
  },
  appLayerRecvData: frame => phone.hear(readReport(frame) ?? {}),
  appLayerRecvDataMeshId: frame => phone.hear(readReport(frame) ?? {}),

  pingDelay(address, kind, delayMs) {
    // The app selects the mesh for this call only, and may have selected another one when the ping is sent.
    const { targetMeshId } = phone;
    phone.after(delayMs, () => {
      phone.startPing();
      phone.send(['pingDelay', address, kind, 0], targetMeshId);
    });
  },

  allDevices: () => phone.tell('allDevices', [...phone.devices.values()]),
  allDevicesStatus: () => phone.tell('allDevicesStatus', Object.fromEntries([...phone.devices].map(([btAddr, device]) => [btAddr, statusOf(device)]))),
  allDevicesGroup: () => phone.tell('allDevicesGroup', Object.fromEntries([...phone.devices].map(([btAddr, { unitInfoList }]) => [
    btAddr, unitInfoList.map(({ groupList }, unit) => ({ unit, groups: groupList })),
  ]))),
  API_clear_list: () => phone.devices.clear(),
  removeDevice: btAddrs => btAddrs.forEach(btAddr => phone.devices.delete(btAddr)),

  setDeviceOnOff: (btAddr, unit, onOff) => remember(phone, btAddr, unit, info => brightness(info, onOff ? info.restoreLevel : 0)),
  setDeviceLevel: (btAddr, unit, level) => remember(phone, btAddr, unit, info => brightness(info, raw(level))),
  setDeviceCtl: (btAddr, unit, level, temperature, deltaUv) => remember(phone, btAddr, unit, info => ({
    ...brightness(info, raw(level)), ctl: { lightness: raw(level), temperature: raw(temperature), deltaUv }, functionId: CTL,
  })),
  setDeviceHsl: (btAddr, unit, level, hue, saturation) => remember(phone, btAddr, unit, info => ({
    ...brightness(info, raw(level)), hsl: { lightness: raw(level), hue: raw(hue), saturation: raw(saturation) }, functionId: HSL,
  })),
  setGroupOnoff(groupId, onOff) {
    for (const { unitInfoList } of phone.devices.values()) {
      for (const info of unitInfoList) if (info.groupList.includes(groupId)) Object.assign(info, brightness(info, onOff ? info.restoreLevel : 0));
    }
  },

  groupNameManagementGet(meshId) {
    const names = phone.world.meshes.get(meshId)?.state.groupNames;
    const groupList = Object.entries(names ?? {}).map(([groupId, name]) => ({ groupId: Number(groupId), name }));
    phone.tell('groupNameManagementGet', names ? JSON.stringify({ groupList }) : 'null');
  },
  startGroupNameUpdate: () => phone.tell('onGroupManagementStatusChanged', 1),

  scanDevice: () => scan(phone, true),
  scanStopDevice: () => scan(phone, false),
  API_scan_discoverable_dev: isOn => scan(phone, isOn),
  addSingleDevice: btAddr => phone.add(btAddr),
  addSingleDeviceLevel: btAddr => phone.add(btAddr),
  discoverableControl(address, _operation, data) {
    const found = [...phone.world.nearby.values()].find(({ addressBytes }) => String(addressBytes) === String(address));
    const wanted = discoverableLevel.read(data as number[]);
    if (wanted && phone.isBluetoothOn) found?.units.forEach(unit => unit.show(wanted));
  },
  otaUpdate: (_folder, file) => sendFirmware(phone, file),
  connect: address => phone.link.connect(address),
  disconnect: btAddr => phone.link.disconnect(btAddr),
  readChar: (_service, characteristic) => phone.link.read(characteristic),
  sendPacket(packet, _offset, _withResponse, _service, characteristic) {
    phone.link.write(packet, characteristic);
    return 0;
  },
  startSocket: address => phone.bus.open(address),
  send: frame => phone.bus.send(frame),
  closeSocket: () => phone.bus.close(),
  addAllDevice: () => [...phone.world.nearby.keys()].forEach(btAddr => phone.add(btAddr)),
  resetDevice(address) {
    for (const mesh of phone.world.meshes.values()) for (const device of mesh.at(address)) mesh.dismiss(device);
  },
  scanNet() {
    const meshes = [...phone.world.meshes.values()].filter(({ online }) => online.length);
    if (phone.isBluetoothOn) phone.tell('onHomeidFound', meshes.map(({ meshId, state, online }) => ({ homeid: meshId, name: state.name, centralAddr: online[0].btAddr })));
  },
  scanMeshDevies(isOn) {
    if (!isOn || !phone.isBluetoothOn) return;
    phone.tell('onMeshDeviceFound', [...phone.world.meshes.values()].flatMap(({ meshId, online }) => online.map(({ btAddr, state, rssi, linkDownFlag, rebootFlag }) => ({
      btAddr, homeid: meshId, meshNum: online.length, rssi, name: state.name, linkDownFlag, rebootFlag,
    }))));
  },

  ...appleHomeOf(phone),

  startDefaultScanMode() {
    const code = phone.world.heldCode || [...phone.world.nearby.keys()][0];
    if (code) phone.tell('onScanData', code);
  },
  readCurrent: isOn => holdToDriver(phone, isOn, () => phone.tell('onReadCurrentPwmConfiguration', { status: 0, pwm1DutyCycle: phone.dutyCycle })),
  writeCurrent: (isOn, dutyCycle) => holdToDriver(phone, isOn, () => {
    phone.dutyCycle = dutyCycle;
    phone.tell('onWritePwmConfiguration', { status: 0 });
  }),

  logLocal(isLocal) {
    phone.tellsLog = !isLocal;
  },
  getVersion: () => phone.tell('version', APP_VERSION),
  // An iPhone shows the store's page instead.
  goToMarket: (_address, platform) => platform === 'android' && download(phone, 0),
  uploadLog: () => phone.tell('uploadLog', 1),
});

function holdToDriver(phone: Phone, isOn: boolean, act: () => void): void {
  phone.letGo();
  if (!isOn) return;
  phone.letGo = phone.after(phone.world.paceMs, () => {
    phone.tell('onTagDiscoveryCompleted', { status: 0, error: '' });
    act();
  });
}

const DOWNLOADING = 4;
const DOWNLOADED = 8;
const STEP = 10;

/** Simulates the download of a new app version. */
function download(phone: Phone, progress: number): void {
  phone.tell('dowanloadApk', { state: progress < 100 ? DOWNLOADING : DOWNLOADED, progress });
  if (progress < 100) phone.after(phone.world.paceMs, () => download(phone, progress + STEP));
}

function scan(phone: Phone, isOn: boolean): void {
  phone.isScanning = isOn;
  if (isOn) for (const device of phone.world.nearby.values()) phone.discover(device);
}

import { byte2BtAddr } from '../../../app/mesh/BleUtil/addresses';
import type { Behaviour } from '../commands';
import type { Unit } from '../Unit';
import { historyOf } from './history';

/** What every device supports: belonging to a mesh and to groups, answering pings, and having a name. */

function changeGroups(unit: Unit, groupId: number, groups: number[]): void {
  unit.state.groups = groups;
  const { btAddr, units } = unit.device;
  unit.device.report('onGroupStatus', {
    status: 0, groupId, deviceBean: { btAddrStr: btAddr, unitInfoList: units.map(({ state }) => ({ groupList: [...state.groups] })) },
  });
}

const without = (unit: Unit, groupId: number) => unit.state.groups.filter(known => known !== groupId);

const REFUSED = 1;
const LINK_S = 10;

export const membership: Behaviour = {
  units: {
    setGroups: (unit, groupIds) => changeGroups(unit, groupIds[groupIds.length - 1] ?? 0, [...new Set(groupIds)]),
    addGroups: (unit, groupId) => changeGroups(unit, groupId, [...without(unit, groupId), groupId]),
    delGroups: (unit, groupId) => changeGroups(unit, groupId, without(unit, groupId)),
  },
  device: {
    pingDelay: device => device.report('pong', undefined),
    pingLowPower(device) {
      const { btAddr, state: { appId, version, lowPower } } = device;
      if (lowPower) device.report('onLowPowerDeviceFound', { btAddr, appid: appId, verMajor: version.major, verMinor: version.minor });
    },
    deviceNameSet(device, name) {
      device.state.name = name;
      device.answer('onDeviceNameChanged', { status: 0 });
    },
    deleteDevice(device) {
      if (device.refusesDeletion) return device.answer('onDeviceDeleted', { status: REFUSED });
      device.answer('onDeviceDeleted', { status: 0 });
      device.mesh?.dismiss(device);
    },
    exitDevice(device) {
      device.answer('onDeviceExited', {});
      // A device in a home only leaves the mesh for a while, to accept a direct link. Battery devices may have their room in the cloud only.
      const isAtHome = !device.keepsSettings && (device.state.lowPower || device.units.some(({ state }) => state.groups.length));
      if (isAtHome) device.mesh?.miss([device], LINK_S);
      else device.mesh?.dismiss(device);
    },
    apiMeshSwitchPrepare(device, meshId, password) {
      device.nextMesh = { meshId: String(meshId), password, name: '' };
    },
    apiMeshSwitchStart(device) {
      const next = device.nextMesh && device.mesh?.neighbour(device.nextMesh);
      device.report('onMeshSwitchResult', { status: next ? 0 : REFUSED, addr: device.btAddr });
      next?.admit(device);
    },
    sendDeviceConfigChanged: device => device.report('onDeviceConfigChanged', device.addressBytes),
    set3rdBtaddr(device, address) {
      device.report('on3rdBtAddrStatus', undefined);
      if (!device.refusesAddress) device.mesh?.rename(device, byte2BtAddr([...address].reverse()));
      device.report('onTouchStatus', { status: device.refusesAddress ? 0 : 1 });
    },
    setReconfigKeepSetting(device) {
      device.keepsSettings = true;
      device.answer('onReconfigKeepSettingStatus', {});
    },
    getBattery(device) {
      if (device.state.lowPower) device.answer('onBatteryStatus', { batteryPercent: 87 });
    },
    getMeshRssi: device => device.report('onSettingRssiGot', { mac: device.btAddr, setting_rssi: device.state.settings.rssi ?? -90 }),
    setMeshRssi(device, dBm) {
      device.state.settings.rssi = dBm;
    },
    getStatusChangeHistory: device => device.report('onStatusChangeHistory', { changeHistory: historyOf(device) }),
  },
};

import type { homeApiV5 } from '../../../app/cloud/operations';
import type { DeviceRecord, DeviceSensor, DeviceUnit } from '../../../app/core/types/cloud';
import { found, newUid, Refusal } from './cloud';
import type { CloudHome } from './data';
import { drop, matching, type Handlers } from './router';

const device = (home: CloudHome, bdAddr: string): DeviceRecord => found(home.devices.find(known => known.bdAddr === bdAddr), 'device');

const isUnit = (bdAddr: string, unit: string | number) => (record: { bdAddr: string; unit: number }) =>
  record.bdAddr === bdAddr && record.unit === Number(unit);

const unitOf = (home: CloudHome, bdAddr: string, unit: string): DeviceUnit => found(home.units.find(isUnit(bdAddr, unit)), 'device unit');

const areaOf = (home: CloudHome, meshId: string) => home.meshes.find(mesh => mesh.meshId === String(meshId))?.uid ?? '';

/** A unit's product is that of its device, which may change. */
function withProduct(home: CloudHome, unit: DeviceUnit): DeviceUnit {
  const { pid = 0, cid = 0, appId = 0 } = home.devices.find(({ bdAddr }) => bdAddr === unit.bdAddr) ?? {};
  return { ...unit, pid, cid, appId };
}

export function forgetDevice(home: CloudHome, address: string): void {
  for (const records of [home.devices, home.units, home.unitGroups, home.buttons, home.sensors, home.gateways]) {
    drop<{ bdAddr: string }>(records, ({ bdAddr }) => bdAddr === address);
  }
  drop(home.rhythms, ({ bdAddr }) => bdAddr === address);
}

export const newSensor = {
  sensorMode: 'exists', destType: 'unit', function: 0, step1Time: 0, step1Level: 0, step1Para1: 0, step1Para2: 0, offDuration: 0, luxLimit: 0,
  timeType: 0, startHour: 0, startMinute: 0, endHour: 0, endMinute: 0, isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: 0,
  hue: 0, saturation: 0, deltaUV: 0, onOff: false, unit: 0,
} satisfies Partial<DeviceSensor>;

const ownSensor = (homes: CloudHome[], uid: string): { home: CloudHome; sensor: DeviceSensor } => {
  const home = found(homes.find(({ sensors }) => sensors.some(sensor => sensor.uid === uid)), 'sensor');
  return { home, sensor: home.sensors.find(sensor => sensor.uid === uid)! };
};

const subject = ({ bdAddr, unit }: DeviceSensor) => ({ bdAddr, unit });

export const deviceHandlers: Handlers<typeof homeApiV5> = {
  deviceCreate({ home, sent, changed }) {
    const { bdAddr = '', meshId = '' } = sent;
    if (!bdAddr) throw new Refusal('device address missing');
    if (home.devices.some(known => known.bdAddr === bdAddr)) throw new Refusal('device exists');
    const created = { name: '', appId: 0, pid: 0, cid: 0, units: 1, version: '', ...sent, bdAddr, meshId, homeMeshUid: areaOf(home, meshId) };
    home.devices.push(created);
    changed('Device', 'create');
    return created;
  },
  deviceUpdate({ home, values, sent, changed }) {
    const updated = Object.assign(device(home, values.bdAddr), sent);
    if (sent.meshId !== undefined) updated.homeMeshUid = areaOf(home, sent.meshId);
    changed('Device', 'update');
    return {};
  },
  deviceGetByParam: ({ home, values }) => device(home, values.bdAddr),
  deviceList: ({ home, sent }) => ({ devices: matching(home.devices, sent) }),
  deviceDeleteByParam({ home, values, changed }) {
    device(home, values.bdAddr);
    forgetDevice(home, values.bdAddr);
    changed('Device', 'delete');
    return {};
  },

  deviceButtonCreate({ home, values: { bdAddr }, sent, changed }) {
    const button = { index: 0, name: '', action: 'normal', cmds: [], ...sent, bdAddr };
    if (home.buttons.some(known => known.bdAddr === bdAddr && known.index === button.index && known.action === button.action)) {
      throw new Refusal('device button exists');
    }
    home.buttons.push(button);
    changed('DeviceButton', 'create');
    return button;
  },
  deviceButtonUpdate({ home, values, sent, changed }) {
    Object.assign(found(matching(home.buttons, { bdAddr: values.bdAddr, index: values.index, action: values.action })[0], 'device button'), sent);
    changed('DeviceButton', 'update');
    return {};
  },
  /** An empty address stands for all panels. */
  deviceButtonList: ({ home, sent: { bdAddr } }) => ({ deviceButtons: matching(home.buttons, bdAddr ? { bdAddr } : {}) }),

  deviceUnitCreate({ home, values: { bdAddr }, sent, changed }) {
    const unit: DeviceUnit = { unit: 0, name: '', appearanceType: 'light', attr: {}, sort: 0, visible: true, quick: false, ...sent, bdAddr, pid: 0, cid: 0, appId: 0 };
    if (home.units.some(isUnit(bdAddr, unit.unit))) throw new Refusal('device unit exists');
    home.units.push(unit);
    changed('DeviceUnit', 'create');
    return withProduct(home, unit);
  },
  deviceUnitUpdate({ home, values, sent, changed }) {
    Object.assign(unitOf(home, values.bdAddr, values.unit), sent);
    changed('DeviceUnit', 'update');
    return {};
  },
  /** Deleting the last unit also deletes the device, as the app sends no other request when it deletes several units. */
  deviceUnitsDelete({ home, sent: { deviceUnits }, changed }) {
    for (const { bdAddr, unit } of deviceUnits) {
      drop(home.units, isUnit(bdAddr, unit));
      drop(home.unitGroups, isUnit(bdAddr, unit));
      if (!home.units.some(left => left.bdAddr === bdAddr)) forgetDevice(home, bdAddr);
      changed('Device', 'delete', home, { bdAddr, unit });
    }
    return {};
  },
  deviceUnitGetByParam: ({ home, values }) => withProduct(home, unitOf(home, values.bdAddr, values.unit)),
  deviceUnitList: ({ home, sent: { homeUid: _, ...query } }) => ({ deviceUnits: matching(home.units, query).map(unit => withProduct(home, unit)) }),

  deviceUnitGroupCreate({ home, values: { bdAddr, unit }, sent: { groupId }, changed }) {
    const link = { bdAddr, unit: Number(unit), groupId };
    if (!home.unitGroups.some(known => known.groupId === groupId && isUnit(bdAddr, unit)(known))) home.unitGroups.push(link);
    changed('DeviceUnitGroup', 'create');
    return link;
  },
  deviceUnitGroupUpdate({ home, values: { bdAddr, unit }, sent: { groupIds }, changed }) {
    drop(home.unitGroups, isUnit(bdAddr, unit));
    home.unitGroups.push(...groupIds.map(groupId => ({ bdAddr, unit: Number(unit), groupId })));
    changed('DeviceUnitGroup', 'update');
    return {};
  },
  deviceUnitGroupList: ({ home, sent: { homeUid: _, ...query } }) => ({ deviceUnitGroups: matching(home.unitGroups, query) }),

  deviceSensorCreate({ home, values: { bdAddr }, sent, changed }) {
    const sensor = { ...newSensor, ...sent, bdAddr, uid: newUid() };
    home.sensors.push(sensor);
    changed('DeviceSensor', 'create');
    return sensor;
  },
  deviceSensorUpdate({ homes, values, sent, changed }) {
    const { home, sensor } = ownSensor(homes, values.uid);
    Object.assign(sensor, sent);
    changed('DeviceSensor', 'update', home, subject(sensor));
    return {};
  },
  sensorGet: ({ homes, values }) => ownSensor(homes, values.uid).sensor,
  deviceSensorList: ({ home, sent }) => ({ sensors: matching(home.sensors, sent) }),
  sensorDelete({ homes, values, changed }) {
    const { home, sensor } = ownSensor(homes, values.uid);
    drop(home.sensors, ({ uid }) => uid === values.uid);
    changed('DeviceSensor', 'delete', home, subject(sensor));
    return {};
  },

  homeGatewayList: ({ home }) => ({ homeGateways: home.gateways.map(({ bdAddr }) => ({ bdAddr })) }),
};

import type { homeApiV5 } from '../../../app/cloud/operations';
import type { DeviceRecord, DeviceSensor, DeviceUnit } from '../../../app/core/types/cloud';
import { newUid, Refusal, required } from './cloud';
import type { CloudHome } from './data';
import { drop, matching, type Handlers } from './router';

const device = (home: CloudHome, bdAddr: string): DeviceRecord => required(home.devices.find(known => known.bdAddr === bdAddr), 'device');

const isUnit = (bdAddr: string, unit: string | number) => (record: { bdAddr: string; unit: number }) =>
  record.bdAddr === bdAddr && record.unit === Number(unit);

const unitOf = (home: CloudHome, bdAddr: string, unit: string): DeviceUnit => required(home.units.find(isUnit(bdAddr, unit)), 'device unit');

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
  const home = required(homes.find(({ sensors }) => sensors.some(sensor => sensor.uid === uid)), 'sensor');
  return { home, sensor: home.sensors.find(sensor => sensor.uid === uid)! };
};

const subject = ({ bdAddr, unit }: DeviceSensor) => ({ bdAddr, unit });

export const deviceHandlers: Handlers<typeof homeApiV5> = {
  deviceCreate({ home, input, notify }) {
    const { bdAddr = '', meshId = '' } = input;
    if (!bdAddr) throw new Refusal('device address missing');
    if (home.devices.some(known => known.bdAddr === bdAddr)) throw new Refusal('device exists');
    const created = { name: '', appId: 0, pid: 0, cid: 0, units: 1, version: '', ...input, bdAddr, meshId, homeMeshUid: areaOf(home, meshId) };
    home.devices.push(created);
    notify('Device', 'create');
    return created;
  },
  deviceUpdate({ home, values, input, notify }) {
    const updated = Object.assign(device(home, values.bdAddr), input);
    if (input.meshId !== undefined) updated.homeMeshUid = areaOf(home, input.meshId);
    notify('Device', 'update');
    return {};
  },
  deviceGetByParam: ({ home, values }) => device(home, values.bdAddr),
  deviceList: ({ home, input }) => ({ devices: matching(home.devices, input) }),
  deviceDeleteByParam({ home, values, notify }) {
    device(home, values.bdAddr);
    forgetDevice(home, values.bdAddr);
    notify('Device', 'delete');
    return {};
  },

  deviceButtonCreate({ home, values: { bdAddr }, input, notify }) {
    const button = { index: 0, name: '', action: 'normal', cmds: [], ...input, bdAddr };
    if (home.buttons.some(known => known.bdAddr === bdAddr && known.index === button.index && known.action === button.action)) {
      throw new Refusal('device button exists');
    }
    home.buttons.push(button);
    notify('DeviceButton', 'create');
    return button;
  },
  deviceButtonUpdate({ home, values, input, notify }) {
    Object.assign(required(matching(home.buttons, { bdAddr: values.bdAddr, index: values.index, action: values.action })[0], 'device button'), input);
    notify('DeviceButton', 'update');
    return {};
  },
  /** An empty address stands for all panels. */
  deviceButtonList: ({ home, input: { bdAddr } }) => ({ deviceButtons: matching(home.buttons, bdAddr ? { bdAddr } : {}) }),

  deviceUnitCreate({ home, values: { bdAddr }, input, notify }) {
    const unit: DeviceUnit = { unit: 0, name: '', appearanceType: 'light', attr: {}, sort: 0, visible: true, quick: false, ...input, bdAddr, pid: 0, cid: 0, appId: 0 };
    if (home.units.some(isUnit(bdAddr, unit.unit))) throw new Refusal('device unit exists');
    home.units.push(unit);
    notify('DeviceUnit', 'create');
    return withProduct(home, unit);
  },
  deviceUnitUpdate({ home, values, input, notify }) {
    Object.assign(unitOf(home, values.bdAddr, values.unit), input);
    notify('DeviceUnit', 'update');
    return {};
  },
  /** Deleting the last unit also deletes the device, as the app sends no other request when it deletes several units. */
  deviceUnitsDelete({ home, input: { deviceUnits }, notify }) {
    for (const { bdAddr, unit } of deviceUnits) {
      drop(home.units, isUnit(bdAddr, unit));
      drop(home.unitGroups, isUnit(bdAddr, unit));
      if (!home.units.some(left => left.bdAddr === bdAddr)) forgetDevice(home, bdAddr);
      notify('Device', 'delete', home, { bdAddr, unit });
    }
    return {};
  },
  deviceUnitGetByParam: ({ home, values }) => withProduct(home, unitOf(home, values.bdAddr, values.unit)),
  deviceUnitList: ({ home, input: { homeUid: _, ...query } }) => ({ deviceUnits: matching(home.units, query).map(unit => withProduct(home, unit)) }),

  deviceUnitGroupCreate({ home, values: { bdAddr, unit }, input: { groupId }, notify }) {
    const link = { bdAddr, unit: Number(unit), groupId };
    if (!home.unitGroups.some(known => known.groupId === groupId && isUnit(bdAddr, unit)(known))) home.unitGroups.push(link);
    notify('DeviceUnitGroup', 'create');
    return link;
  },
  deviceUnitGroupUpdate({ home, values: { bdAddr, unit }, input: { groupIds }, notify }) {
    drop(home.unitGroups, isUnit(bdAddr, unit));
    home.unitGroups.push(...groupIds.map(groupId => ({ bdAddr, unit: Number(unit), groupId })));
    notify('DeviceUnitGroup', 'update');
    return {};
  },
  deviceUnitGroupList: ({ home, input: { homeUid: _, ...query } }) => ({ deviceUnitGroups: matching(home.unitGroups, query) }),

  deviceSensorCreate({ home, values: { bdAddr }, input, notify }) {
    const sensor = { ...newSensor, ...input, bdAddr, uid: newUid() };
    home.sensors.push(sensor);
    notify('DeviceSensor', 'create');
    return sensor;
  },
  deviceSensorUpdate({ homes, values, input, notify }) {
    const { home, sensor } = ownSensor(homes, values.uid);
    Object.assign(sensor, input);
    notify('DeviceSensor', 'update', home, subject(sensor));
    return {};
  },
  sensorGet: ({ homes, values }) => ownSensor(homes, values.uid).sensor,
  deviceSensorList: ({ home, input }) => ({ sensors: matching(home.sensors, input) }),
  sensorDelete({ homes, values, notify }) {
    const { home, sensor } = ownSensor(homes, values.uid);
    drop(home.sensors, ({ uid }) => uid === values.uid);
    notify('DeviceSensor', 'delete', home, subject(sensor));
    return {};
  },

  homeGatewayList: ({ home }) => ({ homeGateways: home.gateways.map(({ bdAddr }) => ({ bdAddr })) }),
};

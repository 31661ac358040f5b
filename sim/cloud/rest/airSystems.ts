import type { homeApiV5 } from '../../../app/cloud/operations';
import type { AirSystem2Record, AirSystemRecord } from '../../../app/core/types/cloud';
import { found, newUid, Refusal, type Cloud } from './cloud';
import type { CloudHome } from './data';
import { drop, matching, type Handlers } from './router';

const ownSystem = (homes: CloudHome[], uid: string): { home: CloudHome; system: AirSystemRecord } => {
  const home = found(homes.find(({ airSystems }) => airSystems.some(system => system.uid === uid)), 'air system');
  return { home, system: home.airSystems.find(system => system.uid === uid)! };
};

const systemOf = (home: CloudHome, name: string): AirSystem2Record => found(home.airSystem2s.find(system => system.name === name), 'air system');

const unitOf = (home: CloudHome, { name, index }: Record<'name' | 'index', string>) =>
  found(matching(home.airSystem2Devices, { airSystemName: name, index })[0], 'air system device');

/** Values that a control request can set. Its `type` is an index of this list, or a name in it. */
const controlNames = ['onOff', 'windSpeed', 'mode', 'settingTemperature'] as const;

export const airSystemHandlers = (cloud: Cloud): Handlers<typeof homeApiV5> => ({
  airSystemCreate({ home, sent, changed }) {
    const { index = -1, systemType = 'air' } = sent;
    if (index !== -1 && home.airSystems.some(known => known.index === index && known.systemType === systemType)) throw new Refusal('air system exists');
    const system = { name: '', ...sent, index, systemType, uid: newUid() };
    home.airSystems.push(system);
    changed('AirSystem', 'create');
    return system;
  },
  airSystemUpdate({ homes, values, sent, changed }) {
    const { home, system } = ownSystem(homes, values.uid);
    Object.assign(system, sent);
    changed('AirSystem', 'update', home);
    return {};
  },
  airSystemControl({ homes, values, sent, changed }) {
    const { home, system } = ownSystem(homes, values.uid);
    const name = found(controlNames[Number(sent.type)], 'control type');
    Object.assign(system, { [name]: sent[name] }, cloud.driveAir(home.uid, system, name, Number(sent[name])));
    changed('AirSystem', 'update', home);
    return {};
  },
  airSystemGet: ({ homes, values }) => ownSystem(homes, values.uid).system,
  airSystemGetByParam: ({ home, values }) =>
    found(matching(home.airSystems, { index: values.index, systemType: values.systemType })[0], 'air system'),
  airSystemList: ({ home, sent }) => ({ airSystems: matching(home.airSystems, sent) }),
  airSystemDelete({ homes, values, changed }) {
    const { home } = ownSystem(homes, values.uid);
    drop(home.airSystems, ({ uid }) => uid === values.uid);
    changed('AirSystem', 'delete', home);
    return {};
  },

  airSystem2Create({ home, sent: { name = '', ip = '', port = '', systemType = 'iracc' }, changed }) {
    if (home.airSystem2s.some(known => known.name === name)) throw new Refusal('air system exists');
    const system = { uid: newUid(), name, ip, port, systemType };
    home.airSystem2s.push(system);
    changed('AirSystem2', 'create');
    return system;
  },
  airSystem2Update({ home, values, sent, changed }) {
    Object.assign(systemOf(home, values.name), sent);
    changed('AirSystem2', 'update');
    return {};
  },
  airSystem2GetByParam: ({ home, values }) => systemOf(home, values.name),
  airSystem2List: ({ home, sent }) => ({ airSystems: matching(home.airSystem2s, sent) }),
  airSystem2Delete({ home, values, changed }) {
    const { name } = systemOf(home, values.name);
    drop(home.airSystem2s, system => system.name === name);
    drop(home.airSystem2Devices, unit => unit.airSystemName === name);
    drop(home.airSystem2Panels, panel => panel.airSystemName === name);
    changed('AirSystem2', 'delete');
    return {};
  },

  airSystem2DeviceCreate({ home, values, sent: { deviceType = 'iracc', index = 0, ...state }, changed }) {
    if (matching(home.airSystem2Devices, { airSystemName: values.name, index: String(index) }).length) throw new Refusal('air system device exists');
    const unit = {
      name: '', groupId: -1, onOff: false, windSpeed: 0, mode: 0, settingTemperature: 0, environmentTemperature: 0, ...state,
      index, airSystemName: values.name, systemType: deviceType, uid: newUid(),
    };
    home.airSystem2Devices.push(unit);
    changed('AirSystem2Device', 'create');
    return unit;
  },
  airSystem2DeviceUpdate({ home, values, sent, changed }) {
    Object.assign(unitOf(home, values), sent);
    changed('AirSystem2Device', 'update');
    return {};
  },
  airSystem2DeviceControl({ home, values, sent, changed }) {
    const name = found(controlNames.find(known => known === sent.type), 'control type');
    const unit = unitOf(home, values);
    Object.assign(unit, { [name]: sent[name] }, cloud.driveAir(home.uid, unit, name, Number(sent[name])));
    changed('AirSystem2Device', 'update');
    return {};
  },
  airSystem2DeviceGetByParam: ({ home, values }) => unitOf(home, values),
  airSystem2DeviceDelete({ home, values, changed }) {
    const unit = unitOf(home, values);
    drop(home.airSystem2Devices, known => known === unit);
    changed('AirSystem2Device', 'delete');
    return {};
  },
  airSystem2DeviceViewList: ({ home }) => ({ airSystemDevices: home.airSystem2Devices }),

  airSystem2DevicePanelPut({ homes, sent: { bda = '', devices = [] }, changed }) {
    const home = found(homes.find(({ devices: known }) => known.some(({ bdAddr }) => bdAddr === bda)), 'panel');
    drop(home.airSystem2Panels, panel => panel.bda === bda);
    home.airSystem2Panels.push(...devices.map(({ airSystemName, index }) => ({ uid: newUid(), bda, airSystemName, airSystemDeviceIndex: index })));
    changed('AirSystem2DevicePanel', 'update', home);
    return {};
  },
  airSystem2DevicePaneViewlList: ({ home, sent: { index: airSystemDeviceIndex, ...query } }) => ({
    panels: matching(home.airSystem2Panels, airSystemDeviceIndex === undefined ? query : { ...query, airSystemDeviceIndex }),
  }),
});

import type { homeApiV5 } from '../../../app/cloud/operations';
import type { AirSystem2Record, AirSystemRecord } from '../../../app/core/types/cloud';
import { required, newUid, Refusal, type Cloud } from './cloud';
import type { CloudHome } from './data';
import { drop, matching, type Handlers } from './router';

const ownSystem = (homes: CloudHome[], uid: string): { home: CloudHome; system: AirSystemRecord } => {
  const home = required(homes.find(({ airSystems }) => airSystems.some(system => system.uid === uid)), 'air system');
  return { home, system: home.airSystems.find(system => system.uid === uid)! };
};

const systemOf = (home: CloudHome, name: string): AirSystem2Record => required(home.airSystem2s.find(system => system.name === name), 'air system');

const unitOf = (home: CloudHome, { name, index }: Record<'name' | 'index', string>) =>
  required(matching(home.airSystem2Devices, { airSystemName: name, index })[0], 'air system device');

/** Values that a control request can set. Its `type` is an index of this list, or a name in it. */
const controlNames = ['onOff', 'windSpeed', 'mode', 'settingTemperature'] as const;

export const airSystemHandlers = (cloud: Cloud): Handlers<typeof homeApiV5> => ({
  airSystemCreate({ home, input, notify }) {
    const { index = -1, systemType = 'air' } = input;
    if (index !== -1 && home.airSystems.some(known => known.index === index && known.systemType === systemType)) throw new Refusal('air system exists');
    const system = { name: '', ...input, index, systemType, uid: newUid() };
    home.airSystems.push(system);
    notify('AirSystem', 'create');
    return system;
  },
  airSystemUpdate({ homes, values, input, notify }) {
    const { home, system } = ownSystem(homes, values.uid);
    Object.assign(system, input);
    notify('AirSystem', 'update', home);
    return {};
  },
  airSystemControl({ homes, values, input, notify }) {
    const { home, system } = ownSystem(homes, values.uid);
    const name = required(controlNames[Number(input.type)], 'control type');
    Object.assign(system, { [name]: input[name] }, cloud.driveAir(home.uid, system, name, Number(input[name])));
    notify('AirSystem', 'update', home);
    return {};
  },
  airSystemGet: ({ homes, values }) => ownSystem(homes, values.uid).system,
  airSystemGetByParam: ({ home, values }) =>
    required(matching(home.airSystems, { index: values.index, systemType: values.systemType })[0], 'air system'),
  airSystemList: ({ home, input }) => ({ airSystems: matching(home.airSystems, input) }),
  airSystemDelete({ homes, values, notify }) {
    const { home } = ownSystem(homes, values.uid);
    drop(home.airSystems, ({ uid }) => uid === values.uid);
    notify('AirSystem', 'delete', home);
    return {};
  },

  airSystem2Create({ home, input: { name = '', ip = '', port = '', systemType = 'iracc' }, notify }) {
    if (home.airSystem2s.some(known => known.name === name)) throw new Refusal('air system exists');
    const system = { uid: newUid(), name, ip, port, systemType };
    home.airSystem2s.push(system);
    notify('AirSystem2', 'create');
    return system;
  },
  airSystem2Update({ home, values, input, notify }) {
    Object.assign(systemOf(home, values.name), input);
    notify('AirSystem2', 'update');
    return {};
  },
  airSystem2GetByParam: ({ home, values }) => systemOf(home, values.name),
  airSystem2List: ({ home, input }) => ({ airSystems: matching(home.airSystem2s, input) }),
  airSystem2Delete({ home, values, notify }) {
    const { name } = systemOf(home, values.name);
    drop(home.airSystem2s, system => system.name === name);
    drop(home.airSystem2Devices, unit => unit.airSystemName === name);
    drop(home.airSystem2Panels, panel => panel.airSystemName === name);
    notify('AirSystem2', 'delete');
    return {};
  },

  airSystem2DeviceCreate({ home, values, input: { deviceType = 'iracc', index = 0, ...state }, notify }) {
    if (matching(home.airSystem2Devices, { airSystemName: values.name, index: String(index) }).length) throw new Refusal('air system device exists');
    const unit = {
      name: '', groupId: -1, onOff: false, windSpeed: 0, mode: 0, settingTemperature: 0, environmentTemperature: 0, ...state,
      index, airSystemName: values.name, systemType: deviceType, uid: newUid(),
    };
    home.airSystem2Devices.push(unit);
    notify('AirSystem2Device', 'create');
    return unit;
  },
  airSystem2DeviceUpdate({ home, values, input, notify }) {
    Object.assign(unitOf(home, values), input);
    notify('AirSystem2Device', 'update');
    return {};
  },
  airSystem2DeviceControl({ home, values, input, notify }) {
    const name = required(controlNames.find(known => known === input.type), 'control type');
    const unit = unitOf(home, values);
    Object.assign(unit, { [name]: input[name] }, cloud.driveAir(home.uid, unit, name, Number(input[name])));
    notify('AirSystem2Device', 'update');
    return {};
  },
  airSystem2DeviceGetByParam: ({ home, values }) => unitOf(home, values),
  airSystem2DeviceDelete({ home, values, notify }) {
    const unit = unitOf(home, values);
    drop(home.airSystem2Devices, known => known === unit);
    notify('AirSystem2Device', 'delete');
    return {};
  },
  airSystem2DeviceViewList: ({ home }) => ({ airSystemDevices: home.airSystem2Devices }),

  airSystem2DevicePanelPut({ homes, input: { bda = '', devices = [] }, notify }) {
    const home = required(homes.find(({ devices: known }) => known.some(({ bdAddr }) => bdAddr === bda)), 'panel');
    drop(home.airSystem2Panels, panel => panel.bda === bda);
    home.airSystem2Panels.push(...devices.map(({ airSystemName, index }) => ({ uid: newUid(), bda, airSystemName, airSystemDeviceIndex: index })));
    notify('AirSystem2DevicePanel', 'update', home);
    return {};
  },
  airSystem2DevicePaneViewlList: ({ home, input: { index: airSystemDeviceIndex, ...query } }) => ({
    panels: matching(home.airSystem2Panels, airSystemDeviceIndex === undefined ? query : { ...query, airSystemDeviceIndex }),
  }),
});

import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, readJson } from '../../core/ConfigStore';
import { feedback, hideToast } from '../../core/feedback';
import type { Navigator, Screen } from '../../core/Screen';
import { byte2HexStr } from '../../mesh/BleUtil/addresses';
import { BUS_MODULE_DIMMING, BUS_MODULE_RELAY, busControl, BusFrame, busStatus, busStatusRequest } from '../../mesh/frames/busGateways';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { network } from '../../platform/network';
import { recordingNavigator } from '../screen.fixture';
import { AddRoom } from './AddRoom/AddRoom';
import { BusSystem } from './BusSystem/BusSystem';
import { shownName } from './Devices/channels';
import { Devices } from './Devices/Devices';
import { ModuleSetting } from './ModuleSetting/ModuleSetting';
import { SystemGateWaySetting } from './SystemGateWaySetting/SystemGateWaySetting';
import { SystemSetting } from './SystemSetting/SystemSetting';

type Opened = Pick<Screen<object>, 'mount' | 'unmount'>;
const opened: Opened[] = [];
function open<Page extends Opened, Params>(Subject: new (params: Params, navigation: Navigator) => Page, params: Params): Page {
  const page = new Subject(params, recordingNavigator());
  page.mount();
  opened.push(page);
  return page;
}

const toast = () => {
  const text = feedback.get().toast?.text;
  hideToast();
  return text;
};
const stored = () => readJson('busSystem')!;
const channels = () => stored().devices.map(({ systemName, gatewayId, moduleId, apperanceType, deviceId }) => [systemName, gatewayId, moduleId, apperanceType, deviceId].join(' '));

function addSystem(name: string, gatewayId: string, gatewayIp: string): void {
  const list = open(BusSystem, {});
  list.setState({ name });
  list.add();
  const gateway = open(SystemGateWaySetting, { name });
  gateway.setState({ gatewayName: 'Cabinet', gatewayId, gatewayIp });
  gateway.finish();
}

function addModule(name: string, moduleType: number, moduleId: string): void {
  const system = open(SystemSetting, { name });
  system.addModule(moduleType);
  const module = open(ModuleSetting, { name, moduleType, moduleName: 'Module', moduleId: -1, gatewayId: system.state.system!.gatewayId });
  module.setState({ moduleId });
  module.finish();
  module.unmount();
  // The second tap of a double one.
  module.finish();
}

let bridge: RecordingBridge;
beforeEach(() => {
  jest.useFakeTimers();
  bridge = RecordingBridge.install();
  ConfigStore.putValue('busSystem', '0');
});
afterEach(() => {
  for (const page of opened.splice(0)) page.unmount();
  hideToast();
  jest.useRealTimers();
});

describe('setting up a bus system', () => {
  test('says what is missing, and writes nothing', () => {
    const list = open(BusSystem, {});
    list.setState({ name: 'Garage' });
    list.add();
    expect(stored()).toEqual({
      system: [{ name: 'Garage', gatewayName: '', gatewayIp: -1, gatewayId: -1, modules: [] }], rooms: [{ roomId: 0, name: 'All devices', sort: 90 }], devices: [],
    });
    const before = ConfigStore.getValue('busSystem');
    list.add();
    expect(toast()).toBe('The system name already exists, please re-enter');
    open(SystemSetting, { name: 'Garage' }).askForKind();
    expect(toast()).toBe('Please configure the gateway first');
    const gateway = open(SystemGateWaySetting, { name: 'Garage' });
    gateway.finish();
    expect(toast()).toBe('Please enter the gateway name');
    for (const gatewayIp of ['192.168.1', '192.168.1.7.', '']) {
      gateway.setState({ gatewayName: 'Cabinet', gatewayIp });
      gateway.finish();
      expect(toast()).toBe('Please enter the gateway IP address');
    }
    open(ModuleSetting, { name: 'Garage', moduleType: 0, moduleName: 'Module', moduleId: -1, gatewayId: '1' }).finish();
    expect(toast()).toBe('Please enter the device ID');
    expect(ConfigStore.getValue('busSystem')).toBe(before);
  });

  test('what changes or deletes a module or a system leaves others with the same ids alone', () => {
    for (const name of ['Garage', 'Garden']) {
      addSystem(name, '1', '10.0.0.1');
      addModule(name, BUS_MODULE_RELAY, '2');
      addModule(name, BUS_MODULE_DIMMING, '2');
    }
    expect(channels()).toHaveLength(24);
    const of = (start: string) => channels().filter(channel => channel.startsWith(start)).length;

    const relay = { name: 'Garage', moduleType: BUS_MODULE_RELAY, moduleName: 'Module', gatewayId: '1' };
    const module = open(ModuleSetting, { ...relay, moduleId: '2' });
    module.toggle(module.state.channels[7]);
    module.setState({ moduleId: '5' });
    module.finish();
    expect([of('Garage 1 5 0'), of('Garage 1 2 1'), of('Garden 1 2 0')]).toEqual([8, 4, 8]);
    expect(stored().devices.filter(({ isLoad }) => isLoad)).toMatchObject([{ systemName: 'Garage', moduleId: '5', deviceId: 7 }]);

    const gateway = open(SystemGateWaySetting, { name: 'Garage' });
    gateway.setState({ gatewayId: '9' });
    gateway.finish();
    expect([of('Garage 9'), of('Garden 1')]).toEqual([12, 12]);

    open(ModuleSetting, { ...relay, moduleId: '5', gatewayId: '9' }).delete();
    expect([of('Garage'), of('Garden')]).toEqual([4, 12]);
    open(SystemSetting, { name: 'Garden' }).delete();
    expect([of('Garage'), of('Garden'), stored().system.length]).toEqual([4, 0, 1]);
  });
});

test('a new room shows no channels of a deleted one that had its id', () => {
  addSystem('Garage', '1', '10.0.0.1');
  addModule('Garage', BUS_MODULE_RELAY, '2');
  const rooms = open(AddRoom, {});
  const add = (name: string) => {
    rooms.setState({ name });
    rooms.add();
  };
  ['Workshop', 'Store', 'Loft'].forEach(add);
  const devices = open(Devices, {});
  devices.openRoom({ roomId: 0, name: '' });
  devices.openMenu(devices.state.channels[0]);
  devices.edit({ name: 'Bench', roomId: 2, newRoom: '' });
  expect(devices.state.channels.map(shownName).slice(0, 2)).toEqual(['Bench(Store)', 'Light2']);

  rooms.chosen = rooms.state.rooms![1];
  rooms.delete();
  add('Cellar');
  expect(stored().rooms.map(({ roomId, name, sort }) => [roomId, name, sort])).toEqual([[0, 'All devices', 90], [1, 'Workshop', 2], [3, 'Loft', 4], [2, 'Cellar', 4]]);
  devices.openRoom({ roomId: 2, name: 'Cellar' });
  expect([devices.state.tabs.map(({ name }) => name), devices.state.channels]).toEqual([['Workshop', 'Loft', 'Cellar', 'All devices'], []]);
});

test('rooms need a name, but neither a network nor a right in the home to be put in order', async () => {
  addSystem('Garage', '1', '10.0.0.1');
  AppGlobals.AUTHORITY = AppGlobals.USER;
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'NONE', isConnected: false });
  const rooms = open(AddRoom, {});
  for (const name of ['Workshop', '  ', 'Store']) {
    rooms.setState({ name });
    rooms.add();
  }
  expect(toast()).toBe('Please enter a name');
  rooms.startSorting();
  rooms.sorting.move(0, 1);
  await rooms.saveOrder();
  expect([toast(), rooms.state.rooms?.map(({ name }) => name)]).toEqual(['Successful operation', ['Store', 'Workshop']]);
});

test('channels go online and offline with their gateway, and can be switched and dimmed', () => {
  addSystem('Garage', '1', '10.0.0.1');
  addModule('Garage', BUS_MODULE_RELAY, '2');
  addModule('Garage', BUS_MODULE_DIMMING, '3');
  bridge.sent();
  const page = open(Devices, {});
  const channel = (type: number, deviceId: number) => page.state.channels.find(other => other.apperanceType === type && other.deviceId === deviceId)!;
  const tell = (id: number, type: number, values: number[]) =>
    bridge.report('onSocket', byte2HexStr(BusFrame.make(busStatus.make({ id, type, values })))!);
  const orders = () => bridge.sent().map(([, frame]) => busControl.read(BusFrame.read(frame as number[])[0])?.values);

  page.toggle(channel(BUS_MODULE_RELAY, 0));
  expect(toast()).toBe('Device is offline');
  expect(bridge.sent()).toEqual([['startSocket', '10.0.0.1', 7000]]);
  bridge.report('onSocketSuccess', '10.0.0.1');
  expect(bridge.sent()).toEqual([['send', BusFrame.make(busStatusRequest.make({ id: 1 }))]]);

  tell(2, BUS_MODULE_RELAY, [1, 0, 0, 0, 0, 0, 0, 0]);
  tell(3, BUS_MODULE_DIMMING, [0, 82, 0, 0, 9, 9]);
  expect([channel(BUS_MODULE_RELAY, 0).onOff, channel(BUS_MODULE_DIMMING, 1)]).toMatchObject([true, { isLine: true, onOff: true, level: 32 }]);

  page.toggle(channel(BUS_MODULE_DIMMING, 0));
  // The gateway still reports the old state.
  tell(3, BUS_MODULE_DIMMING, [0, 82, 0, 0, 0, 0]);
  expect(channel(BUS_MODULE_DIMMING, 0)).toMatchObject({ onOff: true, level: 100 });
  jest.advanceTimersByTime(10);
  page.dim(channel(BUS_MODULE_DIMMING, 1), 40);
  page.toggle(channel(BUS_MODULE_RELAY, 0));
  expect(orders()).toEqual([[250, 255, 255, 255], [255, 100, 255, 255], [0, 255, 255, 255, 255, 255, 255, 255]]);

  bridge.report('onSocketFail', '10.0.0.1');
  expect(page.state.channels.some(({ isLine }) => isLine)).toBe(false);
  page.unmount();
  expect(bridge.sent()).toEqual([['closeSocket']]);
});

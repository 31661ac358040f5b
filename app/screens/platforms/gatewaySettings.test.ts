import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { gatewaySystem } from '../../commands/gatewaySystem';
import { gatewayUpgrade } from '../../commands/gatewayUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { pause } from '../../core/pause';
import type { DeviceRecord } from '../../core/types/cloud';
import { store } from '../../home/cloudHome.fixture';
import { cloudBroker } from '../../home/gateway/gatewayBroker';
import { clearGatewayScenes } from '../../home/scenes/AdvanceSceneUtil';
import { bridge, joinMesh, LAMP as GATEWAY, LAMP_BYTES as ADDRESS, unit } from '../../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../../mesh/devices/catalogue.fixture';
import { GatewayType } from '../../mesh/devices/gatewayTypes';
import { tellUnits } from '../../mesh/devices/units';
import { gatewayBroker, gatewayConnection, gatewayHome, gatewayModule } from '../../mesh/frames/gateways';
import { VENDOR_OP_WIFI_GATE_WAY } from '../../mesh/frames/operations';
import { setTransport, type Transport } from '../../mesh/transport/transport';
import { network } from '../../platform/network';
import { openSetting } from '../setting.fixture';
import { GateWayIPSetting } from './GateWayIPSetting/GateWayIPSetting';
import { GateWayMethodSetting } from './GateWayMethodSetting/GateWayMethodSetting';
import { GateWayMoreSetting } from './GateWayMoreSetting/GateWayMoreSetting';
import { GateWaySetting } from './GateWaySetting/GateWaySetting';

jest.mock('../../home/scenes/AdvanceSceneUtil', () => ({ ...jest.requireActual<object>('../../home/scenes/AdvanceSceneUtil'), clearGatewayScenes: jest.fn() }));

const {
  GATE_WAY_TYPE_LAN: LAN, GATE_WAY_TYPE_HOMEKIT: HOMEKIT, GATE_WAY_TYPE_WIFI: WIFI, GATE_WAY_TYPE_BRIDGE: BRIDGE,
  GATE_WAY_TYPE_BRIDGEWITHWIFIANDETHERNET: BOTH, GATE_WAY_TYPE_GWWITHWIFIANDETHERNET: CLOUD,
} = GatewayType;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.spyOn(network, 'wifiName').mockResolvedValue('Lakeside');
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const block = [192, 168, 1, 20, 192, 168, 1, 1, 255, 255, 255, 0];
const tell = (event: 'onIpCurrentGet' | 'onIpSettingGet', ip: number[], addr = ADDRESS) => bridge.report(event, { srcType: 2, addr, ip });
const asked = () => bridge.sent().filter(([name]) => name === 'getIpInfo').length;

test('a gateway is asked until it reports an address, and answers of other gateways are ignored', async () => {
  const { page, pass } = await openSetting(GateWaySetting, { gateWayType: LAN, isLine: true });
  page.focus();
  await pass(6000);
  expect(asked()).toBe(3);
  tell('onIpSettingGet', block, [1, 2, 3, 4, 5, 6]);
  tell('onIpCurrentGet', [...new Array<number>(12).fill(0), 3, 233, 1]);
  expect([page.state.given, page.state.current?.ipAddress, page.state.current?.port, page.state.methodType]).toEqual([undefined, '0.0.0.0', 1001, 1]);
  await pass(3000);
  expect(asked()).toBe(1);
  tell('onIpSettingGet', block, []);
  tell('onIpCurrentGet', [...block, 3, 233]);
  expect([page.state.given?.router, page.state.current?.ipAddress, page.state.methodType]).toEqual(['192.168.1.1', '192.168.1.20', 1]);
  await pass(30_000);
  expect(asked()).toBe(0);
});

test('a bridge that only knows Wi-Fi never shows as wired', async () => {
  const { page } = await openSetting(GateWaySetting, { gateWayType: BRIDGE, isLine: true });
  tell('onIpCurrentGet', [...block, 3, 233, 0]);
  expect(page.state.methodType).toBe(1);
  page.unmount();
});

test.each(['192.168.1.300', '192.168.1', ''])('the address "%s" is rejected for the home gateway of a bridge', async host => {
  const { page, toast } = await openSetting(GateWayMoreSetting, { gateWayType: BRIDGE, isLine: true });
  bridge.sent();
  page.typeHost(host);
  await page.saveHost();
  expect([bridge.sent(), toast()]).toEqual([[], 'Please enter IP address']);
  page.unmount();
});

test('a gateway that comes into reach is asked for its addresses, and its light shows as it is', async () => {
  const { page } = await openSetting(GateWaySetting, { gateWayType: LAN, isLine: false });
  page.focus();
  expect([page.state.isLine, asked()]).toEqual([false, 0]);
  joinMesh([unit({ controlId: GATEWAY, level: 60, onOff: false })]);
  tellUnits();
  expect([page.state.isLine, asked()]).toEqual([true, 1]);
  page.unmount();
  const more = await openSetting(GateWayMoreSetting, { gateWayType: HOMEKIT, isLine: true });
  const light = (onOff: boolean) => {
    joinMesh([unit({ controlId: GATEWAY, level: 60, onOff })]);
    tellUnits();
    return more.page.state.backlight;
  };
  expect([light(true), light(false)]).toEqual([60, 0]);
  more.page.unmount();
});

test('a dead gateway that hasn\'t confirmed its deletion can be deleted without it, but only while the phone is in the mesh', async () => {
  const { page } = await openSetting(GateWaySetting, { gateWayType: LAN, isLine: true });
  const attempts = [];
  for (const [JOIN_MESH, isListed] of [[0, false], [1, true], [1, false]]) {
    joinMesh(isListed ? [unit({ controlId: GATEWAY })] : []);
    Object.assign(AppGlobals, { JOIN_MESH });
    bridge.sent();
    await page.delete();
    attempts.push(bridge.sent().some(([name]) => name === 'deleteDevice'));
  }
  expect(attempts).toEqual([true, true, false]);
  page.unmount();
});

test('a gateway that comes online is asked for its module version and its connection', async () => {
  const { page, frames } = await openSetting(GateWaySetting, { gateWayType: CLOUD, isLine: false });
  page.focus();
  frames();
  joinMesh([unit({ controlId: GATEWAY })]);
  tellUnits();
  expect(frames()).toEqual(expect.arrayContaining([gatewayModule.get(), gatewayConnection.get()]));
  page.unmount();
});

test('the version of a module is requested until it answers, but only while the page is in front', async () => {
  const { page, pass, answer, frames } = await openSetting(GateWaySetting, { gateWayType: BRIDGE, isLine: true });
  const askedModule = () => frames().filter(frame => String(frame) === String(gatewayModule.get())).length;
  page.focus();
  await pass(10_000);
  expect(askedModule()).toBe(2);
  page.blur();
  await pass(60_000);
  expect(askedModule()).toBe(0);
  page.focus();
  await answer([15, 0x57, 0x40, 3, 2], ADDRESS, VENDOR_OP_WIFI_GATE_WAY);
  await pass(60_000);
  expect([page.state.version, askedModule()]).toEqual(['16471 3.2', 1]);
  page.unmount();
});

test('a bridge that misses the question is asked again which home gateway it looks for', async () => {
  const { page, pass, answer, frames } = await openSetting(GateWayMoreSetting, { gateWayType: BRIDGE, isLine: true });
  await pass(12_000);
  expect(frames()).toEqual([gatewayBroker.get(), gatewayBroker.get()]);
  await answer(gatewayBroker.answer({ host: '192.168.1.9', port: '1883' }), ADDRESS, VENDOR_OP_WIFI_GATE_WAY);
  await pass(60_000);
  expect([page.state.host, frames()]).toEqual(['192.168.1.9', []]);
  page.unmount();
});

test('a gateway that comes online while its page is open can be set there', async () => {
  const { page, toast } = await openSetting(GateWayMoreSetting, { gateWayType: HOMEKIT, isLine: false });
  joinMesh([]);
  expect([page.setBacklight(60), toast()]).toEqual([false, 'Device is offline']);
  joinMesh([unit({ controlId: GATEWAY })]);
  expect(page.setBacklight(60)).toBe(true);
  page.unmount();
});

test('newer firmware of a gateway is looked for once for each version that it reports', async () => {
  const { page } = await openSetting(GateWaySetting, { gateWayType: HOMEKIT, isLine: true, version: '61753 3.2' });
  const check = jest.spyOn(page.firmware, 'check').mockResolvedValue();
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = '3.9';
  joinMesh([unit({ version: '61753 3.3' })]);
  for (let report = 0; report < 2; report++) tellUnits();
  expect([check.mock.calls.length, page.firmware.device().version]).toEqual([1, '61753 3.3']);
  page.unmount();
});

test('the version of a gateway is read again when its page returns to the front, as it may have been upgraded', async () => {
  jest.spyOn(gatewayUpgrade, 'check').mockResolvedValue({ update: false, descriptions: [] });
  const info = jest.spyOn(gatewaySystem, 'info').mockResolvedValue({ version: '3.10', system: '22.04' });
  info.mockImplementationOnce(() => pause(500).then(() => ({ version: '3.9', system: '22.04' })));
  const { page, pass } = await openSetting(GateWaySetting, { gateWayType: HOMEKIT, isLine: true });
  tell('onIpCurrentGet', [...block, 3, 233]);
  page.blur();
  await pass(500);
  expect(page.state.version).toBe('3.9');
  page.focus();
  tell('onIpCurrentGet', [...block, 3, 233]);
  await pass();
  expect(page.state.version).toBe('3.10');
  page.unmount();
});

test('typed addresses stay when the gateway reports its own late', async () => {
  const { page, visited, pass, toast } = await openSetting(GateWayIPSetting, { gateWayType: BRIDGE, ipType: 1, methodType: 1 });
  page.change({ ipAddress: '192.168.1.30' });
  tell('onIpSettingGet', block);
  expect(page.state.value).toEqual({ ipType: 1, ipAddress: '192.168.1.30', router: '192.168.1.1', subnetMask: '255.255.255.0' });
  bridge.sent();
  void page.save();
  expect(bridge.sent()).toEqual([['setIpStatic', ADDRESS, [192, 168, 1, 30, ...block.slice(4)], 1]]);
  bridge.report('onIpSetStatus', { srcType: 2, addr: ADDRESS, status: 0 });
  await pass(4000);
  expect([bridge.sent().map(([name]) => name), visited]).toEqual([['vendorSend'], []]);
  await pass(1000);
  expect([toast(), visited]).toEqual(['Successful operation', ['back 2']]);
});

test('after new addresses, the user is asked to restart a LAN gateway', async () => {
  const { page, visited, pass } = await openSetting(GateWayIPSetting, { gateWayType: LAN, ipType: 0, methodType: 0 });
  void page.save();
  bridge.report('onIpSetStatus', { srcType: 2, addr: ADDRESS, status: 0 });
  await pass(6000);
  expect([page.isRestartWanted.get(), visited]).toEqual([true, []]);
});

/** A gateway that accepts everything. `heard` lists what it was sent, in words. */
function obedient({ answer }: { answer(data: number[], addr: number[], operation: number): Promise<void> }, broker?: object) {
  const heard: string[] = [];
  const names: Record<number, string> = { 0: 'Wi-Fi', 6: 'broker', 10: 'home', 24: 'connection' };
  const reply = (data: number[]) => answer(data, ADDRESS, VENDOR_OP_WIFI_GATE_WAY);
  return {
    heard,
    async act() {
      for (const [name, , , operation, frame] of bridge.sent() as [string, number[], number, number, number[]][]) {
        if (name !== 'vendorSend') {
          heard.push(name);
          bridge.report('onIpSetStatus', { srcType: 2, addr: ADDRESS, status: 0 });
        } else if (operation !== VENDOR_OP_WIFI_GATE_WAY) {
          heard.push('restart');
        } else if (frame[0] === 8) {
          if (broker) await reply(gatewayBroker.answer(broker as never));
        } else if (frame[0] === 12) {
          await reply(gatewayHome.answer({ homeUid: 'home' }));
        } else {
          heard.push(names[frame[0]]);
          await reply([frame[0] + 1, 0]);
        }
      }
    },
  };
}

test.each<[string, number, number, string]>([
  ['LAN gateway by cable', LAN, 0, 'home'],
  ['LAN gateway by Wi-Fi', LAN, 1, 'Wi-Fi home'],
  ['home gateway by cable', HOMEKIT, 0, 'home setIpDHCP getIpInfo'],
  ['home gateway by Wi-Fi', HOMEKIT, 1, 'Wi-Fi home setIpDHCP getIpInfo'],
  ['Wi-Fi gateway', WIFI, 1, 'broker Wi-Fi home'],
  ['bridge', BRIDGE, 1, 'Wi-Fi home restart'],
  ['bridge with a choice, by cable', BOTH, 0, 'home connection restart'],
  ['gateway with a choice, by Wi-Fi', CLOUD, 1, 'broker Wi-Fi home connection restart'],
])('a %s is sent all it needs for a new connection', async (_, gateWayType, networkType, told) => {
  const opened = await openSetting(GateWayMethodSetting, { gateWayType, methodType: networkType, ipType: 0, appId: 16471, key: 'GateWaySetting' });
  const { page, pass, visited } = opened;
  const gateway = obedient(opened, { host: 'elsewhere', port: '1444' });
  page.change({ password: 'secret' });
  void page.save();
  for (let turn = 0; turn < 8; turn++) {
    await gateway.act();
    await pass(1000);
  }
  expect([gateway.heard.join(' '), visited]).toEqual([told, ['back 2']]);
});

test.each<[string, Transport, string, boolean, number]>([
  ['the home gateway on the LAN', 'lan', GATEWAY, true, 0],
  ['the home gateway on the LAN, which refuses', 'lan', GATEWAY, false, 1],
  ['another gateway', 'lan', '11:22:33:44:55:66', false, 0],
  ['the home gateway on the mesh', 'bluetooth', GATEWAY, false, 0],
])('unconfirmed addresses count as saved only if the gateway itself carries the frames: %s', async (_, transport, HOMEKIT_BTADDR, isTaken, status) => {
  const { page, pass, visited } = await openSetting(GateWayIPSetting, { gateWayType: HOMEKIT, ipType: 0, methodType: 0 }, { HOMEKIT_BTADDR });
  setTransport(transport);
  void page.save();
  if (status) bridge.report('onIpSetStatus', { srcType: 2, addr: ADDRESS, status });
  await pass(11_000);
  setTransport('bluetooth');
  expect(visited).toEqual(isTaken ? ['back 2'] : []);
});

test('a missing Wi-Fi password or an invalid address is not sent to a gateway', async () => {
  const { page, toast } = await openSetting(GateWayMethodSetting, { gateWayType: HOMEKIT, methodType: 1, ipType: 1, ipAddress: '192.168.1.300', router: '192.168.1.1', subnetMask: '255.255.255.0' });
  bridge.sent();
  await page.save();
  expect([toast(), page.state.value.ssid]).toEqual(['Please input Wi-Fi password', 'Lakeside']);
  page.change({ password: 'secret' });
  await page.save();
  expect([toast(), bridge.sent()]).toEqual(['Please enter IP address', []]);
});

test('a Wi-Fi name and connection that the user has entered stay until the phone joins another Wi-Fi', async () => {
  const onChange = jest.spyOn(network, 'onChange').mockReturnValue(() => {});
  const { page, pass } = await openSetting(GateWayMethodSetting, { gateWayType: LAN, methodType: 1 });
  const report = async (type: string) => {
    onChange.mock.calls[0][0]({ type, isConnected: true });
    await pass();
    return [page.state.value.networkType, page.state.value.ssid];
  };
  page.change({ ssid: 'Garden' });
  expect(await report('WIFI')).toEqual([1, 'Garden']);
  expect(await report('CELLULAR')).toEqual([0, 'Garden']);
  expect(await report('WIFI')).toEqual([1, 'Garden']);
  expect(await report('CELLULAR')).toEqual([0, 'Garden']);
  page.change({ networkType: 1 });
  expect(await report('CELLULAR')).toEqual([1, 'Garden']);
  expect(await report('WIFI')).toEqual([1, 'Garden']);
  jest.mocked(network.wifiName).mockResolvedValue('Lakeside 2.4');
  expect(await report('WIFI')).toEqual([1, 'Lakeside 2.4']);
  page.unmount();
});

test.each([
  ['knows the address of the cloud is not sent it again', cloudBroker, ['Wi-Fi', 'home']],
  ['doesn\'t report the address of the cloud is sent it', undefined, ['broker', 'Wi-Fi', 'home']],
])('a Wi-Fi gateway that %s', async (_, broker, told) => {
  const opened = await openSetting(GateWayMethodSetting, { gateWayType: WIFI, methodType: 1 });
  const gateway = obedient(opened, broker);
  opened.page.change({ password: 'secret' });
  void opened.page.save();
  for (let turn = 0; turn < 8; turn++) {
    await gateway.act();
    await opened.pass(1000);
  }
  expect(gateway.heard).toEqual(told);
});

test.each<[string, number, boolean, string[]]>([
  ['a LAN gateway leaves the scenes of the home alone', LAN, false, ['setIpDHCP', 'vendorSend', 'deleteDevice']],
  ['the home gateway leaves once its scenes are cleared', HOMEKIT, true, ['setIpDHCP', 'vendorSend', 'deleteDevice']],
  ['the home gateway stays if its scenes can\'t be cleared', HOMEKIT, false, []],
])('resetting a gateway: %s', async (_, gateWayType, clears, told) => {
  jest.mocked(clearGatewayScenes).mockClear().mockResolvedValue(clears);
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  const { page, pass, toast } = await openSetting(GateWayMoreSetting, { gateWayType, isLine: true });
  bridge.sent();
  await page.reset();
  await pass();
  const sent = bridge.sent().map(([name]) => name).filter(name => told.includes(String(name)) || name === 'deleteDevice');
  expect([sent, jest.mocked(clearGatewayScenes).mock.calls.length, toast()]).toEqual([told, gateWayType === HOMEKIT ? 1 : 0, told.length ? undefined : 'Operation failed']);
});

test('a gateway that is too old to update itself is not asked about it for ever', async () => {
  jest.spyOn(gatewaySystem, 'info').mockResolvedValue({ version: '3.1', system: '20.04.6', appId: 65535 });
  jest.spyOn(gatewaySystem, 'isInstalling').mockResolvedValue(false);
  const asked = jest.spyOn(gatewaySystem, 'automaticUpdates').mockResolvedValue(undefined);
  const { page, pass } = await openSetting(GateWayMoreSetting, { gateWayType: HOMEKIT, isLine: true });
  await pass(60_000);
  expect(asked.mock.calls.length).toBeLessThan(5);
  page.unmount();
});

test('the reset of a gateway in another area leaves the scenes of the home alone', async () => {
  const serving = 'AA:AA:AA:AA:AA:AA';
  useProducts(product(48, AppGlobals.APPEARANCE_NETWORK_DEVICE, [], { gatewayType: 'homekit' }));
  store('homeDevice', { devices: [{ bdAddr: serving, pid: 48, cid: COMPANY }] as DeviceRecord[] }, 'home');
  jest.mocked(clearGatewayScenes).mockClear();
  const { page } = await openSetting(GateWayMoreSetting, { gateWayType: HOMEKIT, isLine: true }, { HOMEKIT_BTADDR: serving });
  await page.reset();
  expect([page.isHomeGateway, jest.mocked(clearGatewayScenes).mock.calls.length]).toEqual([false, 0]);
  AppGlobals.HOMEKIT_BTADDR = '';
});

test('a gateway that doesn\'t leave the mesh is bound to its home again', async () => {
  const { page, pass } = await openSetting(GateWaySetting, { gateWayType: LAN, isLine: true });
  bridge.sent();
  await page.delete();
  await pass(6000);
  const homes = bridge.sent().flatMap(([name, , , , frame]) => (name === 'vendorSend' ? [gatewayHome.readSet(frame as number[])?.homeUid] : []));
  expect(homes).toEqual(['', 'home']);
});

test('the connection of a home gateway can be changed only once its fixed address is known', async () => {
  const { page, visited } = await openSetting(GateWaySetting, { gateWayType: HOMEKIT, isLine: true });
  page.openMethod();
  expect(visited).toEqual([]);
  tell('onIpSettingGet', block);
  page.openMethod();
  expect(visited).toEqual([expect.stringContaining('GateWayMethodSetting')]);
});

test('only users who may change the home can upgrade the firmware of its gateway', async () => {
  const { page, visited } = await openSetting(GateWayMoreSetting, { gateWayType: HOMEKIT, isLine: true, version: '3.9' }, { AUTHORITY: 'user' });
  page.openSystemFirmware();
  expect(visited).toEqual([]);
  AppGlobals.AUTHORITY = 'manage';
  page.openSystemFirmware();
  expect(visited).toEqual(['Firmware']);
});

test.each([
  ['somebody else deletes it, with a message', 'back 1', 'Somebody else has deleted it'],
  ['the person deletes it', 'back', undefined],
])('the page of a gateway closes when %s', async (who, way, text) => {
  const { page, visited, toast } = await openSetting(GateWaySetting, { gateWayType: LAN, isLine: true });
  page.focus();
  if (who.startsWith('the person')) await page.delete();
  events.emit('delete_device', 'AA:AA:AA:AA:AA:AA');
  events.emit('delete_device', GATEWAY);
  expect([visited, toast(), AppGlobals.UUID]).toEqual([[way], text, 'home']);
});

test.each([
  ['addresses', GateWayIPSetting],
  ['connection', GateWayMethodSetting],
])('the page for the %s of a gateway closes when another user deletes the gateway', async (_, Page) => {
  const { page, visited } = await openSetting<GateWayIPSetting | GateWayMethodSetting, object>(Page as never, { ipType: 0, methodType: 0 });
  page.focus();
  events.emit('delete_device', GATEWAY);
  expect(visited).toEqual(['back 1']);
});

test('both pages of a gateway close after a reset', async () => {
  const { page, visited, toast } = await openSetting(GateWayMoreSetting, { gateWayType: LAN, isLine: true });
  page.focus();
  await page.reset();
  events.emit('delete_device', GATEWAY);
  expect([visited, toast()]).toEqual([['back 2'], undefined]);
});

import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { gatewayUpgrade } from '../../../commands/gatewayUpgrade';
import { AppGlobals } from '../../../core/AppGlobals';
import { builtInCatalogue } from '../../../core/catalogue';
import { feedback, hideToast } from '../../../core/feedback';
import { Screen } from '../../../core/Screen';
import { bridge, joinMesh, LAMP as GATEWAY, LAMP_BYTES as ADDRESS } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { recordingNavigator } from '../../screen.fixture';
import { BridgeMethod } from './BridgeMethod';
import { GatewaySystemMethod } from './GatewaySystemMethod';
import { GatewayUpgrade } from './GatewayUpgrade';
import type { FirmwareUpgradeParams, Runner } from './UpgradeMethod';

const cid = 32771;
const LAMP_PID = 9;
const BATTERY_PANEL = 11;
const GATEWAY_PID = 48;
const BRIDGE_PID = 125;

/** Records what the user would see. */
class FakeRunner extends Screen<object, FirmwareUpgradeParams> implements Runner {
  state = {};
  canStart = true;
  percent = -1;
  readonly seen: string[] = [];
  progress = (percent: number) => void (this.percent = percent);
  fail = () => void this.seen.push('failed');
  complete = () => void this.seen.push('completed');
  notice = (text: string) => void this.seen.push(text);
  close = () => void this.seen.push('closed');
}

const runners: FakeRunner[] = [];

function run(params: Partial<FirmwareUpgradeParams>) {
  const navigator = recordingNavigator();
  const runner = new FakeRunner({ btAddr: GATEWAY, cid, appId: 0, uri: 'http://images/1.bin', uris: ['a', 'b'], ...params } as FirmwareUpgradeParams, navigator);
  runner.mount();
  runners.push(runner);
  return { runner, visited: navigator.visited };
}

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const toast = () => feedback.get().toast?.text;
const BUSY = 'The device firmware is currently being upgraded in the network, please try again later!';

beforeEach(() => {
  jest.useFakeTimers();
  loadProducts(builtInCatalogue());
  joinMesh([]);
  hideToast();
  Object.assign(AdvanceSceneConstants, { HOMEKIT_GATEWAY_BTADDR: GATEWAY, HOMEKIT_GATEWAY_VERSION: '3.9' });
});
afterEach(() => {
  for (const runner of runners.splice(0)) runner.unmount();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const later = <Answer>(ms: number, answer: Answer) => new Promise<Answer>(resolve => void setTimeout(() => resolve(answer), ms));

describe('the home gateway\'s own firmware', () => {
  const begin = (isReady: () => Promise<boolean>, hasBegun = () => later(0, true)) => {
    jest.spyOn(gatewayUpgrade, 'isReady').mockImplementation(isReady);
    const install = jest.spyOn(gatewayUpgrade, 'install').mockImplementation(hasBegun);
    const running = run({ pid: GATEWAY_PID });
    new GatewaySystemMethod(running.runner).start();
    return { ...running, install };
  };

  test('is taken to be installed after a hundred steps', async () => {
    const { runner } = begin(() => later(10, true));
    expect(runner.percent).toBe(0);
    await pass(45_100);
    expect([runner.percent, runner.seen]).toEqual([45, []]);
    await pass(56_000);
    expect([runner.percent, runner.seen]).toEqual([100, ['completed', 'gate_way_upgrade_tips1']]);
  });

  test('is installed once the gateway is back and has no update left', async () => {
    const check = jest.spyOn(gatewayUpgrade, 'check').mockResolvedValueOnce(undefined).mockResolvedValue({ update: false, descriptions: [] });
    const { runner } = begin(() => later(0, true));
    const tell = (addr: number[], ip: number[]) => bridge.report('onIpCurrentGet', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, ip: [...ip, 7, 91] });
    await pass(5000);
    tell(ADDRESS, [0, 0, 0, 0]);
    tell([1, 2, 3, 4, 5, 6], [10, 0, 0, 5]);
    await pass(5000);
    expect(check).not.toHaveBeenCalled();
    tell(ADDRESS, [10, 0, 0, 5]);
    await pass(5500);
    expect([runner.seen, check.mock.calls.length]).toEqual([['completed', 'gate_way_upgrade_tips1'], 2]);
    await pass(200_000);
    expect(runner.seen).toHaveLength(2);
  });

  test.each([['is busy', 10, false], ['is silent', 3100, true]])('is not installed while the gateway %s', async (_, ms, isReady) => {
    const { runner, visited, install } = begin(() => later(ms, isReady));
    await pass(Math.min(ms, 3000));
    expect([toast(), visited, runner.seen]).toEqual([BUSY, ['back'], []]);
    await pass(5000);
    expect(install).not.toHaveBeenCalled();
  });

  test('has failed when the gateway refuses it, or never says that it has begun', async () => {
    const { runner } = begin(() => later(0, true), () => later(10_000, false));
    await pass(120_000);
    expect([runner.seen, runner.percent]).toEqual([['failed'], 9]);
  });

  test('is not installed if the user has already left', async () => {
    const { runner, install } = begin(() => later(100, true));
    runner.unmount();
    await pass(1000);
    expect(install).not.toHaveBeenCalled();
  });
});

test('a bridge is sent the address of its firmware, unless it is offline', () => {
  const { runner } = run({ pid: BRIDGE_PID });
  new BridgeMethod(runner).start();
  expect(bridge.sent()).toEqual([['vendorSend', ADDRESS, 0, 12, [16, ...Buffer.from('http://images/1.bin')]]]);
  expect(runner.seen).toEqual(['bridge_upgrade_tips1']);

  AppGlobals.ALL_DEVICES = [];
  new BridgeMethod(runner).start();
  expect([bridge.sent(), runner.seen.length, toast()]).toEqual([[], 1, 'Device is offline']);
});

describe('devices that the home gateway upgrades', () => {
  const others = () => bridge.report('onChannelDataReceived', { channel: 253 });
  const drive = (params: Partial<FirmwareUpgradeParams> = {}) => {
    const { runner } = run({ pid: LAMP_PID, appId: 61901, ...params });
    const driven = new GatewayUpgrade(runner);
    return { runner, driven, shown: () => [driven.isOn.get(), driven.isUpgradeRunning.get(), driven.percent.get()] };
  };
  const progress = (...answers: (number[] | undefined)[]) => {
    const asked = jest.spyOn(gatewayUpgrade, 'devicesProgress').mockResolvedValue([]);
    for (const answer of answers) asked.mockResolvedValueOnce(answer);
    return asked;
  };

  test.each<[string, Partial<FirmwareUpgradeParams>, boolean]>([
    ['a lamp', {}, true],
    ['a controller', { isMcu: true }, false],
    ['a battery panel', { pid: BATTERY_PANEL }, false],
    ['a bridge', { pid: BRIDGE_PID }, false],
    ['a gateway', { pid: GATEWAY_PID }, false],
  ])('have a switch only on the page of some products: %s', (_, params, isOffered) => {
    expect(drive(params).driven.isOffered).toBe(isOffered);
    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
    expect(drive(params).driven.isOffered).toBe(false);
  });

  test('show their progress to the end, despite a lost answer', async () => {
    const start = jest.spyOn(gatewayUpgrade, 'startDevices').mockResolvedValue(true);
    progress([0, 0], undefined, [100, 40], [100, 100]);
    const { runner, driven, shown } = drive();
    void driven.start();
    await pass(4000);
    expect([start.mock.calls, shown(), runner.seen]).toEqual([[[['a', 'b']]], [true, true, 40], []]);
    await pass(2000);
    expect(runner.seen).toEqual(['closed']);
  });

  test('are not followed if the gateway doesn\'t start the upgrade', async () => {
    jest.spyOn(gatewayUpgrade, 'startDevices').mockResolvedValue(false);
    const asked = progress();
    const { driven, shown } = drive();
    await driven.start();
    expect([shown(), toast(), asked.mock.calls]).toEqual([[true, false, 0], 'Operation failed', []]);
  });

  test('stop when switched off, even if an older progress report arrives late', async () => {
    jest.spyOn(gatewayUpgrade, 'startDevices').mockResolvedValue(true);
    jest.spyOn(gatewayUpgrade, 'stopDevices').mockImplementation(() => later(100, true));
    const { driven, shown } = drive();
    jest.spyOn(gatewayUpgrade, 'devicesProgress').mockImplementationOnce(() => later(50, [20])).mockResolvedValue([]);
    await driven.start();
    await pass(10);
    void driven.toggle();
    await pass(10_000);
    expect(shown()).toEqual([false, false, 0]);
  });

  test('can\'t be upgraded while another phone does it, except by pages with a transport of their own', async () => {
    const asked = progress([30], [60]);
    const lamp = drive();
    const withoutSwitch = drive({ pid: BRIDGE_PID });
    const panel = drive({ pid: BATTERY_PANEL });
    const busy = drive();
    busy.runner.canStart = false;
    others();
    others();
    await pass(1000);
    expect([lamp.shown(), withoutSwitch.shown(), asked.mock.calls.length]).toEqual([[true, true, 30], [false, true, 60], 2]);
    expect([panel.shown(), busy.shown()]).toEqual([[false, false, 0], [false, false, 0]]);

    AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
    const withoutGateway = drive();
    others();
    expect(withoutGateway.shown()).toEqual([false, true, 0]);
    // The end of the other upgrades isn't reported.
    await pass(60_000);
    expect(withoutGateway.shown()).toEqual([false, false, 0]);
  });

  test('start even if the gateway answers with an empty body', async () => {
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
    jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response(''));
    expect(await gatewayUpgrade.startDevices(['a'])).toBe(true);
  });
});

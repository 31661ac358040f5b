import { lakeside } from '../../../../sim/data/homes';
import type { DeviceState } from '../../../../sim/mesh/state';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback } from '../../../core/feedback';
import type { DeviceRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { settled } from '../../../home/cloudHome.fixture';
import { cloudBroker } from '../../../home/gateway/gatewayBroker';
import { openHome, until, type OpenedHome } from '../../../home/hub/home.fixture';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { isOnLan, setTransport } from '../../../mesh/transport/transport';
import { canAdd, homeGateways } from './gateways';
import { OtherPlatform } from './OtherPlatform';
import { sectionsOf } from './tiles';

const cid = 32771;
const [LAN, HOMEKIT, WIFI, BRIDGE, BOTH_NETWORKS] = [36, 48, 100, 125, 158];
const NEW = 'C8:2B:00:00:00:71';

let at: OpenedHome;
let page: OtherPlatform;
afterEach(async () => {
  page?.unmount();
  await at?.close();
});

const withoutGateway = { ...lakeside, meshes: lakeside.meshes.map(mesh => ({ ...mesh, devices: mesh.devices.filter(({ model }) => model !== 'gateway') })) };

/** Opens the page in a home without a gateway, with a new one nearby. */
async function open(changed: Partial<DeviceState>) {
  at = await openHome(undefined, { homes: [withoutGateway] });
  await until(() => at.running.installation.log.some(({ what }) => what === 'storagePingCheck'));
  const gateway = at.running.world.unpack({ btAddr: NEW, name: '', model: 'gateway', room: 0, groups: [] }, changed);
  page = new OtherPlatform({}, at.page.navigation);
  page.mount();
  page.focus();
  return gateway;
}

async function choose(): Promise<void> {
  await page.addGateway();
  await until(() => page.adding.scan.state.get().found.length === 1);
  page.adding.scan.choose(NEW);
  page.adding.confirm();
}

const records = () => {
  const { devices, units, gateways } = at.running.cloud.home('lakeside')!;
  return [devices, units, gateways].map(list => list.filter(({ bdAddr }) => bdAddr === NEW).length);
};
const atWork = () => [AppGlobals.ADD_SINGLE_BTADDR, PingUtil.IS_PING_SINGLE, AppGlobals.IS_SCAN_DEVICE];

test.each([['lan', LAN], ['homekit', HOMEKIT], ['wifi', WIFI], ['homekit', BOTH_NETWORKS]] as const)(
  'a new gateway (%s, %d) serves the home, and the server has it', async (kind, pid) => {
    const gateway = await open({ pid });
    await choose();
    await until(() => !!page.state.gateways[kind]?.isLine && page.adding.state.get().step === undefined && records().every(count => count === 1) && !AppGlobals.ADD_SINGLE_BTADDR);
    await settled();
    expect([records(), atWork(), gateway.state.settings.home]).toEqual([[1, 1, 1], ['', false, false], { homeUid: 'lakeside' }]);
    expect(!!gateway.state.settings.key).toBe(kind === 'homekit');
    if (pid === BOTH_NETWORKS) await until(() => JSON.stringify(gateway.state.settings.broker) === JSON.stringify(cloudBroker));
  },
);

test('a failure to add a gateway is reported, and leaving the page during a search ends it', async () => {
  const gateway = await open({});
  gateway.isOffline = true;
  await choose();
  await until(() => at.toasts.includes('Add failed, please try again'));
  expect([records(), atWork()]).toEqual([[0, 0, 0], ['', false, false]]);
  await page.addGateway();
  expect(AppGlobals.IS_SCAN_DEVICE).toBe(true);
  page.unmount();
  expect(atWork()).toEqual(['', false, false]);
});

test('leaving the page while a new gateway is being identified ends the wait', async () => {
  await open({});
  await choose();
  events.emit('add_single_device', NEW);
  // While the home is reached through the LAN, the phone uses its own Bluetooth only for the new device.
  setTransport('bluetoothBesideLan');
  expect(feedback.get().busy).toBeDefined();
  page.unmount();
  expect([feedback.get().busy, atWork(), isOnLan()]).toEqual([undefined, ['', false, false], true]);
});

const known = (pid: number, bdAddr = 'server') => ({ bdAddr, pid, cid, version: '1 1.0' }) as DeviceRecord;
const heard = (pid: number, controlId = 'mesh') => ({ controlId, pid, cid, version: '1 2.0' }) as DeviceUnitRecord;

test('a gateway that only the server knows is offline, and each has its own version', () => {
  const { lan, homekit, wifi } = homeGateways([heard(HOMEKIT), heard(BRIDGE)], [known(HOMEKIT), known(LAN), known(WIFI, 'other')]);
  expect([lan, homekit, wifi]).toEqual([
    { btAddr: 'server', isLine: false, gateWayType: 0, version: '1 1.0' },
    { btAddr: 'mesh', isLine: true, gateWayType: 1, version: '1 2.0' },
    { btAddr: 'other', isLine: false, gateWayType: 2, version: '1 1.0' },
  ]);
});

test('of two gateways that lead to the cloud the page shows the one that serves the home, also while it is offline', () => {
  const shown = (serving: string) => homeGateways([heard(HOMEKIT, 'first'), heard(HOMEKIT, 'second')], [known(HOMEKIT, 'third')], serving).homekit;
  expect(['first', 'third', ''].map(serving => [shown(serving)?.btAddr, shown(serving)?.isLine])).toEqual([['first', true], ['third', false], ['second', true]]);
});

test.each<[string, number[], number[]]>([
  ['no gateway', [], [LAN, HOMEKIT, WIFI, BOTH_NETWORKS]],
  ['a LAN gateway', [LAN], [HOMEKIT, WIFI, BOTH_NETWORKS]],
  ['a home gateway', [HOMEKIT], [LAN, BOTH_NETWORKS]],
])('a home with %s can get the other kinds of gateway', (_, has, offered) => {
  const gateways = homeGateways(has.map(pid => heard(pid)), []);
  expect([LAN, HOMEKIT, WIFI, BRIDGE, BOTH_NETWORKS, 37].filter(pid => canAdd(pid, cid, gateways))).toEqual(offered);
});

test('a downloaded theme has tiles of its own', () => {
  const tiles = (isOwnTheme: boolean) => {
    AppGlobals.IS_THEME_IMAGE_LOCAL = isOwnTheme;
    const shown = { state: { gateways: homeGateways([heard(HOMEKIT), heard(WIFI)], []) } } as OtherPlatform;
    return sectionsOf(shown).map(section => section.tiles.map(({ name }) => name).join(' '));
  };
  expect([tiles(false), tiles(true)]).toEqual([
    ['gateway add_gateway', 'tian_mao_speaker home_kite xiaomi_speaker xiaodu huawei_hi_link', 'bus_system air_system new_air_system'],
    ['gateway gateway', 'home_kite xiaomi_speaker xiaodu', 'bus_system air_system system_paldrix brisell_for_music other_platform_modules'],
  ]);
});

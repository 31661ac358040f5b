import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import * as gateway from '../../../cloud/askGateway';
import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../../core/AppGlobals';
import { feedback, hideToast } from '../../../core/feedback';
import { readHome, writeHome } from '../../../core/homeDocuments';
import type { HomeAirSystem } from '../../../core/types/home';
import { recordingNavigator } from '../../screen.fixture';
import { AirGateWaySetting } from './AirGateWaySetting';

const record = (name: string, type: string, systemType = 'air'): HomeAirSystem => ({ uid: name, index: -1, type, systemType, name, gatewayIp: '10.0.0.1', port: '502' });
const [ground, floor1, old, fresh] = [record('Ground', 'system2'), record('Floor 1', 'system2'), record('Old', 'system1'), record('Fresh', 'system1', 'newAir')];
const entry = (name: string, ip = '10.0.0.1') => ({ name, ip, port: '502' });

/** What has been asked of the server and of the home gateway, in order. */
let asked: string[];
let refuses: string[];
let told: { ip: string; port: string };
let list: { name: string }[];
let navigator: ReturnType<typeof recordingNavigator>;

const ask = (what: string) => {
  asked.push(what);
  return !refuses.includes(what.split(' ')[0]);
};

beforeEach(() => {
  [asked, refuses, told, list, navigator] = [[], [], { ip: '10.0.0.1', port: '502' }, [entry('Ground'), entry('Floor 1')], recordingNavigator()];
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', HOMEKIT_IP: '192.168.1.2' });
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = '3.9';
  writeHome('homeAirSystem', { airSystems: [ground, floor1, old, fresh] });
  hideToast();
  for (const name of ['airSystemCreate', 'airSystemUpdate', 'airSystemDelete', 'airSystem2Create', 'airSystem2Update', 'airSystem2Delete'] as const) {
    jest.spyOn(HomeApiV5Table, name).mockImplementation((async (...sent: object[]) => {
      const { name: key, systemType } = Object.assign({}, ...sent) as Partial<HomeAirSystem>;
      return ask([name, key, systemType].filter(Boolean).join(' ')) ? { uid: 'new' } : { error: 'The home is locked' };
    }) as never);
  }
  jest.spyOn(AirSystemService, 'deleteSystemDevices').mockImplementation(async type => void ask(`units ${type}`));
  jest.spyOn(AirSystemService, 'deleteUnitsBehind').mockImplementation(async name => void ask(`units behind ${name}`));
  jest.spyOn(gateway, 'askGateway').mockImplementation(async (_, body) => {
    if (body) ask('names');
    return { success: true, ...told, status: true, devices: structuredClone(list) } as never;
  });
  jest.spyOn(gateway, 'tellGateway').mockImplementation(async (_, body) => {
    const { devices, ip } = body as { devices?: typeof list; ip?: string };
    if (!ask(devices ? `gateways ${devices.map(({ name }) => name).join()}` : `address ${ip}`)) return false;
    if (devices) list = devices;
    return true;
  });
});

async function open(item: HomeAirSystem | undefined, systemType = 'air'): Promise<AirGateWaySetting> {
  const page = new AirGateWaySetting({ item, systemType }, navigator);
  page.mount();
  await new Promise(setImmediate);
  return page;
}
const seen = () => [feedback.get().toast?.text, navigator.visited];

test('a new gateway gets to the server and to the home gateway, however often it takes', async () => {
  const page = await open(undefined);
  page.setState({ ...entry('Floor 1'), port: '' });
  await page.done();
  expect(seen()).toEqual(['Please enter the port number', []]);
  page.setState({ port: '502' });
  await page.done();
  expect([seen(), asked]).toEqual([['The system name already exists, please re-enter', []], []]);

  page.setState({ name: 'Floor 2 ', ip: 'air.lan' });
  refuses = ['airSystem2Create'];
  await page.done();
  expect(seen()).toEqual(['The home is locked', []]);
  refuses = ['gateways'];
  await page.done();
  expect([seen(), page.isNameFixed]).toEqual([['Operation failed', []], true]);
  refuses = [];
  await page.done();
  expect(seen()).toEqual(['Successful operation', ['back', 'AirSystem']]);
  const gateways = 'gateways Ground,Floor 1,Floor 2';
  expect(asked).toEqual(['airSystem2Create Floor 2 iracc', 'airSystem2Create Floor 2 iracc', gateways, 'airSystem2Update Floor 2', gateways]);
  expect(list).toEqual([entry('Ground'), entry('Floor 1'), entry('Floor 2', 'air.lan')]);
});

test.each([
  ['one of several', ground, ['airSystem2Delete Ground', 'gateways Floor 1']],
  ['one that the server no longer has, with its units', { ...ground, uid: '' }, ['airSystem2Delete Ground', 'gateways Floor 1', 'units behind Ground']],
  ['the only one of its generation, with its units', old, ['airSystemDelete', 'units air', 'address ']],
  ['fresh air, which the home gateway does not know', fresh, ['airSystemDelete', 'units newAir']],
])('an air gateway is deleted wherever it is stored: %s', async (_, item, steps) => {
  await (await open(item, item.systemType)).delete();
  expect([asked, seen()]).toEqual([steps, ['Successful operation', ['back']]]);
  expect(readHome('homeAirSystem')?.airSystems).toEqual([ground, floor1, old, fresh].filter(other => other !== item));
});

test('an air gateway can\'t be deleted while the home gateway doesn\'t answer', async () => {
  const page = await open(ground);
  jest.mocked(gateway.askGateway).mockResolvedValue(undefined);
  await page.delete();
  expect([asked, seen()]).toEqual([[], ['Operation failed', []]]);
  AppGlobals.HOMEKIT_IP = '';
  await page.delete();
  expect([asked, seen()]).toEqual([['airSystem2Delete Ground'], ['Successful operation', ['back']]]);
});

test('an air gateway stays if the server refuses to delete it, unless it is already gone there', async () => {
  const left = (airSystems: HomeAirSystem[]) => {
    jest.spyOn(AirSystemService, 'getAllDevices').mockResolvedValue({ airSystems: [] });
    jest.spyOn(AirSystemService, 'getAllSystem2').mockResolvedValue({ airSystems } as never);
    jest.spyOn(AirSystemService, 'getAllDevicesNew').mockResolvedValue({ airSystemDevices: [] });
  };
  refuses = ['airSystem2Delete'];
  const page = await open(ground);
  left([ground, floor1]);
  await page.delete();
  expect([list.length, seen()]).toEqual([2, ['The home is locked', []]]);
  left([floor1]);
  await page.delete();
  expect([list, seen()]).toEqual([[entry('Floor 1')], ['Successful operation', ['back']]]);
});

test('a gateway that only the home gateway knows gets a record with its new address', async () => {
  writeHome('homeAirSystem', { airSystems: [ground] });
  const page = await open({ ...floor1, uid: '' });
  page.setState({ ip: '10.0.0.3' });
  expect(page.isNameFixed).toBe(true);
  await page.done();
  expect([asked, list, seen()]).toEqual([
    ['airSystem2Create Floor 1 iracc', 'gateways Ground,Floor 1'], [entry('Ground'), entry('Floor 1', '10.0.0.3')], ['Successful operation', ['back']],
  ]);
});

test('the home gateway is sent the address of a first-generation air gateway only if it has none', async () => {
  const done = async () => {
    asked = [];
    const page = await open(old);
    await page.done();
    return [page.state.ip, ...asked];
  };
  expect(await done()).toEqual(['10.0.0.1', 'airSystemUpdate Old']);
  told = { ip: '10.0.0.7', port: '502' };
  expect(await done()).toEqual(['10.0.0.7', 'airSystemUpdate Old']);
  // The home gateway didn't answer when the air gateway was added.
  told = { ip: '', port: '' };
  expect(await done()).toEqual(['10.0.0.1', 'airSystemUpdate Old', 'address 10.0.0.1']);
});

test('a fresh-air gateway is stored on the server only; an older home gateway gets just an address', async () => {
  const page = await open(undefined, 'newAir');
  page.setState(entry('Attic'));
  await page.done();
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = '3.8';
  const other = await open(undefined);
  other.setState(entry('Attic'));
  await other.done();
  expect(asked).toEqual(['airSystemCreate Attic newAir', 'airSystemCreate Attic air', 'names', 'address 10.0.0.1']);
});

test('a late answer of the home gateway keeps typed text, and a member without rights saves nothing', async () => {
  told = { ip: '10.0.0.7', port: '503' };
  const page = new AirGateWaySetting({ item: old, systemType: 'air' }, navigator);
  page.mount();
  page.setState({ ip: '10.0.0.8' });
  await new Promise(setImmediate);
  expect(page.state).toMatchObject({ ip: '10.0.0.8', port: '503', isOnline: true });
  AppGlobals.AUTHORITY = 'user';
  await page.done();
  await page.delete();
  expect([asked, navigator.visited]).toEqual([[], []]);
});

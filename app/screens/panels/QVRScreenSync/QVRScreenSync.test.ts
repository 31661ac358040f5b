import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import type { GroupRecord, SceneRecord } from '../../../core/types/cloud';
import { settled, store, type CloudHomeFixture } from '../../../home/cloudHome.fixture';
import { bridge } from '../../../mesh/control/fakeMesh';
import { VENDOR_OP_LUMENO } from '../../../mesh/frames/operations';
import { type ScreenEntry, ScreenKind, ScreenRoomFrame, ScreenTarget } from '../../../mesh/frames/screenRoom';
import { openJoinedHome } from '../../choice/home.fixture';
import { rowsIn } from '../../choice/rooms';
import { recordingNavigator } from '../../screen.fixture';
import { QVRHomeSceneSetting } from '../QVRHomeSceneSetting';
import { QVRScreenSync } from '.';

let fixture: CloudHomeFixture;
const navigator = recordingNavigator();
const address = (name: string) => fixture.home.units.find(unit => unit.name === name)!.bdAddr;
const scene = (sceneId: number, name: string, groupId: number) => ({ sceneId, name, groupId, icon: 4, items: [] as unknown }) as SceneRecord;

beforeEach(async () => {
  fixture = await openJoinedHome();
  AppGlobals.ALL_DEVICES = [{ btAddrStr: address('Hallway screen') }] as typeof AppGlobals.ALL_DEVICES;
  navigator.visited.splice(0);
  hideToast();
  store('homeScene', { scenes: [scene(1, 'Evening', 0), scene(2, 'Reading', 3), scene(3, 'Sleep', 3), scene(4, 'Dinner', 2), scene(256, 'All on', 0), scene(300, 'Late', 0)] });
});
afterEach(() => fixture.close());

/** Reports these frames from the panel. */
async function tell(...frames: number[][]): Promise<void> {
  const addr = address('Hallway screen').split(':').reverse().map(byte => parseInt(byte, 16));
  for (const data of frames) bridge.report('onVendorDataReceived', { opcode: VENDOR_OP_LUMENO - 0x8000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, data });
  await settled();
}

async function open(entries: ScreenEntry[]): Promise<QVRScreenSync> {
  const page = new QVRScreenSync({ btAddr: address('Hallway screen'), roomId: 3 }, navigator);
  page.mount();
  await settled();
  expect(page.state.rooms).toBeUndefined();
  const list = ScreenRoomFrame.make({ entries });
  await tell([118, 0, list.length % 256, list.length >> 8, 0, 0], ...(list.length ? [[118, 1, 0, 0, ...list]] : []));
  return page;
}

type Page = QVRScreenSync | QVRHomeSceneSetting;

function tick(page: Page, ...names: string[]): void {
  for (const name of names) {
    const row = (page.state.rooms as QVRScreenSync['state']['rooms'])!.flatMap(rowsIn).find(known => known.name === name)!;
    if ('items' in row) page.tickRoom(row);
    else page.tickItem(row as never);
  }
}

/** Confirms the page. Resolves with the entries that the panel receives. */
async function confirmed(page: QVRScreenSync): Promise<ScreenEntry[]> {
  bridge.sent();
  await page.confirm();
  await tell([120, 0, 0]);
  const chunk = bridge.sent().map(call => call.at(-1) as number[]).find(([, step]) => step === 1)!;
  await tell([120, 2, 0]);
  page.unmount();
  return ScreenRoomFrame.read(chunk.slice(4)).entries;
}

const unit = (btAddr: string, index = 0, kind: number = ScreenKind.LEVEL): ScreenEntry => ({ target: ScreenTarget.UNIT, kind, btAddr, unit: index, name: 'old' });

test('the panel keeps its entries except deleted ones, and gets their current names and abilities', async () => {
  const records = fixture.home.units.map(record => ({ ...record, group: record.name === 'Thermostat' ? [0, 3] : [0] }));
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS
    .filter(({ name }) => name !== 'Thermostat')
    .map(lamp => (lamp.name === 'Floor lamp' ? { ...lamp, group: [0] } : lamp));
  store('homeDeviceUnitGroups', { deviceUnits: records });
  const page = await open([
    unit(address('Bed light')), unit(address('Floor lamp')), unit('B1:B2:B3:B4:B5:B6'), unit(address('Thermostat'), 0, ScreenKind.HVAC),
    { target: ScreenTarget.SCENE, kind: ScreenKind.SCENE, sceneId: 9, icon: 1, name: 'gone' },
    { target: ScreenTarget.SCENE, kind: ScreenKind.SCENE, sceneId: 2, icon: 1, name: 'old' },
    { target: ScreenTarget.ROOM, kind: 0, roomId: 1, name: 'Elsewhere' },
  ]);
  const written = (await confirmed(page)).map(({ name, kind }) => [name, kind]);
  expect(written).toEqual([['Bed light', 4], ['Reading', 6], ['Thermostat', 8], ['old', 1], ['Bedroom', 4], ['Bedroom', 5]]);
  expect([navigator.visited, feedback.get().toast?.text]).toEqual([['back'], 'Successful operation']);
});

test('an unticked device that is no longer offered is removed from the panel', async () => {
  const page = await open([unit(address('Bed light')), unit(address('Floor lamp'))]);
  tick(page, 'Floor lamp');
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(lamp => (lamp.name === 'Floor lamp' ? { ...lamp, group: [0] } : lamp));
  events.emit('sync_server_data', undefined as never);
  await settled();
  expect(page.state.rooms!.flatMap(rowsIn).map(({ name }) => name)).not.toContain('Floor lamp');
  expect((await confirmed(page)).map(({ name }) => name)).toEqual(['Bed light', 'Bedroom', 'Bedroom']);
});

test('a group with an id too high for the panel is stored as single lamps, and "All devices" ticks all scenes', async () => {
  const { groups } = fixture.home;
  store('homeGroup', { groups: groups.map((group): GroupRecord => (group.groupId === 161 ? { ...group, groupId: 461 } : group)) });
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(lamp => ({ ...lamp, group: lamp.group.map(id => (id === 161 ? 461 : id)) }));
  const page = await open([]);
  tick(page, 'Reading lamp left', 'Ceiling');
  const scenes = page.state.rooms!.find(({ kind }) => kind === 'scene')!;
  page.tickRoom(scenes);
  tick(page, 'Sleep');
  const written = (await confirmed(page)).map(({ name }) => name);
  expect(written).toEqual(['Evening', 'Ceiling', 'Dinner', 'Reading lamp left', 'Reading', 'Bedroom', 'Bedroom']);
});

test('the page loads the list of the home\'s units if the phone has none', async () => {
  store('homeDeviceUnitGroups', undefined);
  const page = await open([]);
  expect(page.state.rooms!.flatMap(rowsIn).map(({ name }) => name)).toContain('Bed light');
  page.unmount();
});

test('a member without rights can\'t change the panel', async () => {
  const page = await open([]);
  AppGlobals.AUTHORITY = 'user';
  bridge.sent();
  await page.confirm();
  expect([bridge.sent(), navigator.visited]).toEqual([[], []]);
  page.unmount();
});

test.each<[number, string[], string | undefined]>([
  [1, ['Evening', 'Reading', 'Sleep', 'Dinner'], undefined],
  [2, ['Evening', 'Reading', 'Sleep', 'Dinner'], 'Select up to 3 scenes'],
  [255, ['Bedroom', 'Sleep'], undefined],
])('the home page with theme %i accepts the scenes %j, or reports: %s', async (themeId, names, fault) => {
  const callback = jest.fn();
  const page = new QVRHomeSceneSetting({ sceneData: [], themeId, callback }, navigator);
  page.mount();
  await settled();
  tick(page, ...names);
  page.confirm();
  page.unmount();
  expect([feedback.get().toast?.text, callback.mock.calls.length, navigator.visited]).toEqual(fault ? [fault, 0, []] : [undefined, 1, ['back']]);
});

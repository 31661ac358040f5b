import { GroupService } from '../../../cloud/services/GroupService';
import { saveUnit } from '../../../home/configuration/saveDevice';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import type { DeviceUnit, GroupRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { store } from '../../../home/cloudHome.fixture';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { driverProduct, outputCurrent, pinAssignment } from '../../../mesh/frames/lamps';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../../../mesh/frames/operations';
import { network } from '../../../platform/network';
import { recordingNavigator } from '../../screen.fixture';
import { saveFade } from '../fadeTime';
import { DeviceSetting } from './DeviceSetting';
import type { DeviceSettingParams } from './Subject';

jest.mock('../../../home/configuration/saveDevice', () => ({ saveUnit: jest.fn(), saveGroup: jest.fn() }));

const cid = 32771;
const DIMMER = { pid: 8, cid, isLevel: true };
const LIMITED = { pid: 69, cid, isLevel: true, isCtl: true };
const source = { addr: LAMP_BYTES, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC };
const navigator = recordingNavigator();
let page: DeviceSetting;

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  navigator.visited.length = 0;
});
afterEach(() => {
  close();
  ConfigStore.putValue('advancedSettings', '0');
  jest.useRealTimers();
});

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);

function close(): void {
  if (page.isFocused) page.blur();
  if (page.isMounted) page.unmount();
}

async function open(lamp: Partial<DeviceUnitRecord>, params: Partial<DeviceSettingParams> = {}): Promise<void> {
  joinMesh([unit({ ...lamp, index: 0, group: [0, 1, 160] }), unit({ ...lamp, index: 1, onOff: true, level: 40, group: [0, 2] })]);
  AppGlobals.AUTHORITY = 'owner';
  page = new DeviceSetting({
    updateControlId: LAMP, updateIndex: 0, updateName: 'Lamp', isUpdateGroup: false, tag: 'Page2', updateMemberCount: 0, version: '', updateApperanceType: 'light',
    pid: lamp.pid!, cid, ...params,
  }, navigator);
  page.mount();
  page.focus();
  await pass();
}

const ranges = () => bridge.sent().filter(([call]) => call === 'lightLevelRangeSet').map(([, , index, min, max]) => [index, min, max]);

test('without the internet, a group soon has the fade time that was last set on this phone', async () => {
  jest.spyOn(GroupService, 'getGroup').mockReturnValueOnce(new Promise<never>(() => {}));
  jest.spyOn(GroupService, 'updateGroup').mockResolvedValueOnce({ error: 'unreachable' });
  joinMesh([]);
  store('homeGroup', { groups: [{ groupId: 160, transitionTime: 3000 } as GroupRecord] });
  saveFade([{ isGroup: true, controlId: 160, index: 0 }], 1500);
  await open(LIMITED, { isUpdateGroup: true, updateControlId: 160 });
  await pass(2000);
  expect(page.lamp.values.get().fade).toEqual({ ms: 1500 });
});

test('a lamp that doesn\'t answer can be renamed without saving a range, fade time or current', async () => {
  await open(LIMITED);
  page.preview.move('max', 40);
  page.preview.release('max', 40);
  page.pages.current();
  page.setState({ name: 'Corner' });
  await page.save();
  close();
  expect(jest.mocked(saveUnit).mock.lastCall).toEqual([{ unit: expect.objectContaining({ index: 0 }), name: 'Corner', light: {} }]);
  expect([ranges(), navigator.visited]).toEqual([[], ['back']]);
});

test('the range of a driver is read after its current, and shown relative to that', async () => {
  await open(LIMITED);
  expect(bridge.sent().map(([call]) => call)).not.toContain('lightLevelRangeGet');
  bridge.report('onVendorDataReceived', { ...source, opcode: vendorOpcode(VENDOR_OP_LUMENO), data: outputCurrent.answer({ current: 150 }) });
  await pass();
  expect(bridge.sent().map(([call]) => call)).toContain('lightLevelRangeGet');
  bridge.report('onLightnessRangeChanged', { ...source, min: 0, max: 37 * 655 });
  await pass();
  expect(page.preview.range).toEqual({ min: 0, max: 50 });
});

test('the mesh is pinged again if a driver runs as another product than the phone knows', async () => {
  await open(LIMITED);
  const tell = async (pid: number) => {
    bridge.sent();
    page.lamp.load(['model']);
    bridge.report('onVendorDataReceived', { ...source, opcode: vendorOpcode(VENDOR_OP_LUMENO), data: driverProduct.answer({ pid }) });
    await pass();
    return bridge.sent().filter(([call]) => call === 'pingDelay').length;
  };
  expect([await tell(LIMITED.pid), await tell(70)]).toEqual([0, 1]);
});

test('an invalid name keeps the page open, and a previewed range is undone on the lamp when another page opens', async () => {
  await open(DIMMER, { updateIndex: 1 });
  bridge.report('onLightnessRangeChanged', { ...source, min: 655, max: 52400 });
  await pass();
  bridge.sent();
  page.preview.release('max', 30);
  page.setState({ name: '' });
  await page.save();
  expect([navigator.visited, ranges()]).toEqual([[], [[1, 0, -1]]]);
  page.blur();
  expect(bridge.sent().map(call => call.slice(0, 5))).toEqual([['lightLevelRangeSet', LAMP_BYTES, 1, 655, 52400], ['levelSetWithGroups', LAMP_BYTES, 1, 26200, 0]]);
  page.focus();
  expect(page.preview.range).toEqual({ min: 1, max: 30 });
  page.setState({ name: 'Corner' });
  await page.save();
  close();
  expect([navigator.visited, ranges()]).toEqual([['back'], [[1, 655, 19650]]]);
});

test('each unit has a state and a room of its own', async () => {
  await open(DIMMER, { updateIndex: 1 });
  expect(page.subject.currentState()).toMatchObject({ onOff: true, roomId: 2 });
  close();
  await open(DIMMER);
  expect(page.subject.currentState()).toMatchObject({ onOff: false, roomId: 1 });
});

test('a lamp that restarts while its page is open keeps its room there', async () => {
  await open(DIMMER);
  page.setState({ rooms: [{ roomId: 1, name: 'Lounge', sort: 0 }] });
  joinMesh([]);
  expect(page.wantedRoom).toMatchObject({ name: 'Lounge' });
});

test('a desk lamp is set as a whole', async () => {
  const updateIndex = AppGlobals.UNIT_MASK_ALL;
  await open({ pid: 197, cid, isLevel: true }, { updateIndex });
  expect(page.subject.currentState()).toMatchObject({ onOff: true, roomId: 1 });
  bridge.report('onLightnessRangeChanged', { ...source, min: 0, max: 65535 });
  await pass();
  page.preview.release('max', 50);
  await page.save();
  expect([navigator.visited, ranges()]).toEqual([['back'], [[updateIndex, 0, -1], [updateIndex, 0, 32750]]]);
});

const shown = () => Object.entries(page.lamp.has).flatMap(([name, isThere]) => (isThere ? [name] : []));
const always = ['groups', 'links', 'more'];

test.each<[string, Partial<DeviceUnitRecord>, Partial<DeviceSettingParams>, string[]]>([
  ['a dimmer', DIMMER, {}, ['onOff', 'range', 'fade', 'powerOn', ...always]],
  ['a driver', LIMITED, {}, ['onOff', 'range', 'fade', 'model', 'current', 'powerOn', 'rhythm', ...always]],
  ['a socket', { pid: 139, cid }, {}, ['onOff', 'powerOn', 'groups', 'timer', 'links', 'more']],
  ['a curtain', { pid: 118, cid, isLevel: true, apperanceType: 'curtain' }, { updateApperanceType: 'curtain' }, always],
  ['a group', LIMITED, { isUpdateGroup: true, updateControlId: 160 }, ['onOff', 'fade', 'rhythm', 'groups', 'links']],
  ['a lamp found by a search', DIMMER, { tag: 'SearchLightsSetting' }, ['onOff', 'range', 'fade', 'powerOn', 'links', 'more']],
])('the settings page has the right rows for %s', async (_, lamp, params, expected) => {
  await open(lamp, params);
  expect(shown()).toEqual(expected);
});

test('the page closes when somebody else deletes its lamp, or later if another page covers it', async () => {
  await open(DIMMER);
  events.emit('delete_device', 'AA:BB:CC:00:00:02');
  expect(navigator.visited).toEqual([]);
  events.emit('delete_device', LAMP);
  expect(navigator.visited).toEqual(['back 1']);
  close();
  await open(DIMMER);
  page.blur();
  events.emit('delete_device', LAMP);
  expect(navigator.visited).toEqual(['back 1']);
  page.focus();
  expect(navigator.visited).toEqual(['back 1', 'back 1']);
});

test('the page of a group closes when somebody else deletes the group', async () => {
  await open(DIMMER, { isUpdateGroup: true, updateControlId: 160 });
  for (const groupId of [160, 161]) {
    store('homeGroup', { groups: [{ groupId } as GroupRecord] });
    events.emit('home_group', { resourceType: 'Group', action: 'update' });
  }
  expect(navigator.visited).toEqual(['back 1']);
});

test('a lamp that has no room yet moves into a new one', async () => {
  await open(DIMMER);
  joinMesh([unit({ ...DIMMER, index: 0, group: [0] })]);
  page.type({ newRoom: 'Larder' });
  await page.save();
  expect(jest.mocked(saveUnit).mock.lastCall![0]).toMatchObject({ room: { name: 'Larder' } });
});

test('a name that somebody else has given meanwhile shows, and saving leaves it alone', async () => {
  const called = (name: string) => store('homeDeviceUnitGroups', { deviceUnits: [{ bdAddr: LAMP, unit: 0, name, visible: true } as DeviceUnit] });
  called('Lamp');
  await open(DIMMER);
  called('Lantern');
  expect(page.name).toBe('Lantern');
  jest.mocked(saveUnit).mockClear();
  await page.save();
  expect(jest.mocked(saveUnit).mock.lastCall![0]).not.toHaveProperty('name');
});

test('installers see more settings, unless a downloaded theme hides them', async () => {
  await open(LIMITED);
  AppGlobals.AUTHORITY = 'serviceProvider';
  ConfigStore.putValue('advancedSettings', '1');
  expect(shown()).toEqual(expect.arrayContaining(['wiring', 'power', 'help']));
  AppGlobals.IS_THEME_IMAGE_LOCAL = false;
  expect(shown()).toEqual(['onOff', 'range', 'fade', 'model', 'current', 'rhythm', 'groups', 'more']);
  AppGlobals.IS_THEME_IMAGE_LOCAL = true;
});

test('a lamp that never reports its outputs is asked for them only a few times', async () => {
  await open({ pid: 37, cid, isLevel: true, isCtl: true });
  AppGlobals.AUTHORITY = 'dealer';
  page.focus();
  await pass(120_000);
  expect(bridge.sent().filter(call => String(call.at(-1)) === String(pinAssignment.get())).length).toBe(3);
});

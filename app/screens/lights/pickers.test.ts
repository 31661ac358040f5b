import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { builtInCatalogue } from '../../core/catalogue';
import { storeKeys } from '../../core/store.fixture';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { OP_SETTING_RET, vendorOperation } from '../../mesh/frames/operations';
import { openSetting } from '../setting.fixture';
import { CurrentSelect } from './CurrentSelect';
import { LoadPower } from './PowerAction/LoadPower';
import { PowerAction } from './PowerAction/PowerAction';

const cid = 32771;
const callback = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  loadProducts(builtInCatalogue());
  callback.mockClear();
});
afterEach(() => void jest.useRealTimers());

test('a new current narrows the level range and is recorded, even if the user leaves meanwhile', async () => {
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({ attr: { light: { maxPower: 9, current: 300 } } } as never);
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({} as never);
  const { page, answer, pass, toast } = await openSetting(CurrentSelect, { index: 0, pid: 69, cid, minBrightness: 0, maxBrightness: 100, callback });
  await answer([37, 254, 45, 0]);
  await page.save();
  expect([page.currents, toast()]).toEqual([[300, 250, 200, 150, 100, 50], 'Please choose']);

  page.change({ current: 150 });
  void page.save();
  page.unmount();
  await answer([37, 0]);
  await pass();
  expect(bridge.sent().at(-1)).toEqual(['lightLevelRangeSet', LAMP_BYTES, 0, 0, 48470, 0]);
  expect(update).toHaveBeenCalledWith(LAMP, 0, { attr: { light: { maxPower: 9, current: 150 } } });
  expect(callback.mock.calls).toEqual([[150]]);
});

const tellState = (data: number[]) => bridge.report('onPowerupStateChanged', { srcType: 2, addr: LAMP_BYTES, data });

const colour = { hue: 0, saturation: 0, temperature: 0, deltaUv: 0, level: 0 };

test.each([
  [{ ...colour, hue: -1, temperature: 32750, level: 80 }, [4, 0, 0xb0, 0xcc, 0xee, 0x7f, 0, 0], 'Customize(Temp50% Level80%)'],
  [{ ...colour, hue: 32750, temperature: -1, level: 100 }, [5, 0, 0xff, 0xff, 0xee, 0x7f, 0, 0], 'Customize(50% Level100%)'],
])('the power-on light %j is saved once the lamp reports it', async (chosen, state, text) => {
  const { page, pass, toast, frames } = await openSetting(PowerAction, { index: 0, type: 'powerAction', name: '', pid: 45, cid, powerActionType: 1, callback });
  const open = jest.spyOn(page.navigation, 'navigate');
  tellState([4, 0, 0, 0x80, 0, 0, 0, 0]);
  await pass();
  expect([page.state.value?.type, frames()]).toEqual([4, [0]]);
  page.choose(4);
  await page.save();
  expect([frames(), toast()]).toEqual([[], expect.stringContaining('greater than 0')]);

  (open.mock.calls[0][1] as { callback: (set: typeof colour) => void }).callback(chosen);
  void page.save();
  expect(bridge.sent()[0]).toEqual(['powerupStateSet', LAMP_BYTES, 0, state, 1]);
  for (const former of [[2, 0, 1], [...state.slice(0, 4), 0, 0x10, 0, 0]]) tellState(former);
  await pass();
  expect(callback).not.toHaveBeenCalled();
  tellState(state);
  await pass();
  expect(callback.mock.calls).toEqual([[{ powerActionType: 4, powerActionTypeTxt: text }]]);
  page.unmount();
});

test.each([
  ['70000', [], 'Please enter the power', undefined],
  ['0', [2, 3], undefined, undefined],
  ['0', [0], 'Successful operation', '0'],
  ['300', [2, 3, 0, 1, 44, 1], 'Successful operation', '300'],
])('a power of %s W is saved once the lamp reports it: %j', async (power, told, text, taken) => {
  const { page, pass, toast } = await openSetting(LoadPower, { type: 'power', index: 0, name: '', pid: 45, cid, powerTxt: 10, callback });
  page.change({ power });
  void page.save();
  bridge.report('onVendorDataReceived', { opcode: OP_SETTING_RET, srcType: 2, addr: LAMP_BYTES, data: told });
  await pass();
  expect([toast(), callback.mock.calls[0]?.[0].powerTxt]).toEqual([text, taken]);
  page.unmount();
});

test('the power of one channel of a driver is sent with that of the others, which would otherwise be cleared', async () => {
  const { page, answer, frames } = await openSetting(LoadPower, { type: 'power', index: 0, name: '', pid: 45, cid, powerTxt: 10, callback });
  joinMesh([unit({}), unit({ index: 1 })]);
  page.change({ power: '0' });
  void page.save();
  expect(frames()).toEqual([[]]);
  await answer([2, 3, 0, 1, 10, 0, 25, 0], undefined, vendorOperation(OP_SETTING_RET));
  expect(frames()).toEqual([[2, 3, 0, 1, 0, 0, 25, ...Array(29).fill(0)], []]);
  page.unmount();
});

test('a power-on state is sent to a group without an answer, and only stored in the virtual experience', async () => {
  const { page, pass } = await openSetting(PowerAction, { index: 0, isGroup: true, type: 'powerAction', name: '', pid: 45, cid, powerActionType: 1, callback });
  Object.assign(page, { btAddr: '160' });
  AppGlobals.JOIN_MESH = 1;
  page.choose(3);
  await page.save();
  expect(bridge.sent()).toEqual([['powerupStateSetGroup', 160, expect.any(Array), 0]]);
  page.unmount();

  storeKeys({ data: { data: [{ uuid: 'home', netData: [{ netId: '1', rooms: [], groups: [], devices: [] }] }] } });
  const params = { index: 0, type: 'powerAction' as const, name: '', pid: 45, cid, powerActionType: 1, callback };
  const first = await openSetting(PowerAction, params, { MESH_DEMO: 1 });
  first.page.choose(2);
  await first.page.save();
  const again = new PowerAction({ controlId: LAMP, ...params }, first.page.navigation);
  again.mount();
  await pass();
  expect([again.state.value?.type, bridge.sent()]).toEqual([2, []]);
  for (const opened of [first.page, again]) opened.unmount();
  AppGlobals.MESH_DEMO = 0;
});

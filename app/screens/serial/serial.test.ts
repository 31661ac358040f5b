import { AppState, type AppStateStatus } from 'react-native';
import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { VENDOR_OP_BLE_MODULE } from '../../mesh/frames/operations';
import { learnedAnswer, type SerialEvent, serialEvents, serialLine } from '../../mesh/frames/serialModules';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { forgetMesh } from '../../core/lifetimes';
import { joinMesh, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { storeHome } from '../../core/store.fixture';
import { ServerUtil } from '../../home/data/ServerUtil';
import { recordingNavigator } from '../screen.fixture';
import { openSetting } from '../setting.fixture';
import { Module485Events } from './Module485Events/Module485Events';
import { Module485Parameter } from './Module485Parameter/Module485Parameter';
import { Module485ParameterSetting } from './Module485ParameterSetting/Module485ParameterSetting';
import { Modules485 } from './Modules485/Modules485';

const product = { pid: 215, cid: 32771 };
const READ = serialEvents.get();
const [START, STOP] = [[1, 1], [1, 0]];

let turnTo: (state: AppStateStatus) => void;

beforeEach(() => {
  jest.useFakeTimers();
  storeHome('home', { homeDeviceUnitGroups: { deviceUnits: [] } });
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/** Opens the page. `buttons`: how many records the server has. */
async function openEvents(buttons: number) {
  const deviceButtons = Array.from({ length: buttons }, (_, index) => ({ index, name: `Key ${index + 1}` })).reverse();
  jest.spyOn(DeviceButtonService, 'getDeviceButtonList').mockResolvedValue({ deviceButtons } as never);
  const rename = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValue({} as never);
  const opened = await openSetting(Module485Events, product);
  const { page, answer } = opened;
  page.focus();
  await opened.pass();
  const say = (data: number[]) => answer(data, LAMP_BYTES, VENDOR_OP_BLE_MODULE);
  const tell = (...known: SerialEvent[]) => say(serialEvents.packet(0, true, serialEvents.table(known)));
  const hear = (...heard: number[]) => events.emit('ble_module_485', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: learnedAnswer(heard) } as never);
  return { ...opened, rename, say, tell, hear, listed: () => page.state.events?.map(({ button, name }) => `${button} ${name}`) };
}

test('events are known once the whole table has come, and only then can one be added', async () => {
  const { page, pass, say, tell, frames, listed, toast } = await openEvents(3);
  // A packet is lost each time: the middle one, the last one, the first one.
  await say(serialEvents.packet(0, false, [3, 0, 1]));
  await say(serialEvents.packet(2, true, [3]));
  page.add();
  expect([frames(), listed(), page.state.fault]).toEqual([[READ, READ], undefined, undefined]);
  await say(serialEvents.packet(0, false, [3, 0, 1]));
  await pass(5000);
  await say(serialEvents.packet(1, true, [3]));
  expect([frames(), listed(), page.state.fault]).toEqual([[READ], undefined, '']);

  void page.load();
  await pass();
  // Each packet arrives twice.
  for (const _ of [1, 2]) await say(serialEvents.packet(0, false, [3, 0]));
  for (const _ of [1, 2]) await say(serialEvents.packet(1, false, [1]));
  // A frame without a record of its button, and a button without a frame.
  await say(serialEvents.packet(2, true, [3, 2, 9, 170, 1, 1]));
  expect([listed(), page.state.free]).toEqual([['0 Key 1'], 1]);

  void page.load();
  await pass();
  await tell(...[0, 1, 2].map(button => ({ button, heard: [button, 7] })));
  frames();
  page.add();
  expect([frames(), toast()]).toEqual([[], 'Warning: A maximum of 64 keystroke events are supported']);
  page.unmount();
});

const first = { button: 0, heard: [1, 3] };

test('a new frame gets the first free button, after its name is saved', async () => {
  const { page, pass, say, tell, hear, frames, toast, listed, rename, visited } = await openEvents(4);
  await tell(first);
  frames();
  page.add();
  for (const heard of [[1, 3], [1, 6], [1, 6], [5]]) hear(...heard);
  expect([frames(), [...page.learning.state.get()!.frames.keys()]]).toEqual([[START], ['01 03', '01 06']]);
  await page.confirm();
  expect(toast()).toBe('Please choose');
  page.learning.choose('01 03');
  await page.confirm();
  expect([toast(), frames()]).toEqual(['The current key has been in the event --Key 1', []]);

  rename.mockResolvedValueOnce({ error: 'busy' } as never);
  page.learning.choose('01 06');
  void page.confirm();
  await pass();
  await tell(first);
  expect([toast(), frames(), visited]).toEqual(['busy', [STOP, READ], []]);

  const add = async (...known: SerialEvent[]) => {
    page.add();
    hear(1, 6);
    page.learning.choose('01 06');
    void page.confirm();
    await pass();
    await tell(...known);
  };
  // Another phone adds one at the same time.
  const second = { button: 1, heard: [9, 9] };
  await add(first, second);
  expect([rename.mock.lastCall, frames()]).toEqual([[expect.objectContaining({ index: 2 }), { name: 'Sequence events-3' }], [START, STOP, READ, [4, 2, 1, 6]]]);
  await say(serialEvents.answerStatus(0));
  expect(visited).toEqual(['Module485EventSetting']);

  // The module takes it, and its answer is lost.
  await add(first);
  await pass(5000);
  expect([toast(), frames().slice(-2)]).toEqual(['Operation failed', [[4, 1, 1, 6], READ]]);
  await tell(first, { button: 1, heard: [1, 6] });
  expect(listed()).toEqual(['0 Key 1', '1 Key 2']);

  // The user opens another event before the module has answered.
  void page.load();
  await pass();
  await tell(first);
  await add(first);
  expect(frames().at(-1)).toEqual([4, 1, 1, 6]);
  page.blur();
  await say(serialEvents.answerStatus(0));
  expect(visited).toHaveLength(1);

  await add(first, { button: 3, heard: [1, 6] });
  expect([toast(), frames()]).toEqual(['The current key has been in the event --Key 4', [START, STOP, READ]]);
  page.unmount();
});

test.each<[string, (page: Module485Events) => void]>([
  ['leaves the page', page => page.unmount()],
  ['leaves the mesh', forgetMesh],
  ['puts the phone away', () => turnTo('background')],
])('a module stops learning when the user %s', async (_, leave) => {
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
    turnTo = listener as typeof turnTo;
    return { remove() {} } as ReturnType<typeof AppState.addEventListener>;
  });
  const { page, tell, frames } = await openEvents(4);
  await tell(first);
  page.add();
  frames();
  leave(page);
  expect(frames()).toEqual([STOP]);
  if (page.isMounted) page.unmount();
});

test('a name can be saved before the module has answered, and typed text stays when it does', async () => {
  const update = jest.spyOn(DeviceUnitService, 'updateDeviceUnit').mockResolvedValue({} as never);
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockResolvedValue({} as never);
  const callback = jest.fn();
  const open = () => openSetting(Module485Parameter, { name: 'Pump', callback });
  const early = await open();
  early.page.change({ name: 'Well' });
  await early.page.save();
  expect([update.mock.lastCall?.[2], callback.mock.calls, early.visited, early.frames().filter(frame => Array.isArray(frame) && frame[0] === 7)]).toEqual([{ name: 'Well' }, [['Well']], ['back'], []]);
  early.page.unmount();

  const { page, answer, frames, toast, visited } = await open();
  const line = { baudRate: 9600, dataBits: 2, parity: 1, stopBits: 1 };
  page.change({ name: 'Spring' });
  await answer(serialLine.answer(line), LAMP_BYTES, VENDOR_OP_BLE_MODULE);
  expect(page.state.value).toEqual({ name: 'Spring', line });
  page.change({ name: '' });
  await page.save();
  expect([toast(), frames()]).toEqual(['Please enter a name', [serialLine.get()]]);
  page.change({ name: 'Pump', line: { ...line, baudRate: 250_000 } });
  void page.save();
  await answer(serialLine.answer({ ...line, baudRate: 250_000 }), LAMP_BYTES, VENDOR_OP_BLE_MODULE);
  expect([frames(), update.mock.calls.length, visited]).toEqual([[[7, 0xa8, 0x61, 2, 1, 1], serialLine.get()], 1, ['back']]);
  page.unmount();
});

test('a name is not reported as saved while the device is missing in the mesh', async () => {
  const callback = jest.fn();
  const { page, toast, visited } = await openSetting(Module485Parameter, { name: 'Pump', callback });
  AppGlobals.ALL_DEVICES_UNITS = [];
  page.change({ name: 'Well' });
  await page.save();
  expect([toast(), callback.mock.calls, visited]).toEqual(['Operation failed', [], []]);
  page.unmount();
});

test('modules that the mesh reports are listed even if the server knows none', async () => {
  const read = jest.spyOn(ServerUtil, 'loadHomeUnits').mockResolvedValue();
  joinMesh([unit({ name: 'Pump', apperanceType: AppGlobals.MODULE485 })]);
  AppGlobals.UUID = 'new home';
  const page = new Modules485({}, recordingNavigator());
  page.mount();
  await jest.advanceTimersByTimeAsync(0);
  expect([read.mock.calls.length, page.state.modules?.map(({ name }) => name)]).toEqual([1, ['Pump']]);
  page.unmount();
});

test.each<[text: string, rate: number | undefined]>([['9600abc', 9600], ['abc', undefined], ['9', undefined], ['655351', undefined], ['655350', 655_350]])('a typed baud rate of %s is returned as a number, or rejected', (text, rate) => {
  const callback = jest.fn();
  const page = new Module485ParameterSetting({ parameterType: 'baudRate', parameter: 9600, callback }, recordingNavigator());
  page.type(text);
  page.done();
  expect(callback.mock.calls).toEqual(rate === undefined ? [] : [[rate]]);
});

import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { VENDOR_OP_BLE_MODULE } from '../../mesh/frames/operations';
import { learnedAnswer, serialEvents, serialLine } from '../../mesh/frames/serialModules';
import { events } from '../../core/events';
import { AppGlobals } from '../../core/AppGlobals';
import { LAMP_BYTES } from '../../mesh/control/fakeMesh';
import { storeHome } from '../../core/store.fixture';
import { recordingNavigator } from '../screen.fixture';
import { openSetting } from '../setting.fixture';
import { Module485Events } from './Module485Events/Module485Events';
import { Module485Parameter } from './Module485Parameter/Module485Parameter';
import { Module485ParameterSetting } from './Module485ParameterSetting/Module485ParameterSetting';

const product = { pid: 215, cid: 32771 };
const READ = serialEvents.get();
const [START, STOP] = [[1, 1], [1, 0]];

beforeEach(() => {
  jest.useFakeTimers();
  storeHome('home', { homeDeviceUnitGroups: { deviceUnits: [] } });
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/** The server has records of so many buttons. */
async function openEvents(buttons: number) {
  const deviceButtons = Array.from({ length: buttons }, (_, index) => ({ index, name: `Key ${index + 1}` })).reverse();
  jest.spyOn(DeviceButtonService, 'getDeviceButtonList').mockResolvedValue({ deviceButtons } as never);
  const rename = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValue({} as never);
  const opened = await openSetting(Module485Events, product);
  const { page, answer } = opened;
  page.focus();
  await opened.pass();
  const say = (data: number[]) => answer(data, LAMP_BYTES, VENDOR_OP_BLE_MODULE);
  const hear = (...heard: number[]) => events.emit('ble_module_485', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: learnedAnswer(heard) } as never);
  return { ...opened, rename, say, hear, listed: () => page.state.events?.map(({ button, name }) => `${button} ${name}`) };
}

test('events are known once the whole table has come, and only then can one be added', async () => {
  const { page, pass, say, frames, listed, toast } = await openEvents(3);
  await say(serialEvents.packet(0, false, [3, 0, 1]));
  await say(serialEvents.packet(2, true, [3]));
  page.add();
  expect([frames(), listed(), page.state.fault]).toEqual([[READ], undefined, undefined]);
  await pass(5000);
  expect([listed(), page.state.fault]).toEqual([undefined, '']);

  void page.load();
  await pass();
  await say(serialEvents.packet(0, false, [3, 0, 1]));
  // A frame without a record of its button, and a button without a frame.
  await say(serialEvents.packet(1, true, [3, 2, 9, 170, 1, 1]));
  expect([listed(), page.state.free]).toEqual([['0 Key 1'], 1]);

  void page.load();
  await pass();
  await say(serialEvents.packet(0, true, serialEvents.table([0, 1, 2].map(button => ({ button, heard: [button, 7] })))));
  frames();
  page.add();
  expect([frames(), toast()]).toEqual([[], 'Warning: A maximum of 64 keystroke events are supported']);
  page.unmount();
});

test('a new frame gets the first free button, its name first', async () => {
  const { page, pass, say, hear, frames, toast, rename, visited } = await openEvents(4);
  await say(serialEvents.packet(0, true, serialEvents.table([{ button: 0, heard: [1, 3] }])));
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
  await page.confirm();
  expect([toast(), frames(), visited]).toEqual(['busy', [STOP], []]);

  page.add();
  hear(1, 6);
  page.learning.choose('01 06');
  void page.confirm();
  await pass();
  expect([rename.mock.lastCall, frames()]).toEqual([[expect.objectContaining({ index: 1 }), { name: 'Sequence events-2' }], [START, STOP, [4, 1, 1, 6]]]);
  await say(serialEvents.answerStatus(0));
  expect(visited).toEqual(['Module485EventSetting']);

  page.add();
  frames();
  page.unmount();
  expect(frames()).toEqual([STOP]);
});

test('a name can be saved before the module has told its line, and what was typed stays when it does', async () => {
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

test.each<[text: string, rate: number | undefined]>([['9600abc', 9600], ['abc', undefined], ['9', undefined], ['655351', undefined], ['655350', 655_350]])('a typed rate of %s', (text, rate) => {
  const callback = jest.fn();
  const page = new Module485ParameterSetting({ parameterType: 'baudRate', parameter: 9600, callback }, recordingNavigator());
  page.type(text);
  page.done();
  expect(callback.mock.calls).toEqual(rate === undefined ? [] : [[rate]]);
});

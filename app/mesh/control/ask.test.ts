import { AppGlobals } from '../../core/AppGlobals';
import { lampVolume } from '../frames/musicLamp';
import { backlightHours, keyColour, panelVibration } from '../frames/panels';
import { ask, write } from './ask';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from './fakeMesh';

beforeEach(() => {
  jest.useFakeTimers();
  joinMesh([unit({})]);
});
afterEach(() => void jest.useRealTimers());

function answer(operation: number, data: number[], addr = LAMP_BYTES): void {
  bridge.report('onVendorDataReceived', { opcode: operation - 0x8000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, data });
}

const outcomeOf = async (writing: Promise<boolean>) => {
  await jest.advanceTimersByTimeAsync(5000);
  return writing;
};

test.each<[string, () => void, boolean]>([
  ['the device reports the new value', () => answer(5, [34, 1, 0]), true],
  ['the device reports the old value first, then the new one', () => (answer(5, [34, 0, 1]), answer(5, [34, 1, 0])), true],
  ['the device keeps the old value', () => answer(5, [34, 0, 1]), false],
  ['only another device reports the new value', () => answer(5, [34, 1, 0], [1, 2, 3, 4, 5, 6]), false],
])('an unacknowledged write is checked by reading the value back: %s', async (_, tells, isTaken) => {
  const writing = write(LAMP, keyColour, { colour: [1, 0] });
  expect(bridge.sent()).toEqual([['vendorSend', LAMP_BYTES, 0, 5, [33, 1, 0]], ['vendorSend', LAMP_BYTES, 0, 5, [32]]]);
  tells();
  expect(await outcomeOf(writing)).toBe(isTaken);
});

test.each([['confirms them', [14, 0]], ['only reports them', [14, 254, 22, 0, 6, 30]]])('new backlight hours count as written if the panel %s', async (_, told) => {
  const writing = write(LAMP, backlightHours, { startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 });
  answer(5, [14, 254, 0, 0, 0, 0]);
  answer(5, told);
  expect(await outcomeOf(writing)).toBe(true);
});

test('a write succeeds if the answer contains the written part, whatever else it contains', async () => {
  const writing = write(LAMP, panelVibration, { vibration: 1 });
  answer(5, [11, 9, 9, 9, 9, 1, 0, 30, 0]);
  expect(await outcomeOf(writing)).toBe(true);
});

test('a setting is requested with its own operation, and answers with another one are ignored', async () => {
  const asking = ask(LAMP, lampVolume);
  expect(bridge.sent()).toEqual([['vendorSend', LAMP_BYTES, 0, 19, [3]]]);
  answer(5, [5, 254, 10]);
  answer(19, [5, 254, 40]);
  expect(await asking).toEqual({ volume: 40 });
});

test('the acknowledgement of an earlier write isn\'t read as a value', async () => {
  const asking = ask(LAMP, backlightHours);
  answer(5, [14, 0, 0, 0, 0, 0]);
  answer(5, [14, 254, 22, 0, 6, 30]);
  expect(await asking).toEqual({ startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 });
});

test('a request to a device without an address returns at once and sends nothing', async () => {
  const asking = ask('', backlightHours);
  await jest.advanceTimersByTimeAsync(0);
  expect([await asking, bridge.sent()]).toEqual([undefined, []]);
});

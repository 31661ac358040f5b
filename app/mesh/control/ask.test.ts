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
  ['tells the new colour', () => answer(5, [34, 1, 0]), true],
  ['tells the old one first', () => (answer(5, [34, 0, 1]), answer(5, [34, 1, 0])), true],
  ['keeps the old one', () => answer(5, [34, 0, 1]), false],
  ['is silent, while another tells it', () => answer(5, [34, 1, 0], [1, 2, 3, 4, 5, 6]), false],
])('a device that takes a value without a word is asked back, and %s', async (_, tells, isTaken) => {
  const writing = write(LAMP, keyColour, { colour: [1, 0] });
  expect(bridge.sent()).toEqual([['vendorSend', LAMP_BYTES, 0, 5, [33, 1, 0]], ['vendorSend', LAMP_BYTES, 0, 5, [32]]]);
  tells();
  expect(await outcomeOf(writing)).toBe(isTaken);
});

test.each([['confirms them', [14, 0]], ['only tells them', [14, 254, 22, 0, 6, 30]]])('a panel that takes new hours %s', async (_, told) => {
  const writing = write(LAMP, backlightHours, { startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 });
  answer(5, [14, 254, 0, 0, 0, 0]);
  answer(5, told);
  expect(await outcomeOf(writing)).toBe(true);
});

test('only the part that was written counts in an answer that tells more', async () => {
  const writing = write(LAMP, panelVibration, { vibration: 1 });
  answer(5, [11, 9, 9, 9, 9, 1, 0, 30, 0]);
  expect(await outcomeOf(writing)).toBe(true);
});

test('a device is asked on the operation that its setting names', async () => {
  const asking = ask(LAMP, lampVolume);
  expect(bridge.sent()).toEqual([['vendorSend', LAMP_BYTES, 0, 19, [3]]]);
  answer(5, [5, 254, 10]);
  answer(19, [5, 254, 40]);
  expect(await asking).toEqual({ volume: 40 });
});

test('a verdict on an earlier write is no value, whatever bytes follow it', async () => {
  const asking = ask(LAMP, backlightHours);
  answer(5, [14, 0, 0, 0, 0, 0]);
  answer(5, [14, 254, 22, 0, 6, 30]);
  expect(await asking).toEqual({ startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 });
});

test('one whose address is not known is not waited for', async () => {
  const asking = ask('', backlightHours);
  await jest.advanceTimersByTimeAsync(0);
  expect([await asking, bridge.sent()]).toEqual([undefined, []]);
});

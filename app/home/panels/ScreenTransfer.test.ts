import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { bridge, joinMesh, LAMP, LAMP_BYTES } from '../../mesh/control/fakeMesh';
import { VENDOR_OP_LUMENO } from '../../mesh/frames/operations';
import { ScreenRoomFrame, ScreenTarget } from '../../mesh/frames/screenRoom';
import { readFromScreen, transferToScreen } from './ScreenTransfer';

const OTHER = [1, 2, 3, 4, 5, 6];

beforeEach(() => {
  jest.useFakeTimers();
  joinMesh([]);
  hideToast();
});
afterEach(() => void jest.useRealTimers());

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
/** The first bytes identify a frame. */
const sent = () => bridge.sent().map(call => (call.at(-1) as number[]).slice(0, 3));
const toast = () => feedback.get().toast?.text;

async function say(data: number[], addr = LAMP_BYTES): Promise<void> {
  bridge.report('onVendorDataReceived', { opcode: VENDOR_OP_LUMENO - 0x8000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr, data });
  await pass();
}

const READY = [120, 0, 0];
const TAKEN = [120, 2, 0];
const wants = (chunk: number) => [120, 1, chunk, 0];
const bytes = (count: number) => Array.from({ length: count }, (_, i) => i % 256);

describe('sending a list to a panel', () => {
  const SUM = [119, 2, expect.any(Number)];
  const chunk = (sequence: number) => [119, 1, sequence];

  test.each<[string, number[][], number[][], string | undefined]>([
    ['continues chunk by chunk, and ends with the checksum', [READY, wants(1), wants(2), TAKEN, wants(0)], [chunk(0), chunk(1), SUM], 'Successful operation'],
    ['ends with an error if the panel rejects the list', [[120, 0, 3]], [], 'Error:3'],
    ['ends with an error if the panel rejects the rest of the list', [READY, wants(1), [120, 2, 7]], [chunk(0), chunk(1)], 'Error:7'],
    ['isn\'t ended by the confirmation of an earlier list', [wants(1), TAKEN, READY], [chunk(0)], undefined],
  ])('%s', async (_, replies, frames, told) => {
    void transferToScreen(LAMP, bytes(181));
    expect(sent()).toEqual([[119, 0, 181]]);
    for (const reply of replies) {
      await say(TAKEN, OTHER);
      await say(reply);
    }
    expect([sent(), toast()]).toEqual([frames, told]);
  });

  test('fails with a message if the panel stops answering or keeps requesting the same chunk', async () => {
    void transferToScreen(LAMP, bytes(181));
    await pass(9000);
    await say(READY);
    await pass(9000);
    expect(toast()).toBeUndefined();
    await pass(1000);
    expect(toast()).toBe('Operation failed');

    hideToast();
    void transferToScreen(LAMP, bytes(181));
    await say(READY);
    for (let second = 0; second < 18; second++) {
      await say(wants(1));
      await pass(1000);
    }
    expect(toast()).toBe('Operation failed');
  });

  test('replaces a transfer that is still running, and stops when the user leaves the home', async () => {
    const first = transferToScreen(LAMP, bytes(181));
    await say(READY);
    void transferToScreen(LAMP, bytes(20));
    sent();
    await say(READY);
    await first;
    expect([bridge.sent().map(call => call.at(-1)), toast()]).toEqual([[[119, 1, 0, 0, ...bytes(20)]], undefined]);

    AppGlobals.UUID = 'elsewhere';
    await say(wants(1));
    await pass(60_000);
    expect([sent(), toast()]).toEqual([[], undefined]);
  });
});

test('the list of a panel is read from chunks in any order, but not if one is missing', async () => {
  const entries = Array.from({ length: 40 }, (_, sceneId) => ({ kind: 6, target: ScreenTarget.SCENE, sceneId, icon: 1, name: `Scene ${sceneId}` }));
  const list = ScreenRoomFrame.make({ entries });
  const announced = [118, 0, list.length % 256, list.length >> 8, 0, 0];
  const chunks = [0, 1, 2].map(sequence => [118, 1, sequence, 0, ...list.slice(180 * sequence, 180 * (sequence + 1))]);
  const read = async (...replies: number[][]) => {
    const answer = readFromScreen(LAMP);
    await pass();
    for (const reply of replies) {
      await say([118, 0, 0, 0, 0, 0], OTHER);
      await say(reply);
      await pass(8000);
    }
    await pass(10_000);
    return answer;
  };
  expect(await read(announced, chunks[2], chunks[0], chunks[1])).toEqual(entries);
  expect(await read(announced, chunks[0], chunks[2])).toBeUndefined();
  expect(await read([118, 0, 0, 0, 0, 0])).toEqual([]);
});

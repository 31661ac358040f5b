import { AppGlobals } from '../../core/AppGlobals';
import { sendToAll, type Sending } from './sendToAll';

const [A, B, C] = ['A', 'B', 'C'].map(controlId => ({ controlId, index: 0 }));
const SECOND_UNIT = { ...A, index: 1 };

type Lamp = typeof A;
type Heard = [atMs: number, from: string, isAccepted?: boolean, index?: number];

/** Records what is sent at which time, and the result, for the given answers. */
async function course(units: Lamp[], heard: Heard[], options: Partial<Sending<Lamp>> = {}) {
  jest.useFakeTimers({ now: 0 });
  const sent: string[] = [];
  const answered: string[] = [];
  let isListening = false;
  const ending = sendToAll(units, {
    send: ({ controlId, index }) => sent.push(`${Date.now()} ${controlId}${index || ''}`),
    listen(take) {
      isListening = true;
      for (const [atMs, from, isAccepted = true, index] of heard) setTimeout(() => isListening && take(from, isAccepted, index), atMs);
      return () => void (isListening = false);
    },
    onAnswer: ({ controlId, index }, isAccepted) => answered.push(`${controlId}${index || ''} ${isAccepted ? 'yes' : 'no'}`),
    ...options,
  }).then(left => ({ left: left.map(({ controlId }) => controlId).join(''), endMs: Date.now() }));
  await jest.advanceTimersByTimeAsync(60_000);
  jest.useRealTimers();
  expect(isListening).toBe(false);
  return { sent: sent.join(', '), answered: answered.join(', '), ...(await ending) };
}

const oneByOne = { isOneByOne: true, times: 1, waitMs: 2000 };

test.each<[string, Lamp[], Heard[], Partial<Sending<Lamp>>, string, string, string, number]>([
  ['without units it ends at once', [], [], {}, '', '', '', 0],
  ['it ends when all units have answered', [A, B], [[50, 'B'], [80, 'A']], {}, '0 A, 0 B', 'B yes, A yes', '', 80],
  ['only units that don\'t answer are sent to again, a while after the last answer', [A, B, C], [[100, 'A'], [3500, 'B']], {}, '0 A, 0 B, 0 C, 3100 B, 3100 C, 6500 C', 'A yes, B yes', 'C', 9500],
  ['a rejection is final and doesn\'t stop the other units', [A, B], [[100, 'A', false], [3200, 'B']], {}, '0 A, 0 B, 3100 B', 'A no, B yes', 'A', 3200],
  ['unknown devices and repeated answers are ignored', [A, B], [[100, 'A'], [200, 'A'], [300, 'X']], { times: 1 }, '0 A, 0 B', 'A yes', 'B', 3100],
  ['answers from before the request are ignored', [A, B, C], [[10, 'C'], [20, 'A'], [40, 'B'], [90, 'C']], { pauseMs: 30 }, '0 A, 30 B, 60 C', 'A yes, B yes, C yes', '', 90],
  ['the units of one device answer separately', [A, SECOND_UNIT], [[50, 'A', true, 1], [60, 'A', true, 1]], { times: 1 }, '0 A, 0 A1', 'A1 yes', 'A', 3050],
  ['an answer without a unit counts for the first one that is still waiting', [A, SECOND_UNIT], [[50, 'A'], [60, 'A']], {}, '0 A, 0 A1', 'A yes, A1 yes', '', 60],
  ['one by one, a late answer still counts', [A, B, C], [[2500, 'A'], [2600, 'B'], [2700, 'C']], oneByOne, '0 A, 2000 B, 2600 C', 'A yes, B yes, C yes', '', 2700],
  ['nothing more is sent after the page has closed', [A, B, C], [[500, 'A']], { ...oneByOne, goesOn: () => Date.now() < 1000 }, '0 A, 500 B', 'A yes', 'BC', 2500],
  ['answers are ignored after the user has switched homes', [A, B, C], [[100, 'A'], [200, 'B']], { onAnswer: () => void (AppGlobals.UUID = 'other') }, '0 A, 0 B, 0 C', '', 'ABC', 3100],
])('sending to several units: %s', async (_, units, heard, options, sent, answered, left, endMs) => {
  expect(await course(units, heard, options)).toEqual({ sent, answered, left, endMs });
});

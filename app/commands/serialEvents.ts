import { AppGlobals } from '../core/AppGlobals';
import { controlAddress } from '../mesh/control/addressing';
import { MORE, vendorAnswerOf } from '../mesh/control/ask';
import { learning, type SerialEvent, serialEvents, type ToldEvent } from '../mesh/frames/serialModules';
import { QxBleApi } from '../mesh/QxBleApi';

/** Events on a wired line that a module treats as key presses. */

function tell(btAddr: string, frame: number[]): void {
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, serialEvents.operation, frame);
}

const TIMES = 3;
const TORN = Symbol('torn');

/** Undefined if the module doesn't answer, or if parts of its table are lost at every attempt. */
export async function readSerialEvents(btAddr: string): Promise<ToldEvent[] | undefined> {
  for (let times = TIMES; times > 0; times--) {
    const table = await readTable(btAddr);
    if (table !== TORN) return table;
  }
  return undefined;
}

async function readTable(btAddr: string): Promise<ToldEvent[] | typeof TORN | undefined> {
  let table: number[] = [];
  let next = 0;
  const read = await vendorAnswerOf(btAddr, serialEvents.operation, () => tell(btAddr, serialEvents.get()), data => {
    const packet = serialEvents.readPacket(data);
    if (!packet) return undefined;
    if (packet.number === 0) [table, next] = [[], 0];
    if (packet.number === next) {
      table.push(...packet.slice);
      next++;
    }
    if (!packet.isLast) return MORE;
    return packet.number === next - 1 ? serialEvents.readTable(table) : TORN;
  });
  return read ?? (next ? TORN : undefined);
}

/** Resolves with true if the module has accepted the event. An event without a frame deletes the one that the button has. */
export const writeSerialEvent = async (btAddr: string, event: SerialEvent): Promise<boolean> =>
  await vendorAnswerOf(btAddr, serialEvents.operation, () => tell(btAddr, serialEvents.set.make(event)), serialEvents.verdict) ?? false;

/** While learning is on, the module reports what it receives on its line. */
export const setLearning = (btAddr: string, isOn: boolean): void => tell(btAddr, learning.make({ isOn: Number(isOn) }));

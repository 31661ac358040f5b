import { AppGlobals } from '../core/AppGlobals';
import { controlAddress } from '../mesh/control/addressing';
import { MORE, vendorAnswerOf } from '../mesh/control/ask';
import { learning, type SerialEvent, serialEvents } from '../mesh/frames/serialModules';
import { QxBleApi } from '../mesh/QxBleApi';

/** What a module on a wired line takes for key presses. */

function tell(btAddr: string, frame: number[]): void {
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, serialEvents.operation, frame);
}

/** Undefined when the module stays silent, or a part of its table is missing: what it has then is unknown. */
export function readSerialEvents(btAddr: string): Promise<SerialEvent[] | undefined> {
  let table: number[] = [];
  let next = 0;
  return vendorAnswerOf(btAddr, serialEvents.operation, () => tell(btAddr, serialEvents.get()), data => {
    const packet = serialEvents.readPacket(data);
    if (!packet) return undefined;
    if (packet.number === 0) [table, next] = [[], 0];
    if (packet.number !== next) return undefined;
    table.push(...packet.slice);
    next++;
    return packet.isLast ? serialEvents.readTable(table) : MORE;
  });
}

/** Whether the module has taken it. Without a frame it forgets the button's event. */
export const writeSerialEvent = async (btAddr: string, event: SerialEvent): Promise<boolean> =>
  await vendorAnswerOf(btAddr, serialEvents.operation, () => tell(btAddr, serialEvents.set.make(event)), serialEvents.verdict) ?? false;

/** While it learns, it tells what it hears on its line. */
export const setLearning = (btAddr: string, isOn: boolean): void => tell(btAddr, learning.make({ isOn: Number(isOn) }));

import { vendorOpcode, VENDOR_OP_BLE_MODULE } from '../../../app/mesh/frames/operations';
import { learnedAnswer, learning, type SerialEvent, serialEvents, serialLine } from '../../../app/mesh/frames/serialModules';
import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/setting';
import { panelKeys } from '../abilities/panelKeys';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import type { Device } from '../Device';
import { buttons } from './buttons';

const SLICE = 24;

const eventsOf = ({ state }: Device): SerialEvent[] => (state.settings.events ??= []) as SerialEvent[];

function tellEvents(device: Device): number[] {
  const table = serialEvents.table(eventsOf(device));
  const packets = Math.max(1, Math.ceil(table.length / SLICE));
  for (let i = 0; i < packets; i++) {
    device.answerVendor(vendorOpcode(VENDOR_OP_BLE_MODULE), serialEvents.packet(i, i === packets - 1, table.slice(i * SLICE, (i + 1) * SLICE)));
  }
  return [];
}

/** A frame arrives on the module's wired line. */
export function hearLine(device: Device, heard: number[]): void {
  if (device.isOffline) return;
  if (device.state.settings.isLearning) device.answerVendor(vendorOpcode(VENDOR_OP_BLE_MODULE), learnedAnswer(heard));
  const event = eventsOf(device).find(known => String(known.heard) === String(heard));
  if (!event) return;
  device.press(event.button);
  device.release(event.button);
}

/** Translates the frames on its line to key presses. */
export const serialModule: Behaviour = together(buttons, panelKeys, {
  vendor: {
    [VENDOR_OP_BLE_MODULE]: [
      keeps('line', serialLine, { baudRate: 9600, dataBits: 2, parity: 1, stopBits: 1 }),
      (device, data) => (data[0] === serialEvents.get()[0] ? tellEvents(device) : undefined),
      (device, data) => {
        const written = serialEvents.set.read(data);
        if (!written) return undefined;
        const others = eventsOf(device).filter(({ button }) => button !== written.button);
        device.state.settings.events = written.heard.length ? [...others, written] : others;
        return serialEvents.answerStatus(ANSWER_ACCEPTED);
      },
      (device, data) => {
        const reported = learning.read(data);
        if (reported) device.state.settings.isLearning = reported.isOn === 1;
        return reported && [];
      },
    ],
  },
});

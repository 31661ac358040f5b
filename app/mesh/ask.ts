import { events } from '../core/events';
import { controlAddress } from './MeshUtil/addressing';
import { sendSetting } from './MeshUtil/vendorChannel';
import { senderAddress } from './MeshUtil/vendorReplies/sender';

type Read<Answer> = (data: readonly number[]) => Answer | undefined;

/** Sends a frame and waits for this device's answer to it. Undefined when it stays silent. */
function exchange<Answer>(btAddr: string, frame: number[], read: Read<Answer>, waitMs: number): Promise<Answer | undefined> {
  return new Promise(resolve => {
    const end = (answer?: Answer) => {
      clearTimeout(timer);
      stop();
      resolve(answer);
    };
    const timer = setTimeout(end, waitMs);
    const stop = events.on('vendor_data_received', reply => {
      const answer = senderAddress(reply) === btAddr ? read(reply.data) : undefined;
      if (answer !== undefined) end(answer);
    });
    sendSetting(controlAddress(btAddr), frame);
  });
}

export const ask = <Answer>(btAddr: string, setting: { get(): number[]; read: Read<Answer> }, waitMs = 5000) =>
  exchange(btAddr, setting.get(), setting.read, waitMs);

export const write = <Value, Answer>(btAddr: string, setting: { set(value: Value): number[]; read: Read<Answer> }, value: Value, waitMs = 5000) =>
  exchange(btAddr, setting.set(value), setting.read, waitMs);

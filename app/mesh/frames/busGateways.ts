import { frame, restBytes, u8, type Frame } from '../../core/frame';
import { checkSum } from '../BleUtil/bytes';

/** Wired installations: relay and dimming modules behind a gateway that the phone reaches without the mesh. */

export const BUS_MODULE_RELAY = 0;
export const BUS_MODULE_DIMMING = 1;

const START = [0xfe, 0x55];
/** Bytes before the payload: start marker and length. A checksum follows the payload. */
const HEAD = 3;

/** Frames between the phone and a gateway, in both directions. */
export const BusFrame = {
  make(payload: readonly number[]): number[] {
    const bytes = [...START, payload.length + 2, ...payload];
    return [...bytes, checkSum(bytes)];
  },

  /** Payloads of all complete frames in the received data. A value may look like the start marker, so only the length tells where a frame ends. */
  read(data: readonly number[]): number[][] {
    const payloads: number[][] = [];
    for (let at = 0; at < data.length;) {
      const end = at + data[at + 2] + 2;
      const isWhole = START.every((byte, i) => data[at + i] === byte) && end > at + HEAD && (end === data.length || data[end] === START[0]);
      if (isWhole) payloads.push(data.slice(at + HEAD, end - 1));
      at = isWhole ? end : at + 1;
    }
    return payloads;
  },
};

const addressed = frame([], { id: u8, content: restBytes });

/** Puts an id before the content: the gateway's in requests, the module's in reports. */
function behindId<Value extends object>(content: Frame<Value>): Frame<Value & { id: number }> {
  return {
    make: value => addressed.make({ id: value.id, content: content.make(value) }),
    read(payload) {
      const outer = addressed.read(payload);
      const value = outer && content.read(outer.content);
      return value && { ...value, id: outer.id };
    },
  };
}

export const busStatusRequest = behindId(frame([0xad], {}));

/** One value for each channel of the module. */
export const busControl = behindId(frame([0xaf], { moduleId: u8, values: restBytes }));
/** Leaves the channel unchanged. */
export const BUS_VALUE_KEEP = 0xff;
export const busChannelCount = (type: number): number => (type === BUS_MODULE_RELAY ? 8 : 4);
export const changeOne = (type: number, channel: number, value: number): number[] =>
  Array.from({ length: busChannelCount(type) }, (_, index) => (index === channel ? value : BUS_VALUE_KEEP));

const status = behindId(frame([0xae], { type: u8, pairs: restBytes }));

export interface BusStatus {
  /** Id of the module. */
  id: number;
  type: number;
  values: number[];
}

/** Each value is followed by an unused byte. */
export const busStatus: Frame<BusStatus> = {
  make: ({ id, type, values }) => status.make({ id, type, pairs: values.flatMap(value => [value, 0]) }),
  read(payload) {
    const read = status.read(payload);
    // Any type other than relay counts as dimming.
    return read && { id: read.id, type: read.type ? BUS_MODULE_DIMMING : BUS_MODULE_RELAY, values: read.pairs.filter((_, index) => index % 2 === 0) };
  },
};

const FULL = 250;

export const busLevel = (percent: number): number => Math.floor((percent * FULL) / 100);
export const switchedValue = (type: number, onOff: boolean): number => (!onOff ? 0 : type === BUS_MODULE_RELAY ? 1 : FULL);

/** State of a channel with this value. */
export function busState(type: number, value: number): { onOff: boolean; level: number } {
  if (type === BUS_MODULE_RELAY) return { onOff: value === 1, level: value === 1 ? 100 : 0 };
  return { onOff: value > 0, level: Math.floor((value * 100) / FULL) };
}

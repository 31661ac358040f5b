import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/setting';
import type { VendorCommand } from '../commands';
import type { Device } from '../Device';

/** A value that a device reports, in the frames that the app declares. */
interface Told<Value> {
  get(): number[];
  answer(value: Value): number[];
}

interface Kept<Value, Written> extends Told<Value> {
  readSet(data: readonly number[]): Written | undefined;
  /** Missing for settings that devices don't acknowledge. */
  answerStatus?(status: number): number[];
}

type Initial<Value> = Value | ((device: Device) => Value);

const initialOf = <Value>(device: Device, initial: Initial<Value>): Value => (initial instanceof Function ? initial(device) : initial);

const isAsked = (declared: Told<never>, data: number[]) => (data[0] & 0xff) === declared.get()[0];

/** Answers a request with the value. A device without that value doesn't answer. */
export function tells<Value>(declared: Told<Value>, valueOf: (device: Device) => Value | undefined): VendorCommand {
  return (device, data) => {
    const value = isAsked(declared, data) ? valueOf(device) : undefined;
    return value && declared.answer(value);
  };
}

/** Undefined if the message is about something else. */
function exchange<Value, Written>(
  settings: Record<string, unknown>, name: string, declared: Kept<Value, Written>, initial: Value, data: number[],
  taken: (written: Written) => Value | void,
): number[] | undefined {
  const now = (settings[name] as Value | undefined) ?? initial;
  if (isAsked(declared, data)) return declared.answer(now);
  const written = declared.readSet(data);
  if (!written) return undefined;
  settings[name] = taken(written) ?? { ...now, ...written };
  return declared.answerStatus?.(ANSWER_ACCEPTED) ?? [];
}

/** Stores a setting, reports it on request and confirms new values. Settings that share an answer share a name. */
export function keeps<Value, Written>(
  name: string, declared: Kept<Value, Written>, initial: Initial<Value>, taken?: (device: Device, written: Written) => Value | void,
): VendorCommand {
  return (device, data) =>
    exchange(device.state.settings, name, declared, initialOf(device, initial), data, written => taken?.(device, written));
}

/** Like `keeps`, for a setting that each unit has for itself. */
export function unitKeeps<Value>(name: string, declared: Kept<Value, Value>, initial: Value): VendorCommand {
  return (_device, data, unit) => exchange(unit.state.settings, name, declared, initial, data, written => written);
}

import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/setting';
import type { VendorCommand } from '../commands';
import type { Device } from '../Device';

/** What a device tells, as the app declares its frames. */
interface Told<Value> {
  get(): number[];
  answer(value: Value): number[];
}

interface Kept<Value, Written> extends Told<Value> {
  readSet(data: readonly number[]): Written | undefined;
  /** Missing where a device takes a value without a word. */
  answerStatus?(status: number): number[];
}

type Initial<Value> = Value | ((device: Device) => Value);

const initialOf = <Value>(device: Device, initial: Initial<Value>): Value => (initial instanceof Function ? initial(device) : initial);

const isAsked = (declared: Told<never>, data: number[]) => (data[0] & 0xff) === declared.get()[0];

/** The device tells it when it is asked; one that has no such value stays silent. */
export function tells<Value>(declared: Told<Value>, valueOf: (device: Device) => Value | undefined): VendorCommand {
  return (device, data) => {
    const value = isAsked(declared, data) ? valueOf(device) : undefined;
    return value && declared.answer(value);
  };
}

/** Undefined when the message is about something else. */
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

/** The device keeps the setting, tells it when asked and confirms a new value. Settings that share an answer share a name. */
export function keeps<Value, Written>(
  name: string, declared: Kept<Value, Written>, initial: Initial<Value>, taken?: (device: Device, written: Written) => Value | void,
): VendorCommand {
  return (device, data) =>
    exchange(device.state.settings, name, declared, initialOf(device, initial), data, written => taken?.(device, written));
}

/** The same for a setting that each unit has for itself. */
export function unitKeeps<Value>(name: string, declared: Kept<Value, Value>, initial: Value): VendorCommand {
  return (_device, data, unit) => exchange(unit.state.settings, name, declared, initial, data, written => written);
}

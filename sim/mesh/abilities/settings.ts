import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/fields';
import type { VendorCommand } from '../commands';
import type { Device } from '../Device';

/** A setting as the app declares its frames. */
interface Declared<Answered, Written> {
  get(): number[];
  readSet(data: readonly number[]): Written | undefined;
  answer(values: Answered): number[];
  answerStatus?(status: number): number[];
}

type Taken<Answered, Written> = (device: Device, written: Written) => Answered | void;

/** Undefined when the message is about something else. */
function exchange<Answered, Written>(
  settings: Record<string, unknown>, name: string, declared: Declared<Answered, Written>, initial: Answered, data: number[],
  taken: (written: Written) => Answered | void,
): number[] | undefined {
  if ((data[0] & 0xff) === declared.get()[0]) return declared.answer((settings[name] as Answered | undefined) ?? initial);
  const written = declared.readSet(data);
  if (!written) return undefined;
  const value = taken(written) ?? (written as unknown as Answered);
  settings[name] = value;
  return declared.answerStatus?.(ANSWER_ACCEPTED) ?? declared.answer(value);
}

/** The device keeps the setting, tells it when asked and confirms a new value. */
export function keeps<Answered, Written>(
  name: string, declared: Declared<Answered, Written>, initial: Answered, taken?: Taken<Answered, Written>,
): VendorCommand {
  return (device, data) => exchange(device.state.settings, name, declared, initial, data, written => taken?.(device, written));
}

/** The same for a setting that each unit has for itself. */
export function unitKeeps<Value>(name: string, declared: Declared<Value, Value>, initial: Value): VendorCommand {
  return (_device, data, unit) => exchange(unit.state.settings, name, declared, initial, data, written => written);
}

import { ANSWER_ACCEPTED } from '../../../app/mesh/frames/fields';
import type { Device } from '../Device';
import type { VendorCommand } from '../commands';

/** A setting as the app declares its frames. */
interface Declared<Answered, Written> {
  get(): number[];
  readSet(data: readonly number[]): Written | undefined;
  answer(values: Answered): number[];
  answerStatus?(status: number): number[];
}

/** The device keeps the setting, tells it when asked and confirms a new value. */
export function keeps<Answered, Written>(
  name: string, declared: Declared<Answered, Written>, initial: Answered, taken?: (device: Device, written: Written) => Answered | void,
): VendorCommand {
  const [question] = declared.get();
  return (device, data) => {
    const { settings } = device.state;
    if ((data[0] & 0xff) === question) return declared.answer((settings[name] as Answered | undefined) ?? initial);
    const written = declared.readSet(data);
    if (!written) return undefined;
    const value = taken?.(device, written) ?? (written as unknown as Answered);
    settings[name] = value;
    return declared.answerStatus?.(ANSWER_ACCEPTED) ?? declared.answer(value);
  };
}

import type { Choice } from '../../components/SettingRows';
import type { MessageKey } from '../../core/MessageCatalog';
import { dataBitsOf, type SerialLine } from '../../mesh/frames/serialModules';

export type Parameter = keyof SerialLine;

const numbers = (...values: number[]): Choice<number>[] => values.map(value => ({ value, name: String(value) }));

/** The settings of a module's wired line, in the order in which they are shown. Parity is called the same in every language. */
export const parameters: Readonly<Record<Parameter, { title: MessageKey; choices: readonly Choice<number>[] }>> = {
  baudRate: { title: 'baud_rate', choices: numbers(9600, 19_200, 38_400, 57_600, 115_200) },
  dataBits: { title: 'data_bits', choices: [1, 2].map(value => ({ value, name: String(dataBitsOf(value)) })) },
  parity: { title: 'checksum_value', choices: ['None', 'Even', 'Odd'].map((name, index) => ({ value: index + 1, name })) },
  stopBits: { title: 'stop_bits', choices: numbers(1, 2) },
};

/** Rates can be others than those that are offered. */
export const parameterText = (parameter: Parameter, value: number): string =>
  parameters[parameter].choices.find(choice => choice.value === value)?.name ?? (parameter === 'parity' ? 'None' : String(parameter === 'dataBits' ? dataBitsOf(value) : value));

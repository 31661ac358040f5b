import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { pinAssignment } from '../../mesh/frames/lamps';

/** Which output of a driver carries which light. Drivers have two outputs or five. */

export type Wiring = (typeof pinAssignment.unset)['wiring'];

/** What is chosen: the output for the cool or the warm white, or for the only light that a driver has. */
export type Wire = 'cool' | 'warm' | 'only';

const ofTwo: Record<'white' | 'only', readonly MessageKey[]> = { white: ['wiring_mode_tip1', 'wiring_mode_tip2'], only: ['wiring_mode_tip3', 'wiring_mode_tip4'] };
const colours = ['wiring_mode_tip5', 'wiring_mode_tip6', 'wiring_mode_tip7'] as const;
const ofFive: typeof ofTwo = { white: ['wiring_mode_tip8', 'wiring_mode_tip9', ...colours], only: ['wiring_mode_tip3', 'wiring_mode_tip4', ...colours] };

const isPair = ({ factory }: Wiring) => factory.length === 2;

/** Both whites of a driver with two outputs are one choice: as they are, or exchanged. */
export const wiresOf = (wiring: Wiring, isOnlyCtl: boolean): Wire[] => (!isOnlyCtl ? ['only'] : isPair(wiring) ? ['cool'] : ['cool', 'warm']);

export const wiringChoices = (wiring: Wiring, wire: Wire): { value: number; name: string }[] =>
  (isPair(wiring) ? ofTwo : ofFive)[wire === 'only' ? 'only' : 'white'].map((key, value) => ({ value, name: MessageCatalog.t(key) }));

/** The current choice; -1 if the wiring matches none. */
export function wiringChoice(wiring: Wiring, wire: Wire): number {
  const { factory, present } = wiring;
  if (isPair(wiring)) return String(factory) === String(present) ? 0 : 1;
  return wire === 'only' ? present.indexOf(factory[0]) : factory.indexOf(present[wire === 'cool' ? 0 : 1]);
}

/** The outputs' codes as the driver gets them, each once. */
export function rewired(wiring: Wiring, wire: Wire, choice: number): number[] {
  const { factory, present } = wiring;
  if (isPair(wiring)) return choice ? [factory[1], factory[0]] : factory;
  const chosen = factory[choice];
  if (wire === 'only') return factory.map((code, i) => (i === 0 ? chosen : i === choice ? factory[0] : code));
  const [cool, warm] = present;
  // Where the other white has the chosen output, they change places.
  const whites = wire === 'cool' ? [chosen, warm === chosen ? cool : warm] : [cool === chosen ? warm : cool, chosen];
  return [...whites, ...factory.filter(code => !whites.includes(code))];
}

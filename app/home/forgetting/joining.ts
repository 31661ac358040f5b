import type { NumberOfHome } from '../../core/types/home';
import { nameOfNumber } from './numbers';

/** Who has joined which group, or was given a part in which scene, by a person's will, while the server may not know it yet. */
const joined = new Map<string, Set<string>>();

export function noteJoining(home: string, bdAddr: string, number: NumberOfHome): void {
  const place = nameOfNumber(number, home);
  joined.set(place, (joined.get(place) ?? new Set()).add(bdAddr));
}

export const hasJoined = (home: string, bdAddr: string, number: NumberOfHome): boolean => !!joined.get(nameOfNumber(number, home))?.has(bdAddr);

/** The scene or the group is gone. */
export const endJoining = (home: string, number: NumberOfHome): void => void joined.delete(nameOfNumber(number, home));

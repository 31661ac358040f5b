import { grouped } from '../../../core/grouped';
import type { UnitTile } from '../../lights/tiles/types';

/** A signal that the phone has received from a device. */
export interface Signal {
  btAddr: string;
  /** In dBm. */
  rssi: number;
}

/** Weaker than any signal that was received. */
const UNHEARD = -100;

/** The mean signal strength of each device, in whole dBm. */
function meanSignals(signals: readonly Signal[]): Map<string, number> {
  const heard = grouped(signals, ({ btAddr }) => btAddr);
  return new Map([...heard].map(([btAddr, all]) => [btAddr, Math.trunc(all.reduce((sum, { rssi }) => sum + rssi, 0) / all.length)]));
}

/** The strongest first; equal ones keep their order. Of a device with several lamps, only the first counts as near. */
export function nearestFirst(lamps: readonly UnitTile[], signals: readonly Signal[]): UnitTile[] {
  const means = meanSignals(signals);
  const strengths = new Map<UnitTile, number>();
  for (const lamp of lamps) {
    strengths.set(lamp, means.get(lamp.controlId) ?? UNHEARD);
    means.delete(lamp.controlId);
  }
  return [...lamps].sort((one, other) => strengths.get(other)! - strengths.get(one)!);
}

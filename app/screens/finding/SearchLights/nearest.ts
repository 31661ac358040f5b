import { grouped } from '../../../core/grouped';
import type { UnitTile } from '../../lights/tiles/types';

/** What the phone has heard of a device. */
export interface Signal {
  btAddr: string;
  /** In dBm. */
  rssi: number;
}

/** Behind whatever was heard. */
const UNHEARD = -100;

/** How strong each device was in the mean, in whole dBm. */
function meanSignals(signals: readonly Signal[]): Map<string, number> {
  const heard = grouped(signals, ({ btAddr }) => btAddr);
  return new Map([...heard].map(([btAddr, all]) => [btAddr, Math.trunc(all.reduce((sum, { rssi }) => sum + rssi, 0) / all.length)]));
}

/** The strongest first. Of a device with several lamps only the first comes forward; what is as strong keeps its order. */
export function nearestFirst(lamps: readonly UnitTile[], signals: readonly Signal[]): UnitTile[] {
  const means = meanSignals(signals);
  const strengths = new Map<UnitTile, number>();
  for (const lamp of lamps) {
    strengths.set(lamp, means.get(lamp.controlId) ?? UNHEARD);
    means.delete(lamp.controlId);
  }
  return [...lamps].sort((one, other) => strengths.get(other)! - strengths.get(one)!);
}

import type { FirmwareImage } from './FirmwareImage';
import type { Steps } from './Upgrade';

/** How one kind of devices takes new firmware. */
export interface Protocol {
  /** Whoever can be written to here speaks it. */
  offeredAs: string;
  /** `report` hears how much has been sent, in percent. */
  steps(image: FirmwareImage, mtu: number, report: (percent: number) => void): Steps;
}

/** No link carries less; some phones never tell how much theirs does. */
export const SMALLEST_MTU = 8;
export const blockBytes = (mtu: number): number => (mtu < SMALLEST_MTU ? 20 : mtu);

import type { FirmwareImage } from './FirmwareImage';
import type { Steps } from './Upgrade';

/** The upgrade protocol of one kind of devices. */
export interface Protocol {
  /** Devices with this characteristic support the protocol. */
  characteristic: string;
  /** `report` receives the progress in percent. */
  steps(image: FirmwareImage, mtu: number, report: (percent: number) => void): Steps;
}

/** No link has a smaller MTU. A smaller value means that the phone hasn't reported it, as some never do. */
export const SMALLEST_MTU = 8;
export const blockBytes = (mtu: number): number => (mtu < SMALLEST_MTU ? 20 : mtu);

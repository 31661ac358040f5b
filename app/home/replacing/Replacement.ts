import type { MessageKey } from '../../core/MessageCatalog';
import type { OldSettings } from './oldSettings';

export interface Replacement {
  /** Address of the broken device. */
  btAddr: string;
  /** The new device, as found by the scan. `units` is only known in the mesh; `appId` only over the direct link, for panels with loads. */
  found: { btAddr: string; pid: number; cid: number; level: number; appId?: number; units?: number };
  /** Reads what the home knows of the old device. */
  read(): Promise<OldSettings>;
  /** Without the direct link everything goes through the temporary mesh. */
  isWithoutLink?: boolean;
  /** The overlay while the new device is added. */
  loading?: number;
}

/** A message, or the server's own text. */
export type Reason = MessageKey | { text: string };

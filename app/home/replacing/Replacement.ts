import type { MessageKey } from '../../core/MessageCatalog';
import type { OldSettings } from './oldSettings';

export interface Replacement {
  /** Of the device that is dead. */
  btAddr: string;
  /** The new one, as the scan found it. It tells its units in the mesh, and a panel with loads its firmware over the direct link. */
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

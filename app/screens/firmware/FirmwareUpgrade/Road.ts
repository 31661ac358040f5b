import type { MessageKey } from '../../../core/MessageCatalog';
import type { Screen } from '../../../core/Screen';

/** One offer of new firmware, and the device that it is meant for. */
export interface FirmwareUpgradeParams {
  /** 0: the own firmware of a gateway, beside that of its Bluetooth. */
  appId: number;
  /** "61904 2.4" */
  currentVersion: string;
  newVersion: string;
  versionMajor: number | string;
  versionMinor: number | string;
  /** Empty where a gateway finds its image by itself. */
  uri: string;
  /** Where all images of the list are that led here: a gateway upgrades the whole mesh from them. */
  uris: string[];
  descriptions: string[] | string;
  /** Empty when every device of the kind is meant. */
  btAddr: string;
  pid?: number;
  cid?: number;
  /** For the controller behind the device's Bluetooth. */
  isMcu?: boolean;
  /** The page that led here has closed already. */
  isAlone?: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    FirmwareUpgrade: FirmwareUpgradeParams;
  }
}

/** The page that runs an upgrade, as its roads see it. Listeners and timers that they begin on it end with it. */
export interface Runner extends Pick<Screen<object, FirmwareUpgradeParams>, 'params' | 'on' | 'after' | 'cancel' | 'isPending' | 'endWith' | 'isMounted' | 'navigation'> {
  /** No upgrade runs on the page, nor has one ended well. */
  readonly canStart: boolean;
  /** Percent. The first one brings up the progress. */
  progress(percent: number): void;
  fail(): void;
  /** With what still goes on, if anything. */
  complete(goesOn?: MessageKey): void;
  /** What the person has to know at the end. The page closes with it, and the one that led here. */
  notice(text: MessageKey): void;
  /** Both pages close without a word. */
  close(): void;
}

/** One way on which new firmware reaches a device. */
export interface Road {
  start(): void;
  /** The page closes while it runs. */
  leave?(): void;
}

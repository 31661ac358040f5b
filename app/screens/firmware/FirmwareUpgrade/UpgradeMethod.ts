import type { MessageKey } from '../../../core/MessageCatalog';
import type { Screen } from '../../../core/Screen';

/** One offer of new firmware, and the device that it is meant for. */
export interface FirmwareUpgradeParams {
  /** 0: the gateway's own firmware, and not that of its Bluetooth module. */
  appId: number;
  /** App id and version, as in "61904 2.4". */
  currentVersion: string;
  newVersion: string;
  versionMajor: number | string;
  versionMinor: number | string;
  /** Empty where a gateway finds its image by itself. */
  uri: string;
  /** Addresses of all images on the page before. A gateway upgrades the whole mesh with them. */
  uris: string[];
  descriptions: string[] | string;
  /** Empty when every device of the kind is meant. */
  btAddr: string;
  pid?: number;
  cid?: number;
  /** For the controller behind the device's Bluetooth module. */
  isMcu?: boolean;
  /** The page that led here has closed already. */
  isAlone?: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    FirmwareUpgrade: FirmwareUpgradeParams;
  }
}

/** The page that runs an upgrade, as its `UpgradeMethod` sees it. Listeners and timers that a method starts on it end with the page. */
export interface Runner extends Pick<Screen<object, FirmwareUpgradeParams>, 'params' | 'on' | 'after' | 'cancel' | 'isPending' | 'addCleanup' | 'isMounted' | 'navigation'> {
  /** No upgrade is running on the page, and none has succeeded there. */
  readonly canStart: boolean;
  /** In percent. The first call shows the progress bar. */
  progress(percent: number): void;
  fail(): void;
  /** `goesOn`: what still goes on afterwards, if anything. */
  complete(goesOn?: MessageKey): void;
  /** Shows the user a final message. When it is closed, this page and the one before close too. */
  notice(text: MessageKey): void;
  /** Closes both pages without a message. */
  close(): void;
}

/** `UpgradeMethod`: a way to transfer new firmware to a device. */
export interface UpgradeMethod {
  start(): void;
  /** Called if the page closes during the upgrade. */
  leave?(): void;
}

import type { Clock } from './Clock';

/** A key that the gateway has to act on. */
export interface KeyPress {
  btAddr: string;
  /** Counted from 0. */
  key: number;
}

/**
 * What brokers need of the mesh. Frames are those that the app's bridge hands out and takes in
 * while it does not send by Bluetooth itself.
 */
export interface MeshRelay {
  receiveFrame(frame: number[], meshId: string): void;
  onFrame(listener: (frame: number[], meshId: string) => void): void;
  deviceCount(meshId: string): number;
}

/** A gateway's own scenes, for those who ask it over the mesh. */
export interface SceneRunner {
  readonly running: readonly { id: number }[];
  control(id: number, isStart: boolean): void;
}

export interface FirmwarePart {
  isForGateways: boolean;
  /** Stands before the parts of its content. */
  file?: string;
}

/** What a gateway needs besides. */
export interface GatewayMesh extends MeshRelay {
  takeFirmware(part: FirmwarePart, meshId: string): void;
  /** Its devices get the whole file from a gateway. */
  installFirmware(file: string, meshId: string): void;
  sceneRunnerOf: (meshId: string) => SceneRunner | undefined;
  /** The gateway says that other scenes run now. */
  tellOfScenes(meshId: string): void;
  /** The gateway says that an air unit behind it stands otherwise now. */
  tellOfAir(meshId: string): void;
  /** Firmware is on its way to devices of the mesh. */
  tellOfUpgrade(meshId: string): void;
  onKey(listener: (press: KeyPress, meshId: string) => void): void;
  hasHomeGateway(meshId: string): boolean;
  onHomeGateway(listener: (meshId: string) => void): void;
  /** Where the gateway of the mesh's home stands. */
  lanHostOf: (meshId: string) => string;
  readonly clock: Clock;
}

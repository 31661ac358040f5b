import type { Clock } from './Clock';

/** A key that the gateway has to act on. */
export interface KeyPress {
  btAddr: string;
  /** Counted from 0. */
  key: number;
}

/**
 * The mesh as brokers need it. The frames are those that the app's bridge emits and accepts while it
 * doesn't send over Bluetooth itself.
 */
export interface MeshRelay {
  receiveFrame(frame: number[], meshId: string): void;
  onFrame(listener: (frame: number[], meshId: string) => void): void;
  deviceCount(meshId: string): number;
}

/** A gateway's own scenes, for requests that arrive over the mesh. */
export interface SceneRunner {
  readonly running: readonly { id: number }[];
  control(id: number, isStart: boolean): void;
}

export interface FirmwarePart {
  isForGateways: boolean;
  /** File name, only in the message that precedes the content. */
  file?: string;
}

/** The mesh as gateways need it. */
export interface GatewayMesh extends MeshRelay {
  takeFirmware(part: FirmwarePart, meshId: string): void;
  /** Installs a firmware file that a gateway has sent to the devices of the mesh. */
  installFirmware(file: string, meshId: string): void;
  sceneRunnerOf: (meshId: string) => SceneRunner | undefined;
  /** Makes the gateway report that other scenes are running now. */
  tellOfScenes(meshId: string): void;
  /** Makes the gateway report that the state of one of its air units has changed. */
  tellOfAir(meshId: string): void;
  /** Makes the gateway report that it is sending firmware to devices of the mesh. */
  tellOfUpgrade(meshId: string): void;
  onKey(listener: (press: KeyPress, meshId: string) => void): void;
  hasHomeGateway(meshId: string): boolean;
  onHomeGateway(listener: (meshId: string) => void): void;
  /** LAN address of the gateway that belongs to the mesh's home. */
  lanHostOf: (meshId: string) => string;
  readonly clock: Clock;
}

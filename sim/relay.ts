/**
 * What brokers need of the mesh. Frames are those that the app's bridge hands out and takes in
 * while it does not send by Bluetooth itself.
 */
export interface MeshRelay {
  receiveFrame(frame: number[], meshId: string): void;
  onFrame(listener: (frame: number[], meshId: string) => void): void;
  deviceCount(meshId: string): number;
}

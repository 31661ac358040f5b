import { success, type Services } from './services';

interface SceneDocument {
  advancedScene: { id: number }[];
  schedule: unknown[];
  devices: unknown[];
}

/** Dynamic scenes, timers and key rules: one document for the whole home. */
export class GatewayScenes {
  document: SceneDocument = { advancedScene: [], schedule: [], devices: [] };
  running: { id: number }[] = [];
  /** Partner devices on the LAN and the scenes stored in them. */
  castrel = [{ uuid: 'castrel-1', scenes: [{ id: 1, name: 'Reading' }, { id: 2, name: 'Dinner' }] }];

  /** What the app exposes to HomeKit. */
  homekit: string[] = [];

  readonly services: Services = {
    '9090 GET /scene/config': () => ({ result: this.document, running: this.running, castrel: this.castrel }),
    '9090 POST /scene/config': ({ config }) => {
      try {
        this.document = JSON.parse(String(config)) as SceneDocument;
      } catch {
        return { success: false };
      }
      this.running = this.running.filter(({ id }) => this.has(id));
      return success;
    },
    '9090 POST /scene/control': ({ id, control, uuid }) => {
      if (control === 'castrelScene') {
        return { success: this.castrel.some(device => device.uuid === uuid && device.scenes.some(scene => scene.id === Number(id))) };
      }
      if (!this.has(Number(id))) return { success: false };
      this.running = this.running.filter(scene => scene.id !== Number(id));
      if (control === 'start') this.running.push({ id: Number(id) });
      return success;
    },
    '9090 GET /homekit/devices': () => ({ devices: this.homekit }),
    '9090 POST /homekit/devices': ({ devices }) => {
      this.homekit = (devices ?? []) as string[];
      return success;
    },
  };

  private has(id: number): boolean {
    return this.document.advancedScene.some(scene => Number(scene.id) === id);
  }
}

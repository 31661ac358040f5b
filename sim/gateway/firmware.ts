import { success, type Services } from './services';

const STEP = 20;
const INSTALLING_S = 5;

/** The gateway's own firmware, and the upgrades that it sends to mesh devices. */
export class GatewayFirmware {
  info = { majorVersion: 3, minorVersion: 9, sysVersion: 'Ubuntu 20.04.6 LTS', appId: 65535 };
  /** An update waits to be installed. */
  update = true;
  automatic = { auto_ota: false, ota_begin_hour: 0, ota_end_hour: 0 };
  status: 'ready' | 'running' | 'installing' = 'ready';
  /** Called when the gateway has restarted. */
  onRestart = () => {};
  /** Called when the gateway starts to send firmware to the devices of the mesh. */
  onUpgradeStart = () => {};
  /** Called when an image has reached its devices. `file` looks like "61904_2_5.bin". */
  onDelivered: (file: string) => void = () => {};
  after: (seconds: number, step: () => void) => void = (_, step) => step();

  /** Images that are being sent, with the progress in percent. */
  private images: { file: string; progress: number }[] = [];

  readonly services: Services = {
    '8096 GET /api/info/v1/currentVersion': () => ({ result: true, body: this.info }),
    '8096 PUT /api/info/v1/appId': ({ appId }) => {
      this.info.appId = Number(appId);
      return { result: true };
    },
    '8096 GET /api/upgrade/v1/check': () => ({
      result: true,
      body: this.update ? { update: true, majorVersion: this.info.majorVersion, minorVersion: this.info.minorVersion + 1, descriptions: ['Faster scenes'] } : { update: false },
    }),
    '8096 GET /api/upgrade/v1/status': () => ({ result: true, body: this.status }),
    '8096 GET /api/upgrade/v1/mqtt/status': () => ({ result: true, body: this.status }),
    '8096 PUT /api/upgrade/v1': () => {
      if (this.status !== 'ready') return { result: false };
      this.status = 'installing';
      this.after(INSTALLING_S, () => this.install());
      return { result: true };
    },
    '8096 GET /api/upgrade/v1/auto/OTA': () => ({ result: true, body: this.automatic }),
    '8096 PUT /api/upgrade/v1/auto/OTA': body => {
      Object.assign(this.automatic, body);
      return { result: true };
    },

    '9090 POST /ota/start': ({ urls }) => {
      this.images = ((urls ?? []) as string[]).map(url => ({ file: url.slice(url.lastIndexOf('/') + 1), progress: 0 }));
      this.onUpgradeStart();
      return success;
    },
    '9090 POST /ota/stop': () => {
      this.images = [];
      return success;
    },
    /** Each status request advances the upgrade by one step. A finished upgrade is reported once. */
    '9090 GET /ota/status': () => {
      const status = this.images.map(({ progress }) => ({ progress }));
      const current = this.images.find(({ progress }) => progress < 100);
      if (current) current.progress += STEP;
      else this.images = [];
      if (current?.progress === 100) this.onDelivered(current.file);
      return { status };
    },
  };

  private install(): void {
    if (this.update) this.info.minorVersion++;
    this.update = false;
    this.status = 'ready';
    this.onRestart();
  }
}

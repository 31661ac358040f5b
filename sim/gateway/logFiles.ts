import type { Services } from './services';

interface LogEntry {
  name: string;
  dir: boolean;
  size: number;
}

const entry = (name: string, size = 0): LogEntry => ({ name, dir: size === 0, size });

/** Log files of the gateway, and which of them were sent to the cloud. */
export class GatewayLogFiles {
  readonly uploaded: string[] = [];

  readonly services: Services = {
    '8100 GET /api-log/v1/paths': (_, query) => ({ filePathS: this.entriesOf(query.get('path') ?? '') }),
    '8100 POST /api-log/v1/logs': ({ path }) => this.upload(String(path)),
  };

  /** Every top-level folder has the same entries; its subfolders hold one file each. */
  entriesOf(path: string): LogEntry[] {
    const isInside = /\/(mesh|system)$/.test(path);
    return isInside ? [entry('today.log', 2048)] : [entry('mesh'), entry('system'), entry('gateway.log', 4096)];
  }

  upload(path: string): object {
    this.uploaded.push(path);
    return {};
  }
}

import type { BridgeDevice } from '../../core/types/mesh';
import type { CallName } from './types';

const NO_SCENE = -1;
const REFUSED = -1;
const ALLOWED = 0;

/** Answers the few synchronous calls, for bridges that can only answer asynchronously. */
export class BridgeMemory {
  private devices: BridgeDevice[] = [];
  private readonly sceneMarks = new Map<string, number>();
  private groupVersions = new Map<number, number>();

  constructor(private readonly phone = { hasHomekit: false, hasNfc: false }) {}

  hear(name: string, data: unknown): void {
    if (name === 'allDevices') this.devices = data as BridgeDevice[];
  }

  answer(name: CallName, values: readonly unknown[], isConnected: boolean): unknown {
    const device = () => this.devices.find(({ btAddrStr }) => btAddrStr === values[0]);
    const unit = `${values[0]}/${values[1]}`;
    switch (name) {
      case 'getVirtualAddr': return device()?.vAddr ?? [];
      case 'getDeviceBean': return device() ? JSON.stringify(device()) : '';
      case 'setDeviceSceneToggle': return void this.sceneMarks.set(unit, values[2] as number);
      case 'getDeviceSceneToggle': return this.sceneMarks.get(unit) ?? NO_SCENE;
      case 'initMeshGroupNameInfo':
        this.groupVersions = new Map((values[1] as { groupId: number; version: number }[]).map(({ groupId, version }) => [groupId, version]));
        return undefined;
      case 'clearMeshGroupNameInfo': return this.groupVersions.clear();
      case 'groupNameSetAll': return void this.groupVersions.set(values[0] as number, values[1] as number);
      case 'getCurrentGroupNameVersion': return this.groupVersions.get(values[0] as number) ?? 0;
      case 'getNextGroupNameVersion': return (this.groupVersions.get(values[0] as number) ?? 0) + 1;
      case 'sendPacket': return isConnected ? 0 : REFUSED;
      case 'homekitAuth': return this.phone.hasHomekit ? ALLOWED : REFUSED;
      case 'startSTNFC': return this.phone.hasNfc;
      case 'isAvilible': return false;
      case 'getPhoneMac': return '';
      default: return undefined;
    }
  }
}

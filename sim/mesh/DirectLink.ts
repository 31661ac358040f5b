import { byte2BtAddr } from '../../app/mesh/BleUtil/addresses';
import { PROFILE_CHARACTERISTIC, readProfilePacket } from '../../app/mesh/frames/profilePackets';
import type { Device } from './Device';
import type { Phone } from './Phone';
import { readContent, type Command } from './relayFrames';

const CONNECTED = 2;
const DISCONNECTED = 1;
const MTU = 247;
/** The first firmware whose devices understand what a panel with loads is asked over this link. */
const FIRST_PROFILE = 3;

/** A phone's own link to one device, past the mesh. */
export class DirectLink {
  private device?: Device;

  constructor(private readonly phone: Phone) {}

  leadsTo(address: readonly number[]): boolean {
    return !!this.device && String(this.device.addressBytes) === String(address);
  }

  connect(address: string | readonly number[]): void {
    const btAddr = typeof address === 'string' ? address : byte2BtAddr([...address]);
    const { phone } = this;
    phone.after(phone.world.paceMs, () => {
      const device = phone.world.inReach(btAddr);
      if (!device || device.isUnlinkable || !phone.isBluetoothOn) return;
      this.device = device;
      phone.tell('onMtuChanged', MTU);
      phone.tell('onCharFound', { read: [], write: [PROFILE_CHARACTERISTIC] });
      phone.tell('onDeviceStatusChanged', { status: CONNECTED, addr: btAddr, vBtAddr: btAddr });
    });
  }

  /** By an address that the device no longer has, too. */
  disconnect(btAddr: string): void {
    if (!this.device) return;
    this.device = undefined;
    this.phone.tell('onDeviceStatusChanged', { status: DISCONNECTED, addr: btAddr, vBtAddr: btAddr });
  }

  write(packet: readonly number[], uuid: string): void {
    const { device, phone } = this;
    const content = uuid === PROFILE_CHARACTERISTIC ? readProfilePacket(packet) : undefined;
    if (!device || !content) return;
    const command = readContent(content) as Command | undefined;
    if (command) device.mesh?.perform(command);
    else if (device.state.profileVersion >= FIRST_PROFILE) phone.tell('onDataReceived', { uuid, data: [1] });
  }
}

import { byte2BtAddr } from '../../app/mesh/BleUtil/addresses';
import { firmwareInfo } from '../../app/mesh/frames/firmware';
import { PROFILE_CHARACTERISTIC, readProfilePacket } from '../../app/mesh/frames/profilePackets';
import { LinkState } from '../../app/mesh/QxBleApi/linkState';
import { PROFILE_VERSION } from '../data/homes';
import type { Device } from './Device';
import { FirmwareReceiver } from './FirmwareReceiver';
import type { Phone } from './Phone';
import { readContent, type Command } from './relayFrames';

const MTU = 247;
const VIRTUAL_BYTES = 4;
/** The first profile version whose devices understand the frame for panels with loads on this link. */
const FIRST_PROFILE = 3;

/** A phone's direct link to one device, outside the mesh. */
export class DirectLink {
  private device?: Device;
  private firmware?: FirmwareReceiver;

  constructor(private readonly phone: Phone) {}

  leadsTo(address: readonly number[]): boolean {
    return !!this.device && String(this.device.addressBytes) === String(address);
  }

  connect(address: string | readonly number[]): void {
    // Unlike a Bluetooth address, a virtual one is not reversed in frames.
    const named = typeof address === 'string' ? address : byte2BtAddr(address.length === VIRTUAL_BYTES ? [...address].reverse() : address);
    const { phone } = this;
    phone.after(phone.world.paceMs, () => {
      const device = phone.world.inReach(named);
      if (!device || device.isUnlinkable || !phone.isBluetoothOn) return;
      this.device = device;
      const { btAddr } = device;
      const firmware = (this.firmware = new FirmwareReceiver(device.firmware, {
        tell: (uuid, data) => phone.tell('onDataReceived', { uuid, data }),
        lose: () => this.disconnect(btAddr),
        installed(image) {
          const { state } = device;
          const own = firmwareInfo.read(image);
          state.profileVersion = PROFILE_VERSION;
          if (own?.appId === state.appId) state.version = { major: own.version[0], minor: own.version[1] };
        },
      }));
      phone.tell('onMtuChanged', MTU);
      phone.tell('onCharFound', { read: firmware.readable, write: [PROFILE_CHARACTERISTIC, ...firmware.offered] });
      phone.tell('onDeviceStatusChanged', { status: LinkState.READY, addr: btAddr, vBtAddr: btAddr });
    });
  }

  /** Also works with an address that the device no longer has. */
  disconnect(btAddr: string): void {
    if (!this.device) return;
    this.device = undefined;
    this.phone.tell('onDeviceStatusChanged', { status: LinkState.DISCONNECTED, addr: btAddr, vBtAddr: btAddr });
  }

  read(uuid: string): void {
    const { device, firmware, phone } = this;
    if (!device || !firmware?.readable.includes(uuid.toUpperCase())) return;
    const { appId, version: { major, minor } } = device.state;
    phone.tell('onCharRead', { uuid, data: firmwareInfo.make({ appId, version: [major, minor] }) });
  }

  write(packet: readonly number[], uuid: string): void {
    const { device, phone } = this;
    if (!device) return;
    phone.tell('onDataSent', { uuid, data: [...packet] });
    const content = uuid === PROFILE_CHARACTERISTIC ? readProfilePacket(packet) : undefined;
    if (!content) return this.firmware?.take(uuid, packet);
    const command = readContent(content) as Command | undefined;
    if (command) device.mesh?.perform(command);
    else if (device.state.profileVersion >= FIRST_PROFILE) phone.tell('onDataReceived', { uuid, data: [1] });
  }
}

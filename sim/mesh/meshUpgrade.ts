import type { FirmwarePart } from '../relay';
import type { Device } from './Device';
import type { Mesh } from './Mesh';
import type { Phone } from './Phone';

/** Firmware updates for all devices of a kind, as the phone's bridge sends them. */

const PROGRESS = 16;
const ACCEPTED = 0;
const REFUSED = 4;
const PARTS = 10;
const RESTART_S = 2;

/** Through gateways, the file name is sent first, and then the parts. */
const COMMAND = [3, 0, 0, 0, 0, 252];
const DATA = [3, 0, 0, 0, 0, 253];

/** `file`: application id and version, such as "61904_2_5.bin". */
export function sendFirmware(phone: Phone, file: string): void {
  const { mesh, sendsByBluetooth } = phone;
  const carry = (data: number[]) => !sendsByBluetooth && phone.tell('onDataGenerated', { uuid: '', data });
  carry([...COMMAND, ...Buffer.from(file)]);
  const step = (part: number) => phone.after(phone.world.paceMs, () => {
    if (phone.sendsByBluetooth !== sendsByBluetooth || phone.mesh !== mesh) return phone.tell('onOtaStatus', { status: REFUSED, percent: 0 });
    carry([...DATA, part]);
    phone.tell('onOtaStatus', { status: PROGRESS, percent: (100 * part) / PARTS });
    if (part < PARTS) return void step(part + 1);
    const isTaken = !sendsByBluetooth || (!!mesh && install(mesh, file));
    phone.tell('onOtaStatus', { status: isTaken ? ACCEPTED : REFUSED, percent: 100 });
  });
  step(1);
}

/** The gateway's side of an update. Firmware for the gateway itself uses other commands than firmware for its mesh. */
export class FirmwareRelay {
  private file = '';
  private isForGateways = false;
  private parts = 0;

  constructor(private readonly mesh: Mesh) {}

  take({ file, isForGateways }: FirmwarePart): void {
    if (file !== undefined) return void Object.assign(this, { file, isForGateways, parts: 0 });
    if (isForGateways !== this.isForGateways || ++this.parts < PARTS) return;
    this.install(this.file, isForGateways);
  }

  install(file: string, isForGateways = false): void {
    install(this.mesh, file, ({ state }) => (state.kind === 'gateway') === isForGateways);
  }
}

/** False if one of the devices refuses the image. */
function install(mesh: Mesh, file: string, isMeant: (device: Device) => boolean = () => true): boolean {
  const [appId, major, minor] = file.split(/[_.]/).map(Number);
  const devices = mesh.online.filter(device => device.state.appId === appId && isMeant(device));
  if (devices.some(({ firmware }) => firmware.refusesImage)) return false;
  for (const { state } of devices) state.version = { major, minor };
  mesh.miss(devices, RESTART_S);
  return true;
}

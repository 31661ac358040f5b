import type { Fault } from '../sim/installation';
import type { Device } from '../sim/mesh/Device';
import { pause } from './clock';
import type { Day, Step } from './Day';

const kinds: readonly Omit<Fault, 'route'>[] = [
  { kind: 'error', value: 'busy' }, { kind: 'status', value: 500 }, { kind: 'silence' }, { kind: 'slow', value: 4000 }, { kind: 'cut' },
];

/** Restores the power, unless the device was deleted meanwhile: then it leaves the mesh. */
export function restorePower(device: Device, { cloud }: Day['running']): void {
  const isKnown = cloud.data.homes.some(({ devices }) => devices.some(({ bdAddr }) => bdAddr === device.btAddr));
  if (!isKnown) return device.mesh?.dismiss(device);
  device.isOffline = false;
  device.report('pong', undefined);
}

/** Temporary faults, as in any home. Devices must still learn what was changed or deleted in the meantime, once they are back. */
export const troubles = {
  'has bad luck with the server'(_, { running: { installation } }, random) {
    const fault = { route: random.one(['GET /api-home', 'POST /api-home', 'PUT /api-home', 'DELETE /api-home', '/api-home'])!, ...random.one(kinds)!, times: 1 + random.below(3) };
    installation.faults.push(fault);
    return JSON.stringify(fault);
  },
  'has bad luck with the gateway'({ app: { AppGlobals } }, { running: { installation } }, random) {
    const fault = { route: `/lan/${AppGlobals.UUID}`, ...random.one(kinds)!, times: 1 + random.below(2) };
    installation.faults.push(fault);
    return JSON.stringify(fault);
  },
  /** The device's answers are lost for a while, though it may receive commands. */
  async 'stands beside a device that is silent for a while'(_, { running: { world }, unreached }, random) {
    const device = random.one([...world.meshes.values()].flatMap(({ online }) => online))!;
    device.isSilent = true;
    unreached.add(device.btAddr);
    void pause(20_000).then(() => {
      device.isSilent = false;
      device.report('pong', undefined);
    });
    return device.state.name;
  },
  /** Somebody has switched it off at the wall. */
  async 'cuts the power of a device for some minutes'(_, { running, unreached }, random) {
    const { world } = running;
    const device = random.one([...world.meshes.values()].flatMap(({ online }) => online).filter(({ isHomeGateway }) => !isHomeGateway))!;
    device.isOffline = true;
    unreached.add(device.btAddr);
    void pause(60_000 + random.below(180_000)).then(() => restorePower(device, running));
    return device.state.name;
  },
} satisfies Record<string, Step>;

export const hasHappened = ({ story }: Day, trouble: keyof typeof troubles): boolean => story.some(text => text.endsWith(trouble));

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { homeKitCode } from '../app/mesh/devices/homeKitCode';
import type { SimHome } from './data/homes';
import type { Installation } from './installation';
import type { Device } from './mesh/Device';
import type { MeshWorld } from './mesh/MeshWorld';

const PAGE = join(__dirname, 'rooms.html');
const FULL = 65535;
/** A room has three groups, for lights, curtains and sensors. Their ids are 32 apart. */
const GROUPS_APART = 32;
const GROUPS_PER_ROOM = 3;

const twoDigits = (value: number): string => String(value).padStart(2, '0');

const isLamp = ({ state }: Device): boolean => state.kind === 'light' || state.kind === 'curtain';
const isGateway = ({ state }: Device): boolean => state.kind === 'gateway';
const isTouched = ({ state }: Device): boolean => state.kind === 'sensor' || state.buttonCount > 0;

const cardOf = (device: Device) => ({
  btAddr: device.btAddr,
  name: device.state.name,
  kind: isLamp(device) ? 'lamp' : device.state.kind,
  isCurtain: device.state.kind === 'curtain',
  keys: device.state.buttonCount,
  /** Printed on its back. */
  homeKitCode: isGateway(device) ? homeKitCode(device.btAddr) : undefined,
  percent: Math.round((Math.max(...device.units.map(unit => unit.state.level)) / FULL) * 100),
});

/** The page at `/sim/rooms`, where a person presses keys and walks through the rooms. */
export function serveRooms(installation: Installation, world: MeshWorld, homes: readonly SimHome[]): void {
  const isInRoom = (room: number) => ({ units }: Device) =>
    units.some(({ state }) => state.groups.some(id => id < GROUPS_PER_ROOM * GROUPS_APART && id % GROUPS_APART === room));
  installation.route('page', '/sim/rooms/state', () => {
    const now = world.clock.now();
    const rooms = homes.flatMap(home => home.rooms.map(({ id, name }) => {
      const devices = home.meshes.flatMap(({ meshId }) => world.meshes.get(meshId)?.online ?? []).filter(isInRoom(id));
      return { name: `${home.name}: ${name}`, devices: [...devices.filter(isTouched), ...devices.filter(isLamp), ...devices.filter(isGateway)].map(cardOf) };
    }));
    return { body: { rooms, now: `${twoDigits(now.getHours())}:${twoDigits(now.getMinutes())}`, lux: world.clock.lux } };
  });
  installation.route('page', '/sim/rooms', () => ({ headers: { 'content-type': 'text/html;charset=UTF-8' }, body: readFileSync(PAGE, 'utf8') }));
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SimHome } from './data/homes';
import type { Installation } from './installation';
import type { Device } from './mesh/Device';
import type { MeshWorld } from './mesh/MeshWorld';

const PAGE = join(__dirname, 'rooms.html');
const FULL = 65535;
/** A room has a light, a curtain and a sensor face, each 32 ids after the other. */
const FACE = 32;
const FACES = 3;

const twoDigits = (value: number): string => String(value).padStart(2, '0');

const cardOf = ({ btAddr, state, units }: Device) => ({
  btAddr,
  name: state.name,
  kind: state.kind === 'light' || state.kind === 'curtain' ? 'lamp' : state.kind,
  keys: state.buttonCount,
  percent: Math.round((Math.max(...units.map(unit => unit.state.level)) / FULL) * 100),
});

/** The page at `/sim/rooms`, where a person presses keys and walks through the rooms. */
export function serveRooms(installation: Installation, world: MeshWorld, homes: readonly SimHome[]): void {
  const isInRoom = (room: number) => ({ units }: Device) => units.some(({ state }) => state.groups.some(id => id < FACES * FACE && id % FACE === room));
  installation.route('page', '/sim/rooms/state', () => {
    const now = world.clock.now();
    const rooms = homes.flatMap(home => home.rooms.map(({ id, name }) => ({
      name: homes.length > 1 ? `${home.name}: ${name}` : name,
      devices: home.meshes.flatMap(({ meshId }) => world.meshes.get(meshId)?.online ?? [])
        .filter(isInRoom(id)).filter(({ state }) => state.kind !== 'gateway' && state.kind !== 'HVAC').map(cardOf),
    })));
    return { body: { rooms, now: `${twoDigits(now.getHours())}:${twoDigits(now.getMinutes())}` } };
  });
  installation.route('page', '/sim/rooms', () => ({ headers: { 'content-type': 'text/html;charset=UTF-8' }, body: readFileSync(PAGE, 'utf8') }));
}

import type { HomekitAccessory } from '../../app/mesh/QxBleApi/events';
import type { BridgeCalls } from '../../app/mesh/QxBleApi/types';
import { appleHome } from '../data/homes';
import type { Device } from './Device';
import type { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

/** A device's entry in Apple Home, stored with the device. */
interface Accessory {
  home: string;
  room: string;
  name: string;
}

const [{ meshId }] = appleHome.meshes;
const ID = 'accessory-';

/** The second one has no gateway yet. */
const homes = [
  { uuid: 'apple-home-1', name: appleHome.name, primary: true, rooms: appleHome.rooms.map(({ name }) => ({ name })) },
  { uuid: 'apple-home-2', name: 'Summer house', primary: false, rooms: [{ name: 'Veranda' }] },
];

const accessoryOf = ({ state }: Device) => state.settings.accessory as Accessory | undefined;
const deviceOf = (world: MeshWorld, uuid: string) => world.device(uuid.slice(ID.length, -2));
const isGateway = ({ state }: Device) => state.kind === 'gateway';

function furnish(world: MeshWorld): void {
  if (world.meshes.has(meshId)) return;
  world.furnish(appleHome);
  for (const { btAddr, name, room } of appleHome.meshes[0].devices) {
    world.device(btAddr).state.settings.accessory = { home: appleHome.name, room: appleHome.rooms[room - 1].name, name } satisfies Accessory;
  }
}

function accessories(world: MeshWorld, home: string, room: string): HomekitAccessory[] {
  const devices = [...world.nearby.values(), ...[...world.meshes.values()].flatMap(mesh => [...mesh.devices.values()])];
  // Lamps are only visible while a gateway shows them.
  const shown = devices.filter(device => accessoryOf(device)?.home === home && accessoryOf(device)?.room === room && (isGateway(device) || device.mesh));
  return shown.flatMap(device => device.units.map(({ index }) => ({
    name: accessoryOf(device)!.name,
    bridged: !isGateway(device),
    btAddr: device.btAddr,
    serialNum: `${device.btAddr.replaceAll(':', '')}-${index}`,
    uuid: `${ID}${device.btAddr}-${index}`,
    reachable: !device.isOffline,
  })));
}

/** The gateway of a new lamp's mesh shows the lamp to Apple Home after a while. */
export function showToAppleHome(phone: Phone, device: Device): void {
  const gateway = [...(device.mesh?.devices.values() ?? [])].find(other => isGateway(other) && accessoryOf(other));
  if (!gateway || device.state.kind !== 'light') return;
  const { home, room } = accessoryOf(gateway)!;
  phone.after(phone.world.paceMs, () => {
    device.state.settings.accessory = { home, room, name: 'Light' } satisfies Accessory;
    phone.tell('onHomekitAddAccessory', { status: 0, bridged: true, btAddr: device.btAddr });
  });
}

/** Apple Home, as the phone's bridge accesses it. */
export function appleHomeOf(phone: Phone): Partial<BridgeCalls> {
  const change = (uuid: string, changed: Partial<Accessory>) => Object.assign(accessoryOf(deviceOf(phone.world, uuid))!, changed);
  return {
    allHomes() {
      furnish(phone.world);
      phone.tell('onHomekitAllHomes', homes);
    },
    allRooms(home) {
      const rooms = homes.find(({ name }) => name === home)?.rooms ?? [];
      phone.tell('onHomekitAllRooms', { rooms: rooms.map(({ name }) => ({ name, accessories: accessories(phone.world, home, name) })) });
    },
    addAccessory(home) {
      // The user adds the gateway that was unpacked last.
      const gateway = [...phone.world.nearby.values()].filter(isGateway).at(-1);
      const room = homes.find(({ name }) => name === home)!.rooms[0].name;
      if (gateway) gateway.state.settings.accessory = { home, room, name: 'Gateway' } satisfies Accessory;
      phone.after(phone.world.paceMs, () => phone.tell('onHomekitAddAccessory', { status: gateway ? 0 : 1, bridged: false, btAddr: gateway?.btAddr ?? '' }));
    },
    renameAccessory(_home, _room, name, uuid) {
      change(uuid, { name });
      phone.tell('onHomekitAccessoryNameChanged', { status: 0 });
    },
    assignAccessory(home, room, _name, uuid) {
      change(uuid, { home, room });
      phone.tell('onHomekitAccessoryRoomChanged', { status: 0 });
    },
    removeAccessory(_home, _room, _name, uuid) {
      delete deviceOf(phone.world, uuid).state.settings.accessory;
      phone.tell('onHomekitRemoveAccessory', { status: 0 });
    },
  };
}

import { readJson, writeJson } from '../../core/ConfigStore';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { BusChannelRecord, BusDocument, BusId, BusModuleEntry, BusRoomEntry, BusSystemEntry } from '../../core/types/bus';
import { BleUtil } from '../../mesh/BleUtil';
import { BUS_MODULE_DIMMING, BUS_MODULE_RELAY, busChannelCount } from '../../mesh/frames/busGateways';

/** The document of bus systems, which is stored on the phone, and the changes to it. */

export const UNSET = -1;
export const ALL_DEVICES = 0;

/** Returns false if there is no document to change. */
export function changeBus(change: (document: BusDocument) => BusDocument): boolean {
  const document = readJson('busSystem');
  if (document) writeJson('busSystem', change(document));
  return !!document;
}

// ids, which are stored as they were typed

/** A string equals the number that it parses to, but no other string. */
export const isSameId = (a: BusId, b: BusId): boolean => (typeof a === typeof b ? a === b : Number(a) === Number(b));

/** The id as a byte for frames; undefined if it isn't a whole number from 0 to 255. */
export function idByte(id: BusId): number | undefined {
  const value = parseInt(String(id));
  return value === Number(id) && value >= 0 && value <= 255 ? value : undefined;
}

export const idText = (id: BusId): string => (id === UNSET ? '' : String(id));

/** Changes the first matching item, or removes it if `change` returns undefined. */
function changeFirst<Item>(items: readonly Item[], isMeant: (item: Item) => boolean, change: (item: Item) => Item | undefined): Item[] {
  const index = items.findIndex(isMeant);
  return items.flatMap((item, i) => (i === index ? change(item) ?? [] : [item]));
}

// systems

export const systemNamed = ({ system }: BusDocument, name: string): BusSystemEntry | undefined => system.find(entry => entry.name === name);

/** The first system also creates the document, with the room that holds every channel. */
export function addSystem(name: string): void {
  const added: BusSystemEntry = { name, gatewayName: '', gatewayIp: UNSET, gatewayId: UNSET, modules: [] };
  if (changeBus(document => ({ ...document, system: [...document.system, added] }))) return;
  writeJson('busSystem', { system: [added], rooms: [{ roomId: ALL_DEVICES, name: MessageCatalog.t('room0'), sort: 90 }], devices: [] });
}

const changeSystem = (document: BusDocument, name: string, change: (system: BusSystemEntry) => BusSystemEntry | undefined): BusDocument =>
  ({ ...document, system: changeFirst(document.system, system => system.name === name, change) });

export const withoutSystem = (document: BusDocument, name: string): BusDocument => ({
  ...changeSystem(document, name, () => undefined),
  devices: document.devices.filter(({ systemName }) => systemName !== name),
});

export type BusGatewaySettings = Pick<BusSystemEntry, 'gatewayName' | 'gatewayId' | 'gatewayIp'>;

export const withGateway = (document: BusDocument, name: string, gateway: BusGatewaySettings): BusDocument => ({
  ...changeSystem(document, name, system => ({ ...system, ...gateway })),
  devices: document.devices.map(channel => (channel.systemName === name ? { ...channel, gatewayId: gateway.gatewayId } : channel)),
});

// modules

export const withModule = (document: BusDocument, systemName: string, type: number): BusDocument => changeSystem(document, systemName, system => ({
  ...system,
  modules: [...system.modules, { name: MessageCatalog.t(type === BUS_MODULE_RELAY ? 'on_off_module' : 'level_module'), moduleId: UNSET, type }],
}));

/** Identifies a module. Another system, or the other type of module, may use the same id. */
export type ModulePlace = Pick<BusChannelRecord, 'systemName' | 'moduleId' | 'apperanceType'>;

const isIn = (module: ModulePlace) => (channel: BusChannelRecord): boolean =>
  channel.systemName === module.systemName && channel.apperanceType === module.apperanceType && isSameId(channel.moduleId, module.moduleId);

/** If two modules have the same id by mistake, returns only one channel per number, so that changes leave the other module alone. */
function ownChannels(devices: readonly BusChannelRecord[], module: ModulePlace): BusChannelRecord[] {
  const own = new Map<number, BusChannelRecord>();
  for (const channel of devices.filter(isIn(module))) if (!own.has(channel.deviceId)) own.set(channel.deviceId, channel);
  return [...own.values()];
}

const changeModule = (document: BusDocument, { systemName, moduleId, apperanceType }: ModulePlace, change: (module: BusModuleEntry) => BusModuleEntry | undefined) =>
  changeSystem(document, systemName, system => ({
    ...system,
    modules: changeFirst(system.modules, module => module.type === apperanceType && isSameId(module.moduleId, moduleId), change),
  }));

const newChannels = ({ systemName, moduleId, apperanceType }: ModulePlace, gatewayId: BusId): BusChannelRecord[] =>
  Array.from({ length: busChannelCount(apperanceType) }, (_, deviceId) => ({
    systemName, gatewayId, moduleId, name: `${MessageCatalog.t('light')}${deviceId + 1}`, deviceId,
    isOnOff: true, isLevel: apperanceType === BUS_MODULE_DIMMING, groups: [ALL_DEVICES], isLoad: false, apperanceType, sort: deviceId,
  }));

/** Creates the channels of a module that was never saved, as they aren't in the document yet. */
export const channelsOf = ({ devices }: BusDocument, module: ModulePlace, gatewayId: BusId): BusChannelRecord[] =>
  (module.moduleId === UNSET ? newChannels(module, gatewayId) : ownChannels(devices, module));

export function withSavedModule(
  document: BusDocument, module: ModulePlace, { name, moduleId, channels }: Pick<BusModuleEntry, 'name' | 'moduleId'> & { channels: readonly BusChannelRecord[] },
): BusDocument {
  const own = ownChannels(document.devices, module);
  const isLoad = (channel: BusChannelRecord) => channels.find(({ deviceId }) => deviceId === channel.deviceId)?.isLoad ?? channel.isLoad;
  return {
    ...changeModule(document, module, entry => ({ ...entry, name, moduleId })),
    devices: module.moduleId === UNSET
      ? [...document.devices, ...channels.map(channel => ({ ...channel, moduleId }))]
      : document.devices.map(channel => (own.includes(channel) ? { ...channel, moduleId, isLoad: isLoad(channel) } : channel)),
  };
}

export function withoutModule(document: BusDocument, module: ModulePlace): BusDocument {
  const own = ownChannels(document.devices, module);
  return { ...changeModule(document, module, () => undefined), devices: document.devices.filter(channel => !own.includes(channel)) };
}

// channels

export const isSameChannel = (a: BusChannelRecord) => (b: BusChannelRecord): boolean =>
  isIn(a)(b) && isSameId(a.gatewayId, b.gatewayId) && a.deviceId === b.deviceId;

export const withChannel = (document: BusDocument, channel: BusChannelRecord, change: Partial<Pick<BusChannelRecord, 'name' | 'groups' | 'sort'>>): BusDocument =>
  ({ ...document, devices: changeFirst(document.devices, isSameChannel(channel), record => ({ ...record, ...change })) });

// rooms

/** The rooms in their order, without the one that holds every channel. */
export const ownRooms = ({ rooms }: BusDocument): BusRoomEntry[] => rooms.filter(({ roomId }) => roomId !== ALL_DEVICES).sort(BleUtil.dataSort);

/** The new room gets the first id in a gap that is wider than `gapLimit`, or else the next one after the last id. */
export function withRoom(document: BusDocument, name: string, gapLimit: 1 | 2): { document: BusDocument; roomId: number } {
  const rooms = [...document.rooms].sort(BleUtil.roomIdSort);
  const before = rooms.find(({ roomId }, i) => rooms[i + 1]?.roomId - roomId > gapLimit) ?? rooms[rooms.length - 1];
  const roomId = before.roomId + 1;
  return { document: { ...document, rooms: [...rooms, { roomId, name, sort: rooms.length + 1 }] }, roomId };
}

export const withRenamedRoom = (document: BusDocument, id: number, name: string): BusDocument =>
  ({ ...document, rooms: document.rooms.map(room => (room.roomId === id ? { ...room, name } : room)) });

/** Also removes the room from its channels, as its id may be given to a later room. */
export const withoutRoom = (document: BusDocument, id: number): BusDocument => ({
  ...document,
  rooms: document.rooms.filter(({ roomId }) => roomId !== id),
  devices: document.devices.map(channel => ({ ...channel, groups: channel.groups.filter(group => group !== id) })),
});

export const withSortedRooms = (document: BusDocument, ids: readonly number[]): BusDocument => ({
  ...document,
  rooms: document.rooms.map(room => (ids.includes(room.roomId) ? { ...room, sort: ids.indexOf(room.roomId) + 1 } : room)),
});

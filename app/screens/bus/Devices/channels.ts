import { MessageCatalog } from '../../../core/MessageCatalog';
import type { BusChannelRecord, BusDocument } from '../../../core/types/bus';
import { BleUtil } from '../../../mesh/BleUtil';
import { busState, type BusStatus } from '../../../mesh/frames/busGateways';
import { ALL_DEVICES, isSameId, ownRooms } from '../busDocument';

export interface ShownChannel extends BusChannelRecord {
  onOff: boolean;
  /** Percent. */
  level: number;
  /** The module has reported the channel's state. */
  isLine: boolean;
  /** Name of the channel's room, only set where the channels of all rooms are shown. */
  groupName: string;
}

export interface RoomTab {
  roomId: number;
  name: string;
}

/** The room that holds every channel comes last. */
export const roomTabs = (document: BusDocument | undefined): RoomTab[] =>
  (document?.devices.length ? [...ownRooms(document), { roomId: ALL_DEVICES, name: MessageCatalog.t('room0') }] : []);

export function channelsIn(document: BusDocument | undefined, roomId: number): ShownChannel[] {
  if (!document) return [];
  const rooms = roomId === ALL_DEVICES ? ownRooms(document) : [];
  return document.devices
    .filter(({ groups, isLoad }) => groups.includes(roomId) && !isLoad)
    .map(channel => ({
      ...channel, onOff: false, level: 0, isLine: false, groupName: rooms.find(room => channel.groups.includes(room.roomId))?.name ?? '',
    }))
    .sort(BleUtil.dataSort);
}

/** A status names the module, but not its gateway, so the first module with this id is used. */
export function withStatus(channels: ShownChannel[], { id, type, values }: BusStatus): ShownChannel[] {
  const changed = [...channels];
  values.forEach((value, index) => {
    const at = channels.findIndex(({ moduleId, apperanceType, deviceId }) => deviceId === index && apperanceType === type && isSameId(moduleId, id));
    if (at >= 0) changed[at] = { ...channels[at], isLine: true, ...busState(type, value) };
  });
  return changed;
}

export const shownName = ({ name, groupName }: ShownChannel): string => (groupName ? `${name}(${groupName})` : name);

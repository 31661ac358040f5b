import { MessageCatalog } from '../../core/MessageCatalog';
import type { AirUnit } from '../../core/types/air';
import type { Room } from '../lists/roomLists';

type Identity = Pick<AirUnit, 'id' | 'airIndex' | 'type' | 'versionType' | 'airSystemName'>;

/** Ids may also be strings. They are unique only within an air gateway and, in the first generation, within a type. */
export const isSameAirUnit = (one: Identity, other: Identity): boolean =>
  String(one.id) === String(other.id) && one.type === other.type
  && (one.type === 'HVAC' ? one.airIndex === other.airIndex : one.versionType === other.versionType && one.airSystemName === other.airSystemName);

/** Sets the room names. A unit whose room name is unchanged stays the same object, so that its tile isn't rendered again. */
export function inRooms(units: readonly AirUnit[], rooms: readonly Room[]): AirUnit[] {
  const names = new Map(rooms.map(({ roomId, name }) => [roomId, name]));
  const whole = MessageCatalog.t('whole_house');
  return units.map(unit => {
    const roomName = names.get(unit.roomId) ?? whole;
    return unit.roomName === roomName ? unit : { ...unit, roomName };
  });
}

/** Sorts by room, units without a room last. Within a room, units behind gateways come first, by number, then those of panels. */
export function arranged(units: readonly AirUnit[], rooms: readonly Room[]): AirUnit[] {
  const places = new Map(rooms.map(({ roomId, sort }) => [roomId, sort]));
  const placeOf = ({ roomId }: AirUnit) => places.get(roomId) ?? Infinity;
  const numberOf = ({ type, id }: AirUnit) => (type === 'HVAC' ? Infinity : parseInt(String(id), 10) || 0);
  const counterOf = ({ type, versionType, airSystemName }: AirUnit) => (type === 'HVAC' ? '' : [versionType, type, airSystemName].join());
  const compare = <Value extends number | string>(one: Value, other: Value) => (one === other ? 0 : one < other ? -1 : 1);
  return [...units].sort((one, other) => compare(placeOf(one), placeOf(other)) || compare(numberOf(one), numberOf(other)) || compare(counterOf(one), counterOf(other)));
}

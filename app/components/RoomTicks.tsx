import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { helpButtonSpace } from './HelpButton';
import { Icon, type IconName } from './Icon';
import { ListRow } from './ListRow';
import { SectionPart } from './LongSection';
import { look } from './look';
import { matches, SearchList } from './SearchList';
import { Touchable } from './Touchable';

export interface TickItem {
  key: string;
  name: string;
  icon?: IconName;
  isOffline?: boolean;
  /** The devices of a group; collapsed at first unless some of them are ticked. */
  members?: readonly this[];
}

export interface TickRoom<Item> {
  key: string;
  name: string;
  icon?: IconName;
  /** Only a heading: at most one of its items can be selected. */
  isSingle?: boolean;
  /** Only a heading: can't be ticked as a whole. */
  isHeading?: boolean;
  items: readonly Item[];
}

interface RoomTicksProps<Item extends TickItem> {
  rooms: readonly TickRoom<Item>[];
  /** Keys of ticked rooms and devices. */
  ticked: ReadonlySet<string>;
  /** Also shown as ticked, but can't be changed. */
  fixed?: ReadonlySet<string>;
  /** A tap on the tick of a whole room. */
  onRoom: (room: TickRoom<Item>) => void;
  onItem: (item: Item) => void;
  /** A tap on a device's icon: toggles the device, so that the user sees which one it is. */
  onFind?: (item: Item) => void;
}

interface Row<Item> {
  key: string;
  room: TickRoom<Item>;
  item?: Item;
  isMember?: boolean;
  isLast?: boolean;
  /** Undefined if there is nothing to open or close. */
  isOpen?: boolean;
}

/** Devices to select from, with a card for each room. Rooms and groups can be collapsed. Renders only the visible rows, so a home may have any number of devices. */
export function RoomTicks<Item extends TickItem>({ rooms, ticked, fixed, onRoom, onItem, onFind }: RoomTicksProps<Item>) {
  /** Keys of collapsed rooms and expanded groups. */
  const [turned, setTurned] = useState<ReadonlySet<string>>(() => new Set(rooms.flatMap(room => room.items
    .filter(({ key, members }) => !ticked.has(key) && members?.some(member => ticked.has(member.key)))
    .map(item => rowKey(room, item)))));
  const turn = (key: string) => setTurned(new Set(turned.has(key) ? [...turned].filter(other => other !== key) : [...turned, key]));
  return (
    <SearchList
      rowCount={rooms.flatMap(room => [room, ...room.items.flatMap(item => [item, ...(item.members ?? [])])]).length}
      rows={typed => rooms.flatMap(room => rowsOf(room, turned, typed))}
      keyExtractor={row => row.key}
      contentContainerStyle={styles.list}
      renderItem={({ item: { key, room, item, isMember, isLast, isOpen } }) => (
        <SectionPart isFirst={!item} isLast={!!isLast}>
          {item ? (
            <ListRow
              title={item.name}
              checked={ticked.has(item.key) || !!fixed?.has(item.key)}
              isSingle={room.isSingle}
              isOffline={item.isOffline}
              onPress={fixed?.has(item.key) ? undefined : () => onItem(item)}
              icon={!onFind && item.icon && <Icon name={item.icon} size={24} />}
              left={onFind && <DevicePicture item={item} onFind={onFind} />}
              {...opener(item, isOpen, () => turn(key))}
              style={isMember && styles.member}
            />
          ) : room.isSingle || room.isHeading ? (
            <ListRow title={room.name} isHeading icon={room.icon && <Icon name={room.icon} size={24} />} isOpen={isOpen} onPress={isOpen === undefined ? undefined : () => turn(key)} />
          ) : (
            <ListRow
              title={room.name}
              isHeading
              icon={room.icon && <Icon name={room.icon} size={24} />}
              checked={ticked.has(room.key) || !!fixed?.has(room.key)}
              onPress={fixed?.has(room.key) ? undefined : () => onRoom(room)}
              {...opener(room, isOpen, () => turn(key))}
            />
          )}
        </SectionPart>
      )}
    />
  );
}

const rowKey = (room: { key: string }, item: { key: string }): string => `${room.key} ${item.key}`;

/** The rows that a room shows. A search expands everything, and finds devices by the names of their room and group too. */
function rowsOf<Item extends TickItem>(room: TickRoom<Item>, turned: ReadonlySet<string>, typed: string): Row<Item>[] {
  const isFound = (...names: string[]) => matches([room.name, ...names].join(' '), typed);
  const rows: Row<Item>[] = [];
  for (const item of typed || !turned.has(room.key) ? room.items : []) {
    const key = rowKey(room, item);
    const members = (item.members ?? []).filter(({ name }) => (typed ? isFound(item.name, name) : turned.has(key)));
    if (!members.length && !isFound(item.name)) continue;
    rows.push({ key, room, item, isOpen: typed || !item.members?.length ? undefined : turned.has(key) });
    rows.push(...members.map(member => ({ key: `${key} ${member.key}`, room, item: member, isMember: true })));
  }
  if (!rows.length && !isFound()) return [];
  rows.unshift({ key: room.key, room, isOpen: typed || !room.items.length ? undefined : !turned.has(room.key) });
  rows[rows.length - 1].isLast = true;
  return rows;
}

/** A tap on the icon toggles the device. */
export const DevicePicture = <Item extends TickItem>({ item, onFind }: { item: Item; onFind: (item: Item) => void }) => (
  <Touchable role="button" name={`${MessageCatalog.t('find_light_mode')}, ${item.name}`} onPress={() => onFind(item)} style={styles.picture}>
    {item.icon && <View style={item.isOffline && styles.offline}><Icon name={item.icon} size={24} /></View>}
  </Touchable>
);

/** The end of a row. Without anything to open, the space belongs to the row's own touch area. */
const opener = ({ name }: { name: string }, isOpen: boolean | undefined, onPress: () => void) => (isOpen === undefined ? { hasFreeEnd: true } : {
  right: (
    <Touchable role="button" name={name} expanded={isOpen} onPress={onPress} style={styles.opener}>
      <Icon name={isOpen ? 'ARROW_ICON_UP' : 'ARROW_ICON_DOWN'} size={16} />
    </Touchable>
  ),
});

const styles = StyleSheet.create({
  list: { paddingBottom: helpButtonSpace },
  member: { paddingLeft: 24 },
  // As wide as the icon of a `ListRow` with its gap, so that all titles are aligned.
  picture: { width: look.inset + 36, minHeight: look.row, paddingLeft: look.inset, justifyContent: 'center' },
  offline: { opacity: 0.5 },
  opener: { width: look.touch, minHeight: look.row, marginRight: -look.inset, alignItems: 'center', justifyContent: 'center' },
});

import type { Day, Step } from '../Day';
import type { Person } from '../Person';
import type { SeededRandom } from '../SeededRandom';
import { homeOf } from './home';
import { closes, newName, opens } from './pages';

/** Each room has three groups, for its lights, curtains and sensors. */
export const roomGroups = [
  { kind: 'light', groupType: 'lightGroupType', base: 0 },
  { kind: 'curtain', groupType: 'curtainGroupType', base: 32 },
  { kind: 'sensor', groupType: 'sensorGroupType', base: 64 },
] as const;

export const roomsOf = (who: Person, day: Day, { base }: { base: number } = roomGroups[0]) => homeOf(who, day).groups.filter(({ groupId }) => groupId > base && groupId < base + 32);

async function chosenRoom(who: Person, random: SeededRandom) {
  const page = await opens(who, 'RoomManagement', { type: random.below(2) });
  const room = random.one(page.state.rooms ?? []);
  if (room) await page.openMenu(room);
  return { page, room };
}

/** Moves the items that `choose` returns into a room. */
async function moves(who: Person, roomId: number, roomName: string, groupType: (typeof roomGroups)[number]['groupType'], choose: <Item extends { group: readonly number[]; name: string }>(items: Item[]) => Item[]): Promise<string> {
  const page = await opens(who, 'RoomSetting', { roomId, roomName, groupType });
  const items = (page.state.rooms ?? []).flatMap(room => room.items as Parameters<typeof page.tickItem>[0][]).filter(({ key }) => !page.fixed.has(key));
  const chosen = choose(items);
  for (const item of chosen) if (!page.state.ticked.has(item.key)) page.tickItem(item);
  if (!chosen.length) return '';
  void page.confirm();
  await closes(who, page, () => page.failed.get().length > 0);
  return `${chosen.map(({ name }) => name).join(', ')} into ${roomName}`;
}

export const rooms: Record<string, Step> = {
  async 'makes a room'(who, _, random) {
    const page = await opens(who, 'RoomManagement', { type: 0 });
    await page.askToAdd();
    page.setState({ name: newName('Room', random) });
    await page.add();
    return page.state.name;
  },
  async 'renames a room'(who, _, random) {
    const { page, room } = await chosenRoom(who, random);
    if (!room) return undefined;
    page.ask('rename');
    page.setState({ name: newName('Room', random) });
    const { name } = page.state;
    await page.rename();
    return `${room.name}: ${name}`;
  },
  async 'deletes a room'(who, _, random) {
    const { page, room } = await chosenRoom(who, random);
    page.ask('delete');
    await page.delete();
    return room?.name;
  },
  async 'brings devices into a room'(who, day, random) {
    const roomGroup = random.one(roomGroups)!;
    const room = random.one(roomsOf(who, day, roomGroup));
    return room && moves(who, room.groupId, room.name, roomGroup.groupType, items => random.some(items, 3));
  },
  async 'empties a room and deletes it'(who, day, random) {
    const [from, to] = random.some(roomsOf(who, day), 2);
    if (!to) return undefined;
    for (const { base, groupType } of roomGroups) await moves(who, to.groupId + base, to.name, groupType, items => items.filter(({ group }) => group.includes(from.groupId + base)));
    const page = await opens(who, 'RoomManagement', { type: 0 });
    const room = page.state.rooms?.find(({ roomId }) => roomId === from.groupId);
    if (!room) return undefined;
    await page.openMenu(room);
    page.ask('delete');
    await page.delete();
    return `${from.name}, into ${to.name}`;
  },
};

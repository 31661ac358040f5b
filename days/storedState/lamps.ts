import type { UnitState } from '../../app/core/types/mesh';
import type { Day, Step } from '../Day';
import type { SeededRandom } from '../SeededRandom';
import type { Person } from '../Person';
import { pause, until } from '../clock';
import { devicesOf, unitsOf } from './home';
import { closes, newName, opens } from './pages';
import { roomsOf } from './rooms';

/**
 * Time until the new lamp is there. Meanwhile, the app completes the records of the old lamp, from which the new one gets its
 * settings: a copied fade time is saved for one lamp after another, which takes long on a slow network.
 */
const PURCHASE_MS = 60_000;

const chosenUnit = (who: Person, random: SeededRandom, kinds = ['light', 'curtain']): UnitState | undefined => random.one(unitsOf(who).filter(({ apperanceType }) => kinds.includes(apperanceType)));

const settings = (who: Person, { controlId, index, name, version, apperanceType, pid, cid }: UnitState) => opens(who, 'DeviceSetting', {
  updateControlId: controlId, updateIndex: index, updateName: name, isUpdateGroup: false, tag: 'Page2', updateMemberCount: 0, version,
  updateApperanceType: apperanceType, pid, cid,
});

const roomOf = (who: Person, day: Day, random: SeededRandom, { apperanceType }: UnitState) =>
  random.one(roomsOf(who, day, { base: apperanceType === 'curtain' ? 32 : 0 }));

export const lamps: Record<string, Step> = {
  async 'renames a lamp or a curtain'(who, _, random) {
    const unit = chosenUnit(who, random);
    if (!unit) return undefined;
    const page = await settings(who, unit);
    page.type({ name: newName('Lamp', random) });
    await page.save();
    return `${unit.name}: ${page.name}`;
  },
  async 'moves a lamp or a curtain into another room'(who, day, random) {
    const unit = chosenUnit(who, random);
    if (!unit) return undefined;
    const page = await settings(who, unit);
    const room = roomOf(who, day, random, unit);
    if (!room || random.once(3)) page.type({ newRoom: newName('Room', random) });
    else page.setState({ roomId: room.groupId });
    await page.save();
    return `${unit.name}: ${page.state.newRoom || room!.name}`;
  },
  async 'deletes what a tile shows'(who, day, random) {
    const kind = random.one(['light', 'curtain'] as const)!;
    const room = random.one(roomsOf(who, day, { base: kind === 'curtain' ? 32 : 0 }));
    if (!room) return undefined;
    const page = await opens(who, 'RoomDevice', { roomId: room.groupId, name: room.name, apperanceType: kind });
    const tile = random.one(page.state.tiles);
    if (!tile) return undefined;
    await page.menu.open(tile);
    page.menu.askToDelete();
    await page.menu.confirmDelete();
    return tile.name;
  },
  async 'deletes several devices'(who, _, random) {
    const page = await opens(who, 'DeleteDevices', { type: random.one(['light', 'curtain']) });
    const chosen = random.some((page.state.rooms ?? []).flatMap(({ items }) => items), 3);
    for (const item of chosen) page.tickItem(item);
    await page.confirm();
    void page.delete();
    await closes(who, page, () => !!page.state.run?.progress.get().isOver);
    return chosen.map(({ name }) => name).join(', ');
  },
  async 'copies a fade time to others'(who, _, random) {
    const unit = chosenUnit(who, random, ['light']);
    if (!unit) return undefined;
    const transitionTime = 1000 * random.below(6) || 1;
    const page = await opens(who, 'SyncDevices', { router: 'EditTime', controlId: unit.controlId, index: unit.index, transitionTime });
    const chosen = random.some((page.state.rooms ?? []).flatMap(({ items }) => items), 3);
    for (const item of chosen) page.tickItem(item);
    await page.confirm();
    return `${transitionTime} ms to ${chosen.map(({ name }) => name).join(', ')}`;
  },
  /** Sleeping devices receive nothing until someone touches them, as users do when their phone looks for one. */
  'leaves the battery devices alone until they sleep'(who, day) {
    for (const device of devicesOf(who, day)) device.isAsleep = device.state.lowPower;
  },
  async 'puts a new lamp in the place of a dead one'(who, day, random) {
    const { app: { onLightsTab, removeUnits, replacing } } = who;
    const models = { 37: 'whiteLamp', 45: 'colourLamp', 8: 'dimmer' } as const;
    const old = random.one(devicesOf(who, day).filter(({ isOffline, state: { pid } }) => !isOffline && pid in models));
    if (!old) return undefined;
    const { btAddr, state: { pid, cid, name } } = old;
    const suffix = (256 + random.below(256)).toString(16).toUpperCase();
    const found = day.running.world.unpack({ btAddr: `AA:00:00:00:0${suffix[0]}:${suffix.slice(1)}`, name: '', model: models[pid as keyof typeof models], room: 0, groups: [] });
    old.isOffline = true;
    await pause(PURCHASE_MS);
    removeUnits(btAddr);
    onLightsTab.start({ btAddr, pid, cid, apperanceType: 'light' }, { btAddr: found.btAddr, pid, cid, level: 1 });
    await until(() => !replacing.isRunning, 60_000);
    await pause(5000);
    return name;
  },
};

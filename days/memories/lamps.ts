import type { UnitState } from '../../app/core/types/mesh';
import type { Day, Step } from '../Day';
import type { Luck } from '../Luck';
import type { Person } from '../Person';
import { pause, until } from '../clock';
import { devicesOf, unitsOf } from './home';
import { closes, newName, opens } from './pages';
import { roomsOf } from './rooms';

const chosenUnit = (who: Person, luck: Luck, kinds = ['light', 'curtain']): UnitState | undefined => luck.one(unitsOf(who).filter(({ apperanceType }) => kinds.includes(apperanceType)));

const settings = (who: Person, { controlId, index, name, version, apperanceType, pid, cid }: UnitState) => opens(who, 'DeviceSetting', {
  updateControlId: controlId, updateIndex: index, updateName: name, isUpdateGroup: false, tag: 'Page2', updateMemberCount: 0, version,
  updateApperanceType: apperanceType, pid, cid,
});

const roomOf = (who: Person, day: Day, luck: Luck, { apperanceType }: UnitState) => luck.one(roomsOf(who, day, { base: apperanceType === 'curtain' ? 32 : 0 }));

export const lamps: Record<string, Step> = {
  async 'renames a lamp or a curtain'(who, _, luck) {
    const unit = chosenUnit(who, luck);
    if (!unit) return undefined;
    const page = await settings(who, unit);
    page.type({ name: newName('Lamp', luck) });
    await page.save();
    return `${unit.name}: ${page.name}`;
  },
  async 'moves a lamp or a curtain into another room'(who, day, luck) {
    const unit = chosenUnit(who, luck);
    if (!unit) return undefined;
    const page = await settings(who, unit);
    const room = roomOf(who, day, luck, unit);
    if (!room || luck.once(3)) page.type({ newRoom: newName('Room', luck) });
    else page.setState({ roomId: room.groupId });
    await page.save();
    return `${unit.name}: ${page.state.newRoom || room!.name}`;
  },
  async 'deletes what a tile shows'(who, day, luck) {
    const kind = luck.one(['light', 'curtain'] as const)!;
    const room = luck.one(roomsOf(who, day, { base: kind === 'curtain' ? 32 : 0 }));
    if (!room) return undefined;
    const page = await opens(who, 'RoomDevice', { roomId: room.groupId, name: room.name, apperanceType: kind });
    const tile = luck.one(page.state.tiles);
    if (!tile) return undefined;
    await page.menu.open(tile);
    page.menu.askToDelete();
    await page.menu.confirmDelete();
    return tile.name;
  },
  async 'deletes several devices'(who, _, luck) {
    const page = await opens(who, 'DeleteDevices', { type: luck.one(['light', 'curtain']) });
    const chosen = luck.some((page.state.rooms ?? []).flatMap(({ items }) => items), 3);
    for (const item of chosen) page.tickItem(item);
    await page.confirm();
    void page.delete();
    await closes(who, page, () => !!page.state.run?.progress.get().isOver);
    return chosen.map(({ name }) => name).join(', ');
  },
  async 'copies a fade time to others'(who, _, luck) {
    const unit = chosenUnit(who, luck, ['light']);
    if (!unit) return undefined;
    const transitionTime = 1000 * luck.below(6) || 1;
    const page = await opens(who, 'SyncDevices', { router: 'EditTime', controlId: unit.controlId, index: unit.index, transitionTime });
    const chosen = luck.some((page.state.rooms ?? []).flatMap(({ items }) => items), 3);
    for (const item of chosen) page.tickItem(item);
    await page.confirm();
    return `${transitionTime} ms to ${chosen.map(({ name }) => name).join(', ')}`;
  },
  /** Sleeping devices receive nothing until someone touches them, as users do when their phone looks for one. */
  'leaves the battery devices alone until they sleep'(who, day) {
    for (const device of devicesOf(who, day)) device.isAsleep = device.state.lowPower;
  },
  async 'puts a new lamp in the place of a dead one'(who, day, luck) {
    const { app: { onLightsTab, removeUnits, replacing } } = who;
    const models = { 37: 'whiteLamp', 45: 'colourLamp', 8: 'dimmer' } as const;
    const old = luck.one(devicesOf(who, day).filter(({ isOffline, state: { pid } }) => !isOffline && pid in models));
    if (!old) return undefined;
    const { btAddr, state: { pid, cid, name } } = old;
    const suffix = (256 + luck.below(256)).toString(16).toUpperCase();
    const found = day.running.world.unpack({ btAddr: `AA:00:00:00:0${suffix[0]}:${suffix.slice(1)}`, name: '', model: models[pid as keyof typeof models], room: 0, groups: [] });
    old.isOffline = true;
    removeUnits(btAddr);
    onLightsTab.start({ btAddr, pid, cid, apperanceType: 'light' }, { btAddr: found.btAddr, pid, cid, level: 1 });
    await until(() => !replacing.isRunning, 60_000);
    await pause(5000);
    return name;
  },
};

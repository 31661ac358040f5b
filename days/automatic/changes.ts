import type { Step } from '../Day';
import { pause, until } from '../clock';
import { chooses, readDuring } from '../choosing';
import { allHavePower, meshOf, recordOf, rooms } from './home';

/** Steps that change, replace or delete the targets of keys and sensors. */

const FIRST_GROUP = 160;
const FIXED_SCENES = 256;
/** If there are fewer, no lamp is deleted. */
const FEWEST_LAMPS = 5;
/** Longer than a lamp is without power. */
const PATIENCE_MS = 300_000;
/** Time until the new device is found. */
const SEARCH_MS = 3000;

export const newName = (what: string) => `${what} ${Math.trunc(Date.now() / 100) % 10_000}`;

export const changes: Record<string, Step> = {
  async 'deletes a lamp'(who, day, random) {
    const lamps = meshOf(day).online.filter(({ state }) => state.kind === 'light' || state.kind === 'curtain');
    const lamp = random.one(lamps)!;
    if (lamps.length < FEWEST_LAMPS) return undefined;
    who.app.removeDevice(lamp.btAddr, true);
    await until(() => !recordOf(day).devices.some(({ bdAddr }) => bdAddr === lamp.btAddr));
    return lamp.state.name;
  },
  async 'makes a group'(who, day, random) {
    const { pages, app: { ChooseDevice } } = who;
    const page = pages.open('ChooseDevice', ChooseDevice, { name: '', roomId: random.one(rooms)!, apperanceType: 'light', btAddr: '', unitIndex: -1, callback: () => {} });
    await until(() => !!page.state.sections);
    const lone = page.state.sections!.flatMap(({ items }) => items).filter(({ target }) => !target.isGroup);
    const members = random.some(lone, 4);
    for (const item of members) if (!page.state.ticked.has(item.key)) page.tickItem(item);
    const name = newName('Group');
    if (members.length > 1) await page.create(name);
    pages.close(2);
    // The server gets the name last, and targets are recognised by it.
    if (members.length > 1) await until(() => recordOf(day).groups.some(group => group.name === name));
    return members.length > 1 ? `${name}: ${members.map(member => member.name).join(', ')}` : undefined;
  },
  async 'changes who is in a group'(who, day, random) {
    // What the server refuses is only corrected at the next start of the app, which these days don't have.
    if (day.running.installation.faults.some(({ kind }) => kind === 'error')) return undefined;
    const { pages, app: { EditGroup } } = who;
    const group = random.one(recordOf(day).groups.filter(({ groupId }) => groupId >= FIRST_GROUP));
    if (!group) return undefined;
    const { groupId, name, parentGroupId: roomId = 1 } = group;
    const page = pages.open('EditGroup', EditGroup, { name, roomId, groupId, tag: 'DeviceSetting', apperanceType: 'light', callback: () => {} });
    await until(() => !!page.state.sections);
    const chosen = random.some(page.state.sections!.flatMap(({ items }) => items), 2);
    for (const item of chosen) page.tickItem(item);
    // The page lists devices that didn't answer. `done` sends to them again.
    for (const end = Date.now() + PATIENCE_MS; page.isMounted && Date.now() < end; await pause(1000)) await page.done();
    pages.close(2);
    return `${name}: ${chosen.map(item => item.name).join(', ')}`;
  },
  async 'deletes a group'({ app: { removeGroup } }, day, random) {
    const group = random.one(recordOf(day).groups.filter(({ groupId }) => groupId >= FIRST_GROUP));
    if (group) await removeGroup(group.groupId);
    return group?.name;
  },
  async 'makes a scene'(who, day, random) {
    await until(() => allHavePower(day), PATIENCE_MS);
    const { pages, app: { EditScene } } = who;
    const page = pages.open('EditScene', EditScene, {});
    const name = newName('Scene');
    page.setState({ name });
    await page.confirm();
    await chooses(who, random);
    pages.close(2);
    return name;
  },
  async 'changes a scene'(who, day, random) {
    const { pages, app: { SceneDetails, knownPlainScenes } } = who;
    await until(() => allHavePower(day), PATIENCE_MS);
    return day.editsScene(who, async () => {
      const scene = random.one((knownPlainScenes() ?? []).filter(({ sceneId }) => sceneId < FIXED_SCENES));
      if (!scene) return undefined;
      const { sceneId, name, items } = scene;
      const page = pages.open('SceneDetails', SceneDetails, { router: 0, sceneId, name, roomId: 0, items });
      await until(() => !!page.state.targets);
      page.openChoice();
      await chooses(who, random);
      pages.close(2);
      return name;
    });
  },
  async 'deletes a scene'({ app: { deletePlainScene, knownPlainScenes } }, _, random) {
    const scene = random.one((knownPlainScenes() ?? []).filter(({ sceneId }) => sceneId < FIXED_SCENES));
    if (scene) await deletePlainScene(scene);
    return scene?.name;
  },
  async 'makes a room, or deletes one'({ app: { createRoom, deleteRoom } }, day, random) {
    const room = random.one(recordOf(day).groups.filter(({ groupId }) => groupId > 0 && groupId < 32 && !rooms.includes(groupId)));
    const name = room?.name ?? newName('Room');
    if (room) await deleteRoom(room.groupId);
    else await createRoom(name);
    return `${name} ${room ? 'is deleted' : 'is new'}`;
  },
  async 'replaces a dead lamp'(who, day, random) {
    const { running: { world } } = day;
    const { app: { onLightsTab, replacing, removeUnits } } = who;
    const old = random.one(meshOf(day).online.filter(({ state }) => state.kind === 'light'));
    const found = [...world.nearby.values()].find(({ state }) => state.kind === 'light');
    if (!old || !found) return undefined;
    const { btAddr, state: { pid, cid, name } } = old;
    old.isOffline = true;
    removeUnits(btAddr);
    await pause(SEARCH_MS);
    const read = await readDuring(who, async () => {
      onLightsTab.start({ btAddr, pid, cid, apperanceType: 'light' }, { btAddr: found.btAddr, pid: found.state.pid, cid: found.state.cid, level: 1 });
      await until(() => !replacing.isRunning);
      await pause(5000);
    });
    return `${name}: ${read.join(', ')}`;
  },
};

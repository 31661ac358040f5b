import type { Step } from '../Day';
import type { Luck } from '../Luck';
import type { Person } from '../Person';
import { pause, until } from '../clock';
import { roomsOf } from './rooms';
import { closes, newName, opens } from './pages';

const FIRST_FIXED = 200;

async function choosesParts(who: Person, luck: Luck): Promise<string> {
  const page = who.pages.top;
  if (!(page instanceof who.app.known.DevicesSceneQuick)) return 'nobody can be chosen';
  await until(() => !!page.state.rooms?.length);
  const items = (page.state.rooms ?? []).flatMap(room => room.items.flatMap(item => (luck.once(4) ? [item, ...(item.members ?? [])] : [item])));
  const chosen = luck.some(items, 4);
  for (const item of chosen) page.tickItem(item);
  const told = chosen.map(item => `${item.name} ${page.state.ticked.has(item.key) ? 'in' : 'out'}`).join(', ');
  await page.confirm();
  await closes(who, page, () => page.failed.get().length > 0);
  if (page.failed.get().length) page.leaveFailed();
  return told;
}

/** As they shall be in the scene that is open. */
async function setsParts(who: Person, luck: Luck): Promise<string> {
  const { pages, app: { known } } = who;
  const page = pages.top;
  if (!(page instanceof known.SceneDetails || page instanceof known.DeviceConfigureSceneDetails)) return 'nothing to set';
  await until(() => !!page.state.targets);
  const told: string[] = [];
  for (const row of page.state.targets ?? []) {
    await pause(luck.below(2000));
    if (row.apperanceType !== 'light' && row.apperanceType !== 'curtain') continue;
    const target = row as Parameters<typeof page.toggle>[0];
    // Lamps of a group that differ each keep their own light, and the server has the brightest.
    if (!target.isGroup && luck.once(4)) continue;
    if (!target.isGroup && luck.once(3)) {
      page.toggle(target);
      told.push(`${row.name} switched`);
    } else if (target.isLevel || row.apperanceType === 'curtain') {
      const level = 10 * luck.below(11);
      page.level(target, level, 1);
      told.push(`${row.name} ${level} %`);
    }
  }
  await pause(luck.below(6000));
  void page.done();
  await closes(who, page, () => 'failed' in page && page.failed.get().length > 0);
  return told.join(', ');
}

async function chosenScene(who: Person, luck: Luck) {
  const page = await opens(who, 'Scene', {});
  const scene = luck.one((page.board.state.get().plain ?? []).filter(({ sceneId }) => sceneId < FIRST_FIXED));
  if (scene) await page.board.openMenu(scene);
  return { board: page.board, scene };
}

export const scenes: Record<string, Step> = {
  async 'makes a scene'(who, day, luck) {
    const roomId = luck.once(2) ? 0 : luck.one(roomsOf(who, day))?.groupId ?? 0;
    const page = await opens(who, 'EditScene', { router: 0, roomId });
    page.setState({ name: newName('Scene', luck) });
    await page.confirm();
    return `${page.state.name}: ${await choosesParts(who, luck)}; ${await setsParts(who, luck)}`;
  },
  async 'edits a scene while its lamps show it'(who, _, luck) {
    const { board, scene } = await chosenScene(who, luck);
    if (!scene) return undefined;
    board.edit();
    await pause(1000);
    return `${scene.name}: ${await changesParts(who, luck)}`;
  },
  async 'edits a scene while its lamps stay as they are'(who, _, luck) {
    const { board, scene } = await chosenScene(who, luck);
    if (!scene) return undefined;
    board.editQuietly('Scene');
    await pause(1000);
    return `${scene.name}: ${await changesParts(who, luck)}`;
  },
  async 'renames a scene'(who, _, luck) {
    const { board, scene } = await chosenScene(who, luck);
    board.editHead();
    const page = who.pages.top;
    if (!scene || !(page instanceof who.app.known.EditScene)) return undefined;
    page.setState({ name: newName('Scene', luck) });
    await page.confirm();
    return `${scene.name}: ${page.state.name}`;
  },
  async 'deletes a scene'(who, _, luck) {
    const { board, scene } = await chosenScene(who, luck);
    board.ask('delete');
    await board.delete();
    return scene?.name;
  },
};

async function changesParts(who: Person, luck: Luck): Promise<string> {
  const { pages, app: { known } } = who;
  const page = pages.top;
  if (!(page instanceof known.SceneDetails || page instanceof known.DeviceConfigureSceneDetails)) return 'nothing to edit';
  await until(() => !!page.state.targets);
  const told: string[] = [];
  if (luck.once(2)) {
    page.openChoice();
    told.push(await choosesParts(who, luck));
  }
  const row = luck.once(3) && luck.one(page.state.targets ?? []);
  if (row) {
    void page.remove(row);
    told.push(`${row.name} out`);
  }
  return [...told, await setsParts(who, luck)].join('; ');
}

import type { ParamsOf } from '../../app/core/routes';
import type { Step } from '../Day';
import type { SeededRandom } from '../SeededRandom';
import type { App, Person } from '../Person';
import { pause, until } from '../clock';
import { roomsOf } from './rooms';
import { insists, newName, opens } from './pages';

const FIRST_FIXED = 200;

async function choosesParts(who: Person, random: SeededRandom): Promise<string> {
  const page = who.pages.top;
  if (!(page instanceof who.app.known.DevicesSceneQuick)) return 'nobody can be chosen';
  await until(() => !!page.state.rooms?.length);
  const items = (page.state.rooms ?? []).flatMap(room => room.items.flatMap(item => (random.once(4) ? [item, ...(item.members ?? [])] : [item])));
  const chosen = random.some(items, 4);
  for (const item of chosen) page.tickItem(item);
  const told = chosen.map(item => `${item.name} ${page.state.ticked.has(item.key) ? 'in' : 'out'}`).join(', ');
  await insists(who, page, () => page.confirm(), () => page.failed.get().length > 0);
  if (page.failed.get().length) page.leaveFailed();
  return told;
}

type Editor = InstanceType<App['known']['SceneDetails' | 'DeviceConfigureSceneDetails']>;

/** Sets one row of the open scene, and returns a description of it. */
async function setsPart(
  { pages, app: { known } }: Person, page: Editor, row: NonNullable<Editor['state']['targets']>[number], random: SeededRandom,
): Promise<string> {
  const level = 10 * random.below(11);
  if (row.apperanceType === 'HVAC') {
    page.openAir(row as Parameters<typeof page.openAir>[0]);
    const settingTemperature = 18 + random.below(10);
    pages.takeParams<ParamsOf<'AirSetting'>>('AirSetting').callback!({ mode: 0, onOff: true, settingTemperature, windSpeed: 1 } as never);
    return `${settingTemperature}°`;
  }
  const target = row as Parameters<typeof page.toggle>[0];
  if (target.isHsl || target.isCtl) {
    page.openColour(target);
    const colour = pages.top;
    if (!(colour instanceof known.ColorControl)) return '';
    await pause(1000);
    if (!target.isCtl || (target.isHsl && random.once(2))) colour.lamp.setColour({ hue: 1000 * random.below(65), saturation: 65535 }, 1);
    else colour.lamp.setWhite(1000 * random.below(65), 0, 1);
    await pause(1000);
    colour.navigation.goBack();
    return 'coloured';
  }
  if (random.once(2) && page.detailsOf(target).name === 'angle') {
    page.detailsOf(target).open();
    const curtain = pages.top;
    if (!(curtain instanceof known.CurtainControl)) return '';
    curtain.turn(random.below(curtain.maxDegrees));
    await pause(random.below(8000));
    curtain.navigation.goBack();
    return 'turned';
  }
  // Groups with levels aren't toggled: lamps that differ would keep their levels, while the server stores the brightest.
  if (target.apperanceType !== 'curtain' && (!target.isLevel || (!target.isGroup && random.once(3)))) {
    page.toggle(target);
    return 'switched';
  }
  page.level(target, level, 1);
  return `${level} %`;
}

async function setsParts(who: Person, random: SeededRandom): Promise<string> {
  const { pages, app: { known } } = who;
  const page = pages.top;
  if (!(page instanceof known.SceneDetails || page instanceof known.DeviceConfigureSceneDetails)) return 'nothing to set';
  await until(() => !!page.state.targets);
  const told: string[] = [];
  for (const row of page.state.targets ?? []) {
    await pause(random.below(2000));
    const isGroup = 'isGroup' in row && row.isGroup;
    if (isGroup || random.below(4)) told.push(`${row.name} ${await setsPart(who, page, row, random)}`);
  }
  await pause(random.below(6000));
  await insists(who, page, () => page.done());
  return told.join(', ');
}

async function chosenScene(who: Person, random: SeededRandom) {
  const page = await opens(who, 'Scene', {});
  const scene = random.one((page.board.state.get().plain ?? []).filter(({ sceneId }) => sceneId < FIRST_FIXED));
  if (scene) await page.board.openMenu(scene);
  return { board: page.board, scene };
}

export const scenes: Record<string, Step> = {
  async 'makes a scene'(who, day, random) {
    const roomId = random.once(2) ? 0 : random.one(roomsOf(who, day))?.groupId ?? 0;
    const page = await opens(who, 'EditScene', { router: 0, roomId });
    page.setState({ name: newName('Scene', random) });
    await page.confirm();
    return `${page.state.name}: ${await choosesParts(who, random)}; ${await setsParts(who, random)}`;
  },
  async 'edits a scene while its lamps show it'(who, _, random) {
    const { board, scene } = await chosenScene(who, random);
    if (!scene) return undefined;
    board.edit();
    await pause(1000);
    return `${scene.name}: ${await changesParts(who, random)}`;
  },
  async 'edits a scene while its lamps stay as they are'(who, _, random) {
    const { board, scene } = await chosenScene(who, random);
    if (!scene) return undefined;
    board.editQuietly('Scene');
    await pause(1000);
    return `${scene.name}: ${await changesParts(who, random)}`;
  },
  async 'renames a scene'(who, _, random) {
    const { board, scene } = await chosenScene(who, random);
    board.editHead();
    const page = who.pages.top;
    if (!scene || !(page instanceof who.app.known.EditScene)) return undefined;
    page.setState({ name: newName('Scene', random) });
    await page.confirm();
    return `${scene.name}: ${page.state.name}`;
  },
  async 'deletes a scene'(who, _, random) {
    const { board, scene } = await chosenScene(who, random);
    board.ask('delete');
    await board.delete();
    return scene?.name;
  },
};

async function changesParts(who: Person, random: SeededRandom): Promise<string> {
  const { pages, app: { known } } = who;
  const page = pages.top;
  if (!(page instanceof known.SceneDetails || page instanceof known.DeviceConfigureSceneDetails)) return 'nothing to edit';
  await until(() => !!page.state.targets);
  const told: string[] = [];
  if (random.once(2)) {
    page.openChoice();
    told.push(await choosesParts(who, random));
  }
  const row = random.once(3) && random.one(page.state.targets ?? []);
  if (row) {
    void page.remove(row);
    told.push(`${row.name} out`);
  }
  return [...told, await setsParts(who, random)].join('; ');
}

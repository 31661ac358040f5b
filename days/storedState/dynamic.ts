import type { ParamsOf } from '../../app/core/routes';
import type { Step } from '../Day';
import type { SeededRandom } from '../SeededRandom';
import type { Person } from '../Person';
import { chooses } from '../choosing';
import { pause, until } from '../clock';
import { newName, opens } from './pages';

/** The gateway's number for this model of a scene. */
const FUSION = 13;

async function begins(who: Person, random: SeededRandom) {
  const page = await opens(who, 'EditDynamicScene', { roomId: 0 });
  page.setState({ name: newName('Show', random) });
  return page;
}

/** Scenes that the home gateway plays. */
export const dynamicScenes: Record<string, Step> = {
  async 'makes a dynamic scene'(who, _, random) {
    const page = await begins(who, random);
    page.add();
    await chooses(who, random);
    await page.done();
    return `${page.state.name}: ${page.state.rows?.map(({ target }) => target?.name).join(', ')}`;
  },
  async 'makes a fusion scene of dynamic ones'(who, _, random) {
    const { board } = await opens(who, 'Scene', {});
    await until(() => !!board.state.get().dynamic);
    const chosen = random.some(board.state.get().dynamic ?? [], 3);
    if (!chosen.length) return undefined;
    const page = await begins(who, random);
    page.chooseModel();
    who.pages.takeParams<ParamsOf<'DynamicSceneModel'>>('DynamicSceneModel').callback(FUSION);
    page.add();
    who.pages.takeParams<ParamsOf<'SelectScene'>>('SelectScene').callback(chosen.map(({ sceneId, name }) => ({ sceneId, name })) as never);
    await page.done();
    return `${page.state.name}: ${chosen.map(({ name }) => name).join(', ')}`;
  },
  async 'deletes a dynamic scene'(who, _, random) {
    const { board } = await opens(who, 'Scene', {});
    await pause(1000);
    const scene = random.one(board.state.get().dynamic ?? []);
    if (!scene) return undefined;
    await board.openMenu(scene);
    board.ask('delete');
    await board.delete();
    return scene.name;
  },
};

import { until } from '../clock';
import type { Day, Step } from '../Day';
import type { Person } from '../Person';
import { changedBy, differences, markUnsure, recordChoice, unitsOf, type Automatic, type AutomaticAction } from './actions';
import { newName } from './changes';
import { chooses, readDuring, SUCCESS, type Page } from '../choosing';
import { gatewayOf } from './home';

const scenesOf = (day: Day) => gatewayOf(day).services.scenes.document.advancedScene;
const idOf = (day: Day, wanted: string) => scenesOf(day).find(({ name }) => name === wanted)?.id;

async function opens({ pages, app: { EditDynamicScene } }: Person, sceneId?: number): Promise<Page<'EditDynamicScene'>> {
  const page = pages.open('EditDynamicScene', EditDynamicScene, { sceneId });
  await until(() => !!page.state.rows || page.state.isGone);
  return page;
}

const shownBy = ({ app: { keyOf } }: Person, { state: { rows = [] } }: Page<'EditDynamicScene'>): AutomaticAction => ({ how: {}, whom: rows.map(({ target }) => keyOf(target!)) });

const dynamicScene = (name: string): Automatic => ({
  name,
  async look(who, day) {
    const id = idOf(day, name);
    if (id === undefined) return [{ how: {}, whom: [] }];
    const page = await opens(who, id);
    const deed = shownBy(who, page);
    who.pages.close(2);
    return [deed];
  },
  async act([{ whom }], { app: { controlScene } }, day) {
    const id = idOf(day, name);
    if (id === undefined) return [];
    return differences(day, await changedBy(day, 0, () => void controlScene({ id, control: 'start' })), unitsOf(day, whom));
  },
});

export const dynamicSceneSteps: Record<string, Step> = {
  async 'makes a dynamic scene, changes or deletes one'(who, day, random) {
    const { gatewayScenes, removeScene } = who.app;
    const known = random.once(2) ? random.one(scenesOf(day).filter(({ name }) => name.startsWith('Show'))) : undefined;
    if (known && random.once(3)) {
      const isGone = await day.savesOnGateway(who, () => gatewayScenes.change(document => removeScene(document, known.id)));
      return isGone ? recordChoice(day, dynamicScene(known.name), [{ how: {}, whom: [] }]) : markUnsure(day, dynamicScene(known.name));
    }
    const page = await opens(who, known?.id);
    for (const row of page.state.rows ?? []) if (random.once(2)) page.delete(row);
    page.add();
    await chooses(who, random);
    for (const { key } of page.state.rows ?? []) page.change(key, { onOff: true, level: 60, mode: 2, settingTemperature: 24, windSpeed: 2 });
    const name = known?.name ?? newName('Show');
    page.setState({ name, cycleCount: 1 });
    const deed = shownBy(who, page);
    const read = await readDuring(who, () => day.savesOnGateway(who, () => page.done()));
    who.pages.close(2);
    return read.includes(SUCCESS) ? recordChoice(day, dynamicScene(name), [deed]) : markUnsure(day, dynamicScene(name));
  },
};

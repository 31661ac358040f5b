import { pause, until } from '../clock';
import type { Day, Step } from '../Day';
import type { SeededRandom } from '../SeededRandom';
import type { Person } from '../Person';
import { changedBy, chosenOn, differences, markUnsure, recordChoice, sceneId, unitsOf, type Automatic, type AutomaticAction } from './actions';
import { chooses, readDuring, SUCCESS, type Page } from '../choosing';

const EVERY_DAY = [0, 1, 2, 3, 4, 5, 6];
const HOUR = 9;

interface Timer extends Automatic {
  /** Different for each timer, so that only one runs at a time. */
  minute: number;
}

async function opensList({ pages, app: { AutoScene, timerRows } }: Person, { name }: Partial<Automatic> = {}) {
  const page = pages.open('AutoScene', AutoScene, {});
  await until(() => !page.state.isLoading && !!page.state.document);
  // Changes that were made in the home meanwhile arrive a moment later.
  await pause(1000);
  return { page, row: timerRows(page.state.document!, page.state.lists).find(({ timer }) => timer.name === name) };
}

const deedOf = ({ app: { keyOf } }: Person, isOn: boolean, { scene, targets }: Pick<Page<'EditTimer'>['state'], 'scene' | 'targets'>): AutomaticAction =>
  ({ how: { isOn }, whom: scene ? [sceneId(scene.sceneId)] : targets.map(keyOf) });

const timerAt = (minute: number): Timer => ({
  name: `Timer at ${HOUR}:${String(minute).padStart(2, '0')}`, minute,
  async look(who) {
    const { page, row } = await opensList(who, this);
    page.navigation.goBack();
    return [row ? deedOf(who, row.isOn, row) : { how: {}, whom: [] }];
  },
  async act([{ how, whom }], _, day) {
    const { running: { world: { clock } } } = day;
    const changed = await changedBy(day, 0, () => clock.turnTo(HOUR, minute));
    return differences(day, changed, (how as { isOn: boolean }).isOn ? unitsOf(day, whom) : []);
  },
});

/** Chooses new targets on the open page of a timer, and saves them. */
async function saves(who: Person, day: Day, random: SeededRandom, page: Page<'EditTimer'>, timer: Timer): Promise<unknown> {
  if (random.once(2)) page.openScenes();
  else page.openTargets();
  await chooses(who, random);
  const deed = deedOf(who, true, page.state);
  const read = await readDuring(who, () => day.savesOnGateway(who, () => page.save()));
  who.pages.close(2);
  return read.includes(SUCCESS) ? recordChoice(day, timer, [deed]) : markUnsure(day, timer);
}

const timersOf = (day: Day) => [...chosenOn(day).values()].map(({ automatic }) => automatic).filter((automatic): automatic is Timer => 'minute' in automatic);

async function makes(who: Person, day: Day, random: SeededRandom): Promise<unknown> {
  const timer = timerAt(4 * timersOf(day).length + 2 * day.people.indexOf(who));
  const { page } = await opensList(who);
  page.navigation.navigate('AddTimer', {});
  const time = who.pages.top as Page<'AddTimer'>;
  time.setState({ days: EVERY_DAY, hour: HOUR, minute: timer.minute });
  time.next();
  const edited = who.pages.top as Page<'EditTimer'>;
  edited.rename(timer.name);
  await pause(1000);
  return saves(who, day, random, edited, timer);
}

export const timerSteps: Record<string, Step> = {
  async 'makes a timer, changes or deletes one'(who, day, random) {
    const timer = random.once(2) ? random.one(timersOf(day)) : undefined;
    if (!timer) return makes(who, day, random);
    const { page, row } = await opensList(who, timer);
    if (!row) return who.pages.close(2);
    if (random.once(3)) {
      const refused = await readDuring(who, () => day.savesOnGateway(who, () => page.toggle(row)));
      who.pages.close(2);
      return refused.length ? markUnsure(day, timer) : recordChoice(day, timer, [deedOf(who, !row.isOn, row)]);
    }
    await page.edit(row);
    const edited = who.pages.top as Page<'EditTimer'>;
    await pause(1000);
    if (!random.once(3)) return saves(who, day, random, edited, timer);
    const read = await readDuring(who, () => day.savesOnGateway(who, () => edited.remove()));
    who.pages.close(2);
    return read.includes(SUCCESS) ? recordChoice(day, timer, [{ how: {}, whom: [] }]) : markUnsure(day, timer);
  },
};

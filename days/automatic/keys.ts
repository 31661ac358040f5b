import { until } from '../clock';
import type { Day, Step } from '../Day';
import type { Person } from '../Person';
import { changedBy, differences, markUnsure, FULL, recordChoice, sceneId, unitsOf, type Automatic, type AutomaticAction } from './actions';
import { chooses, readDuring, SUCCESS, type Page } from '../choosing';
import { deviceOf } from './home';

interface Key extends Automatic {
  panel: string;
  /** Counted from 1. */
  button: number;
}

async function opens({ pages, app: { SwitchButtonSetting } }: Person, day: Day, { panel, button }: Key) {
  const { btAddr, state: { pid, cid, lowPower } } = deviceOf(day, panel);
  const page = pages.open('SwitchButtonSetting', SwitchButtonSetting, { btAddr, pid, cid, buttonChoose: button });
  // The page asks the user to touch the panel.
  if (lowPower) deviceOf(day, panel).touch();
  await until(() => page['panelButtons'].isKnown && !!page.state.home.targets && !!page.state.home.scenes && !!page.state.home.gateway);
  return page;
}

function shownBy({ app: { keyOf, needsTargets } }: Person, { job: { func, targets, sceneId: scene } }: Page<'SwitchButtonSetting'>): AutomaticAction {
  const whom = !needsTargets(func) ? [] : targets.map(target => ('sceneId' in target ? sceneId(target.sceneId) : keyOf(target)));
  return { how: { func }, whom: scene < 0 ? whom : [sceneId(scene)] };
}

const keyOn = (panel: string, button: number): Key => ({
  name: `key ${button} of the ${panel}`, panel, button, sleeps: panel === 'Bedside panel',
  async look(who, day) {
    const page = await opens(who, day, this);
    const deed = shownBy(who, page);
    page.navigation.goBack();
    return [deed];
  },
  async act([{ how, whom }], { app: { AppGlobals } }, day) {
    const device = deviceOf(day, panel);
    const { func } = how as { func: number };
    const changed = await changedBy(day, func === AppGlobals.BTN_FUNC_OFF ? FULL : 0, () => {
      device.press(button - 1);
      device.release(button - 1);
    });
    return differences(day, changed, unitsOf(day, whom));
  },
});

const keys = [keyOn('Door panel', 1), keyOn('Door panel', 2), keyOn('Wall switch', 2), keyOn('Bedside panel', 1), keyOn('Bedside panel', 3)];

/** Opens the page of a random key, and chooses a new function and new targets. */
const choosesKeyJob = (functionsOf: (known: Person['app']['AppGlobals']) => readonly number[], choose: (page: Page<'SwitchButtonSetting'>) => void): Step => async (who, day, random) => {
  const { pages, app: { AppGlobals } } = who;
  const key = random.one(keys)!;
  const page = await opens(who, day, key);
  page.chooseFunction();
  pages.takeParams<{ callback(func: number): void }>('SwitchBtnFunction').callback(random.one(functionsOf(AppGlobals))!);
  choose(page);
  await chooses(who, random);
  const read = await readDuring(who, () => day.savesOnGateway(who, () => page.confirm()));
  const deed = shownBy(who, page);
  pages.close(2);
  return read.includes(SUCCESS) ? recordChoice(day, key, [deed]) : markUnsure(day, key);
};

const choosesDevices = (kind: 'light' | 'curtain') => (page: Page<'SwitchButtonSetting'>): void => {
  page.chooseDevices(kind);
  // The page asks first if the key still controls devices of the other kind.
  if (page.state.dialog === kind) page.openDevices(kind);
};

export const keySteps: Record<string, Step> = {
  'has a key switch lamps': choosesKeyJob(({ BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_LEVEL_TOGGLE }) => [BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_LEVEL_TOGGLE], choosesDevices('light')),
  'has a key bring each lamp to a light of its own': choosesKeyJob(({ BTN_FUNC_CUSTOM }) => [BTN_FUNC_CUSTOM], choosesDevices('light')),
  'has a key move curtains': choosesKeyJob(({ BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_CUSTOM }) => [BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_CUSTOM], choosesDevices('curtain')),
  'has a key bring a scene': choosesKeyJob(({ BTN_FUNC_SCENE }) => [BTN_FUNC_SCENE], page => page.chooseScene()),
  'has a key do nothing': choosesKeyJob(({ BTN_FUNC_NO_USE }) => [BTN_FUNC_NO_USE], () => {}),
};

import { SensorModeConst } from '../../app/commands/SensorModeConst';
import type { SensorTarget } from '../../app/core/types/vendor';
import { pause, until } from '../clock';
import type { Day, Step } from '../Day';
import type { SeededRandom } from '../SeededRandom';
import type { Person } from '../Person';
import { changedBy, chosenOn, differences, markUnsure, FULL, recordChoice, sceneId, unitsOf, type Automatic, type AutomaticAction } from './actions';
import { chooses, readDuring, SUCCESS, type Page } from '../choosing';
import { hasHappened } from '../troubles';
import { allHavePower, deviceOf, recordOf } from './home';

/** Longest time for the records of one sensor, which the server gets one by one. */
const RECORDS_MS = 60_000;

const { SENSOR_MODE_EXIT: LAMPS, SENSOR_MODE_CONSTANT_ILLUMINATION: CONSTANT, SENSOR_MODE_NORMAL: KEYS } = SensorModeConst;

interface Limit {
  luxLimit: number;
  timeType: number;
  startHour: number;
  endHour: number;
}

/** When the sensor reacts to movement: always, in some hours, or at night, each with and without a limit for the brightness. */
const limits = [{ timeType: 0, startHour: 0, endHour: 0 }, { timeType: 1, startHour: 10, endHour: 14 }, { timeType: 3, startHour: 0, endHour: 0 }]
  .flatMap(period => [0, 100].map(luxLimit => ({ ...period, luxLimit, startMinute: 0, endMinute: 0 })));

function isWithin({ luxLimit, timeType, startHour, endHour }: Limit, hour: number, lux: number): boolean {
  const isDay = hour >= 7 && hour < 19;
  return (!luxLimit || lux <= luxLimit) && [true, hour >= startHour && hour < endHour, isDay, !isDay][timeType];
}

const idOf = ({ app: { keyOf } }: Person, target: SensorTarget) => (target.apperanceType === 'scene' ? sceneId(target.controlId) : keyOf(target));

async function walksPast(day: Day, name: string, hour: number, lux: number, level = 0): Promise<string[]> {
  const { running: { world: { clock } } } = day;
  clock.turnTo(hour, 30);
  clock.lux = lux;
  const sensor = deviceOf(day, name);
  const changed = await changedBy(day, level, () => sensor.walkPast());
  sensor['movement']?.forget();
  return changed;
}

/** Checks that a movement switches the lamps on, but only at the hours and the brightness that the page shows. */
async function checkLights(day: Day, name: string, { how, whom }: AutomaticAction): Promise<string[]> {
  const found: string[] = [];
  for (const [hour, lux] of [[12, 10], [12, 300], [23, 10]]) {
    const wanted = isWithin((how as { limit: Limit }).limit, hour, lux) ? unitsOf(day, whom) : [];
    found.push(...differences(day, await walksPast(day, name, hour, lux), wanted).map(text => `at ${hour} h and ${lux} lux ${text}`));
  }
  return found;
}

// newer ones

/** Opens the sensor's page. Undefined if the sensor doesn't answer. */
async function opens({ pages, app }: Person, day: Day, name: string): Promise<Page<'EditSensorNew'> | undefined> {
  const device = deviceOf(day, name);
  const { btAddr, state: { pid, cid, lowPower } } = device;
  const { version = '' } = app.AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr) ?? {};
  const route = app.sensorRoute({ controlId: btAddr, index: 0, pid, cid }) as 'EditSensor' | 'EditSensorNew';
  pages.open<Page<'EditSensor' | 'EditSensorNew'>, Page<'EditSensorNew'>['params']>(route, app[route], { btAddr, unitIndex: 0, name, isLine: 1, version });
  // A sleeping sensor only now reports its settings.
  if (lowPower) device.touch();
  const isRead = ({ readBack: { work }, state }: Page<'EditSensorNew'>) => !!work.mode && (work.mode === KEYS || !!work.targets) && !!state.home && !!state.scenes;
  return await until(() => pages.top instanceof app.EditSensorNew && isRead(pages.top)) ? pages.top as Page<'EditSensorNew'> : undefined;
}

type ModePage = Page<'EditSensorExist' | 'EditSensorConstantIlluminance' | 'EditSensorNormal'>;

/** Opens the page of the sensor's current mode, or of the wanted one. */
async function opensMode({ pages, app: { EditSensorNormal } }: Person, sensor: Page<'EditSensorNew'>, wanted?: number): Promise<ModePage | undefined> {
  sensor.openMode();
  const { mode } = sensor.readBack.work;
  if (wanted && wanted !== mode) {
    const before = pages.top as ModePage;
    before.navigation.navigate('EditSensorMode', { ...before.params, mode: mode! });
    (pages.top as Page<'EditSensorMode'>).choose(wanted);
  }
  const page = pages.top as ModePage;
  const isRead = () => (page instanceof EditSensorNormal
    ? !!page.state.value && [0, 1].every(key => page.jobOf(key)) && !!page.home.get().scenes && !!page.home.get().gateway
    : !!page.home.get() && !!page.state.value && page['isWhole'](page.state.value));
  return await until(isRead) ? page : undefined;
}

function shownBy(who: Person, page: ModePage): AutomaticAction[] {
  const { EditSensorExist, EditSensorNormal, needsTargets } = who.app;
  if (page instanceof EditSensorNormal) {
    return [0, 1].map(key => page.jobOf(key)!).map(({ func, targets, sceneId: scene }) => (
      { how: { mode: KEYS, func }, whom: scene >= 0 ? [sceneId(scene)] : needsTargets(func) ? (targets as SensorTarget[]).map(target => idOf(who, target)) : [] }
    ));
  }
  const whom = page.targets.map(target => idOf(who, target));
  if (!(page instanceof EditSensorExist)) return [{ how: { mode: CONSTANT, targetLux: (page.state.value as { targetLux: number }).targetLux }, whom }];
  const { limit, offTime } = page.state.value!;
  const { luxLimit, timeType, startHour, endHour } = limit!;
  return [{ how: { mode: LAMPS, limit: { luxLimit, timeType, startHour, endHour }, ...(!page.targets.some(target => target.apperanceType === 'scene') && { offTime }) }, whom }];
}

const newer = (name: string): Automatic => ({
  name, sleeps: name === 'Battery sensor',
  async look(who, day) {
    const deeds = shownBy(who, (await opensMode(who, (await opens(who, day, name))!))!);
    who.pages.close(2);
    return deeds;
  },
  async act(deeds, { app: { AppGlobals: { BTN_FUNC_OFF } } }, day) {
    const [first, somebody] = deeds;
    const { mode } = first.how as { mode: number };
    if (mode === LAMPS) return checkLights(day, name, first);
    if (mode === CONSTANT) return differences(day, await walksPast(day, name, 12, 10), unitsOf(day, first.whom));
    const { func } = somebody.how as { func: number };
    return differences(day, await walksPast(day, name, 12, 10, func === BTN_FUNC_OFF ? FULL : 0), unitsOf(day, somebody.whom));
  },
});

async function choosesKeys(who: Person, opened: ModePage, random: SeededRandom): Promise<void> {
  const page = opened as Page<'EditSensorNormal'>;
  const { pages, app: { AppGlobals: { BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_SCENE, BTN_FUNC_NO_USE } } } = who;
  for (const key of [0, 1]) {
    const func = random.one([BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_SCENE, BTN_FUNC_NO_USE])!;
    page.chooseFunction(key, page.jobOf(key)!);
    pages.takeParams<{ callback(func: number): void }>('SwitchBtnFunction').callback(func);
    if (func === BTN_FUNC_SCENE) page.chooseScene(key, page.jobOf(key)!);
    else if (func !== BTN_FUNC_NO_USE) page.chooseLights(key, page.jobOf(key)!);
    await chooses(who, random);
  }
}

const newerSensors = ['Motion sensor', 'Key sensor', 'Presence sensor', 'Night light', 'Battery sensor'].map(newer);

// older ones

async function opensOlder({ pages, app: { AppGlobals, EditSensor } }: Person, day: Day, name: string) {
  const { btAddr } = deviceOf(day, name);
  const { version = '' } = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr) ?? {};
  const page = pages.open('EditSensor', EditSensor, { btAddr, unitIndex: 0, name, isLine: 1, version });
  await until(() => !!page.targets && page.questions.areAnswered && !!page.state.scenes);
  return page;
}

function shownByOlder(who: Person, page: Page<'EditSensor'>): AutomaticAction[] {
  const { luxLimit = 0, timeType = 0, startHour = 0, endHour = 0 } = page.work.limit ?? {};
  return [{ how: { limit: { luxLimit, timeType, startHour, endHour } }, whom: (page.targets ?? []).map(target => idOf(who, target)) }];
}

const older: Automatic = {
  name: 'Older sensor',
  async look(who, day) {
    const page = await opensOlder(who, day, this.name);
    const deeds = shownByOlder(who, page);
    page.navigation.goBack();
    return deeds;
  },
  async act([deed], _, day) {
    // If the server has refused the sensor's record, which the user was told, the app can't restore what the lamps do for this
    // sensor after a newer one has overwritten it.
    const { btAddr } = deviceOf(day, older.name);
    const isRecorded = recordOf(day).sensors.some(({ bdAddr }) => bdAddr === btAddr);
    return isRecorded || !hasHappened(day, 'has bad luck with the server') ? checkLights(day, older.name, deed) : [];
  },
};

/** On a slow network, saving a sensor's records takes long. A scene deleted meanwhile stays in the sensor until its number is reused. */
const recordsAreSaved = ({ app: { AppGlobals, openRecords } }: Person) => until(() => !openRecords(AppGlobals.UUID).length, RECORDS_MS);

const choosesSensorMode = (mode: number, choose: (who: Person, page: ModePage, random: SeededRandom) => Promise<void>): Step => async (who, day, random) => {
  const sensor = random.one(newerSensors)!;
  const whole = await opens(who, day, sensor.name);
  if (!whole || (mode === KEYS && !whole.hasNormalMode)) return who.pages.close(2);
  const page = await opensMode(who, whole, mode);
  if (!page) return who.pages.close(2);
  await choose(who, page, random);
  const { read, deeds } = await day.setsSensor(who, async () => {
    const read = await readDuring(who, () => page.save());
    const deeds = shownBy(who, page);
    await pause(1000);
    if (page.isMounted) page.navigation.goBack();
    await whole.save();
    who.pages.close(2);
    await recordsAreSaved(who);
    return { read, deeds };
  });
  if (read.includes(SUCCESS)) return recordChoice(day, sensor, deeds);
  // The sensor may have accepted a part of it. No page shows what it does then, until someone sets it again.
  chosenOn(day).delete(sensor.name);
};

async function choosesLamps(who: Person, page: ModePage, random: SeededRandom): Promise<void> {
  const { EditSensorConstantIlluminance, EditSensorExist } = who.app;
  if (page instanceof EditSensorExist || page instanceof EditSensorConstantIlluminance) page.openTargets();
  await chooses(who, random);
  if (page instanceof EditSensorExist) page.change({ offTime: random.one([30, 60, 300]), limit: random.one(limits), interval: random.one([0, 10]) });
  else if (page instanceof EditSensorConstantIlluminance) page.change({ targetLux: 500 });
}

export const sensorSteps: Record<string, Step> = {
  'has a sensor light lamps for whoever comes': choosesSensorMode(LAMPS, choosesLamps),
  'has a sensor keep the light of a room': choosesSensorMode(CONSTANT, choosesLamps),
  'has a sensor do one thing for somebody, and one for nobody': choosesSensorMode(KEYS, choosesKeys),
  async 'has an older sensor light lamps'(who, day, random) {
    const page = await opensOlder(who, day, older.name);
    page.openTargets();
    // This sensor only controls several lamps if they are a group.
    await chooses(who, random, 1);
    page.choose({ offTime: random.one([30, 60]), interval: 0, limit: random.one(limits) });
    const deeds = shownByOlder(who, page);
    const isTaken = await day.setsSensor(who, async () => {
      await page.save();
      await pause(1000);
      await recordsAreSaved(who);
      return !page.isMounted;
    });
    who.pages.close(2);
    // The lamps store the sensor's hours themselves.
    if (!allHavePower(day)) return void chosenOn(day).delete(older.name);
    return isTaken ? recordChoice(day, older, deeds) : markUnsure(day, older);
  },
};

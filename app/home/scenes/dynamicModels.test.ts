import type { AdvancedSceneAction, AdvancedSceneEntry } from '../../core/types/gateway';
import * as models from './dynamicModels';

const { ENDLESS, passOf, readPass } = models;
const settings: models.ModelSettings = { time: 500, level: 50, isWarm: true, colours: 1, cycles: 0 };
const places = (count: number) => Array.from({ length: count }, (_, k) => ({ type: 'group', target: String(k) }));

/** "500 1 ctl 32750 0 0": time, target, action and parameters. */
const text = ({ time, target, action, parameter }: AdvancedSceneAction) => [time, target, action, ...parameter].join(' ');

test.each<[name: string, model: number, end: number, fade: number, actions: string[], own?: Partial<models.ModelSettings>]>([
  ['switched, one way', models.SWITCH_RACE_ONE_WAY, 4500, 1000, ['0 0 onoff 1', '500 1 onoff 1', '2500 0 onoff 0', '2500 1 onoff 0']],
  ['lit, one way', models.LEVEL_RACE_ONE_WAY, 4500, 1000, ['0 0 ctl 32750 0 0', '500 1 ctl 32750 0 0', '2500 0 onoff 0', '2500 1 onoff 0']],
  ['cool, and warm on the way back', models.WHITE_RACE, 5500, 1000, [
    '0 0 ctl 32750 65535 0', '500 1 ctl 32750 65535 0', '1000 1 ctl 32750 0 0', '1500 0 ctl 32750 0 0', '3500 0 onoff 0', '3500 1 onoff 0']],
  ['switched, and off on the way back', models.SWITCH_RACE, 3500, 1000, ['0 0 onoff 1', '500 1 onoff 1', '1000 1 onoff 0', '1500 0 onoff 0']],
  ['lit, and off on the way back', models.LEVEL_RACE, 4500, 1000, ['0 0 ctl 65535 65535 0', '500 1 ctl 65535 65535 0', '1000 1 onoff 0', '1500 0 onoff 0'], { level: 100, isWarm: false }],
  ['breathing', models.LEVEL_BREATH, 1000, 500, ['0 0 ctl 32750 0 0', '0 1 ctl 32750 0 0', '500 0 onoff 0', '500 1 onoff 0']],
  ['breathing warm and cool', models.WHITE_BREATH, 2000, 500, [
    '0 0 ctl 32750 0 0', '0 1 ctl 32750 0 0', '500 0 onoff 0', '500 1 onoff 0', '1000 0 ctl 32750 65535 0', '1000 1 ctl 32750 65535 0', '1500 0 onoff 0', '1500 1 onoff 0']],
  ['from warm to cool', models.WHITE_GRADIENT, 2500, 500, ['0 0 ctl 32750 0 0', '0 1 ctl 32750 0 0', '500 0 ctl 32750 65535 0', '500 1 ctl 32750 65535 0', '1000 0 onoff 0', '1000 1 onoff 0']],
  ['a chase', models.CHASE, 3500, 500, ['500 0 ctl 32750 0 0', '1000 0 onoff 0', '1000 1 ctl 32750 65535 0', '1500 1 onoff 0']],
  ['colours for ever', models.COLOUR_CHANGE, ENDLESS, 500, ['0 0 loopLumeno 1', '0 1 loopLumeno 1']],
  ['colours three times', models.COLOUR_CHANGE, 5000, 500, ['0 0 loopLumeno 1', '4500 0 onoff 0', '0 1 loopLumeno 1', '4500 1 onoff 0'], { cycles: 3 }],
  ['from dark to bright', models.LEVEL_SHOW, 4500, 1000, ['0 0 ctl 6550 0 0', '500 1 ctl 65535 0 0', '2500 0 onoff 0', '2500 1 onoff 0']],
  ['side by side, warm to cool', models.WHITE_SHOW, 4500, 1000, ['0 0 ctl 32750 0 0', '500 1 ctl 32750 58950 0', '2500 0 onoff 0', '2500 1 onoff 0']],
  ['dimmable lamps, there and back', models.PLAIN_RACE, 3500, 1000, [
    '0 0 level 32750 0', '500 1 level 32750 0', '1000 1 level 32750 0', '1500 0 level 32750 0', '1500 0 onoff 0', '1500 1 onoff 0']],
  ['dimmable lamps, breathing', models.PLAIN_BREATH, 2000, 500, [
    '0 0 level 32750 0', '0 1 level 32750 0', '500 0 onoff 0', '500 1 onoff 0', '1000 0 level 32750 0', '1000 1 level 32750 0', '1500 0 onoff 0', '1500 1 onoff 0']],
  ['dimmable lamps, from dark to bright', models.PLAIN_SHOW, 4500, 1000, ['0 0 level 6550 0', '500 1 level 65535 0', '2500 0 onoff 0', '2500 1 onoff 0']],
  ['a rhythm demonstration', models.RHYTHM_DEMO, 33_000, 1000, ['0 0 dynamicFast', '0 1 dynamicFast', '31000 0 onoff 0', '31000 1 onoff 0']],
])('a dynamic scene for two lamps is written and read back: %s', (_, model, end, fade, actions, own = {}) => {
  const wanted = { ...settings, ...own };
  const pass = passOf(model, places(2), wanted);
  expect([pass.actions.map(text), pass.actionRoundEndTime, new Set(pass.actions.map(({ transitionTime }) => transitionTime))]).toEqual([actions, end, new Set([fade])]);

  const entry: AdvancedSceneEntry = { id: 10000, name: '', actionLoopCounter: wanted.cycles || ENDLESS, ...pass, appMode: model, appTime: wanted.time, appTemperature: Number(wanted.isWarm) };
  const read = readPass(entry);
  expect(read.firsts.map(({ target }) => target)).toEqual(['0', '1']);
  expect(read).toMatchObject({ time: wanted.time, isWarm: wanted.isWarm, cycles: wanted.cycles, ...(model === models.COLOUR_CHANGE && { colours: 1 }) });
  if (actions[0].includes('32750')) expect(read.level).toBe(50);
});

test('a gradient across lamps works with a single lamp and with many', () => {
  const values = (model: number, count: number) => passOf(model, places(count), settings).actions.slice(0, count).map(({ parameter }) => parameter);
  expect([values(models.LEVEL_SHOW, 1), values(models.WHITE_SHOW, 1)]).toEqual([[[6550, 0, 0]], [[32750, 0, 0]]]);
  expect(values(models.PLAIN_SHOW, 40).at(-1)).toEqual([99 * 655, 0]);
});

test.each([[0, 0, 1000], [2000, 500, 3500], [500, 400, 1000]])('after a lamp at %i ms that takes %i ms the pass ends at %i ms', (time, transitionTime, end) => {
  const action = { time, transitionTime, type: 'group', target: '160', action: 'onoff', parameter: [1] };
  expect(models.customPass([action]).actionRoundEndTime).toBe(end);
});

import { AppGlobals } from '../../../core/AppGlobals';
import { TimeType } from '../../../home/sensors/limits';
import { bridge, LAMP_BYTES } from '../../../mesh/control/fakeMesh';
import { openSetting } from '../../setting.fixture';
import { RuverizSensor } from './RuverizSensor';

const from = { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES };
const off = { enable: 0, step1Time: 0, funcion: 4, step1Level: 0, step1Para1: 0, step1Para2: 0, finalLevel: 0, offDuration: 5 };
const on = { ...off, enable: 1, step1Time: 30, step1Level: 65535, step1Para1: 32750, finalLevel: 3275 };
const night = { mac: LAMP_BYTES, type: 0x13, luxLimit: 0, startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 };

beforeEach(() => void jest.useFakeTimers());
afterEach(() => jest.clearAllTimers());

async function open(up: object = off, down: object = on) {
  const lamp = await openSetting(RuverizSensor, { name: 'Desk' }, { LONGITUDE: 8, LATITUDE: 50 });
  const tell = async (...parts: object[]) => {
    parts.forEach((part, unitIndex) => bridge.report('onSensorMotionStepSettingChanged', { ...from, ...off, ...part, unitIndex }));
    await lamp.pass();
  };
  await tell(up, down);
  bridge.sent();
  return { ...lamp, tell, value: () => lamp.page.state.value! };
}

const called = () => bridge.sent().map(([name, , ...values]) => [name, ...values]);

test('each setting shows once the lamp has reported it', async () => {
  const { value, answer, pass } = await open();
  expect(value().motion).toEqual({
    isOn: true, interval: 5,
    parts: [{ isTicked: false, level: 50, temperature: 50, time: 0, finalLevel: 0 }, { isTicked: true, level: 100, temperature: 50, time: 30, finalLevel: 5 }],
  });
  expect(value()).not.toHaveProperty('hasLight');
  await answer([95, 254, 0, 0, 0x2c, 0x01]);
  bridge.report('onSensorMotionActiveLimit', { ...from, status: 254, limits: [night] });
  await pass();
  expect(value()).toMatchObject({ lux: 300, period: { timeType: TimeType.NIGHT } });
});

test('settings that the lamp has not reported are not written; its light is measured a second after the save', async () => {
  const { page, tell, toast, visited, pass } = await open();
  page.changePart(0, { isTicked: true, finalLevel: 10 });
  page.changePart(1, { isTicked: false });
  void page.save();
  await pass();
  const names = called().map(([name]) => name);
  expect(names).not.toContain('sensorMotionActiveLimitAdd');
  expect(names).not.toContain('sensorMotionActiveLimitDel');
  expect(names.filter(name => name === 'sensorSettingOnoffSet')).toHaveLength(1);
  await tell({ enable: 1, step1Level: 32750, step1Para1: 32750, finalLevel: 6550 }, {});
  expect([toast(), visited]).toEqual(['Successful operation', ['back']]);

  bridge.report('onSensorSettingChanged', { sensorProperty: AppGlobals.SENSOR_PROPERTY_LUMINANCE, onoff: 1, sensitivity: 0 });
  await pass();
  void page.save();
  await pass(999);
  expect(called().at(-1)![0]).toMatch(/^onoffSet/);
  await pass(1);
  expect(called().map(([name, , , data]) => [name, data])).toEqual([['vendorSend', [94]]]);
});

test.each([[50, 25, 'refused'], [50, 10, 'sent'], [20, 10, 'refused'], [1, 0, 'refused']])('a light of %i %% that stays at %i %% is %s', async (level, finalLevel, outcome) => {
  const { page, toast, pass } = await open();
  page.changePart(0, { isTicked: true, level, finalLevel });
  void page.save();
  await pass();
  expect(toast()?.includes('twice') ? 'refused' : called().length ? 'sent' : '').toBe(outcome);
});

test('motion detection without any light can\'t be saved', async () => {
  const { page, toast, pass } = await open(off, off);
  page.changeMotion({ isOn: true });
  void page.save();
  await pass();
  expect([toast(), called()]).toEqual(['Please choose', []]);
});

test('a save succeeds only once the lamp reports the new light', async () => {
  const { page, tell, toast, visited, pass } = await open();
  page.changePart(1, { level: 60 });
  void page.save();
  await pass();
  await tell(off, on);
  expect(visited).toEqual([]);
  await tell(off, { ...on, step1Level: 39300 });
  expect([toast(), visited]).toEqual(['Successful operation', ['back']]);
});

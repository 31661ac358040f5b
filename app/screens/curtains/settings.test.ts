import { powerUpFrames } from '../../mesh/frames/powerUp';
import { AppGlobals } from '../../core/AppGlobals';
import { product, useProducts } from '../../mesh/devices/catalogue.fixture';
import { bridge, joinMesh, LAMP as CURTAIN, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { tellUnits } from '../../mesh/devices/units';
import { recordingNavigator } from '../screen.fixture';
import { openSetting } from '../setting.fixture';
import { AngleSetting } from './AngleSetting';
import { CurtainControl } from './CurtainControl/CurtainControl';
import { RollerShutterWithAngleAngleSetting } from './RollerShutterWithAngleAngleSetting';
import { StrokeSetting } from './StrokeSetting';

const cid = 32771;
const CURTAIN_KIND = AppGlobals.APPEARANCE_MOTORIZED_CURTAINS;
/** With slats that turn by 180 and by 90 degrees. */
const CURTAIN_PID = 121;
const SHUTTER_PID = 192;

beforeEach(() => {
  jest.useFakeTimers();
  useProducts(product(CURTAIN_PID, CURTAIN_KIND, [], { curtainType: 'openingAndClosingWithAngle' }), product(SHUTTER_PID, CURTAIN_KIND, [], { curtainType: 'rollerShutterWithAngle' }));
});

const item = { controlId: CURTAIN, isGroup: false as const, index: 0, name: 'Blind', pid: CURTAIN_PID, cid, level: 30, angle: 20, delayTime: 500 };

function open(tag: 'Page3' | 'SceneDetails' | 'DeviceConfigureSceneDetails', units = [unit({ apperanceType: 'curtain', pid: CURTAIN_PID, onOff: true, isLevel: true, level: 60, angle: 50 })]) {
  joinMesh(units);
  const callback = jest.fn();
  const page = new CurtainControl({ item, tag, callback }, recordingNavigator());
  page.mount();
  return { page, left: () => (page.unmount(), callback.mock.calls) };
}

test('a curtain shows what it reports or what was last set, and returns that on leaving', () => {
  const { page, left } = open('Page3');
  expect(page.state).toMatchObject({ level: 60, angle: 50 });
  page.turn(90 + 45);
  page.move(40);
  expect(bridge.sent().map(([, , ...told]) => told.slice(0, 2))).toEqual([[1, 75 * 655], [0, 40 * 655]]);
  page.turn(0);
  expect(left()).toEqual([[{ controlId: CURTAIN, isGroup: false, unitIndex: 0, level: 40, angle: 0, delayTime: 500 }]]);
});

test.each([['Page3', CURTAIN_PID, 180], ['DeviceConfigureSceneDetails', SHUTTER_PID, 90]] as const)('from %s, slats of product %i turn degree by degree up to %i', (tag, pid, max) => {
  joinMesh([unit({ apperanceType: 'curtain', pid, onOff: true, isLevel: true, level: 60, angle: 0 })]);
  const page = new CurtainControl({ item: { ...item, pid, angle: 0 }, tag }, recordingNavigator());
  page.mount();
  const seen = Array.from({ length: max }, () => {
    page.turn(page.state.degrees + 1);
    return page.state.degrees;
  });
  expect(seen).toEqual(seen.map((_, index) => index + 1));
  page.unmount();
});

test('a curtain that the mesh does not list keeps the values of its scene', () => {
  const { left } = open('SceneDetails', []);
  tellUnits();
  expect(left()).toEqual([[expect.objectContaining({ level: 30, angle: 20 })]]);
});

test('curtains don\'t move while a scene is edited without its devices', () => {
  const { page, left } = open('DeviceConfigureSceneDetails');
  page.turn(1);
  page.drive(true);
  page.stop();
  expect(bridge.sent()).toEqual([]);
  expect(left()).toEqual([[expect.objectContaining({ level: 100, angle: 1 })]]);
});

test.each([
  [SHUTTER_PID, 0, { offered: 30, typed: '' }, 21845],
  [CURTAIN_PID, 45, { offered: 90, typed: '' }, 32767],
  [CURTAIN_PID, 90, { offered: -1, typed: '180' }, 65535],
])('the slat angle of a motor of product %i can be changed from %i', async (pid, angle, chosen, level) => {
  const callback = jest.fn();
  const { page, pass, visited } = await openSetting(AngleSetting, { pid, cid, angle, callback });
  page.change(chosen);
  const saving = page.save();
  expect(bridge.sent()[0].slice(2, 4)).toEqual([1, powerUpFrames.level.make({ level })]);
  expect(callback).not.toHaveBeenCalled();
  bridge.report('onPowerupStateChanged', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: LAMP_BYTES, data: powerUpFrames.level.make({ level }) });
  await pass();
  await saving;
  expect([callback.mock.calls, visited]).toEqual([[[chosen.typed ? 180 : chosen.offered]], ['back']]);
});

test.each(['', '91', '-5', '-', 'x'])('"%s" is no angle for a shutter', async typed => {
  const { page, toast, frames } = await openSetting(AngleSetting, { pid: SHUTTER_PID, cid, angle: 45, callback: jest.fn() });
  page.type(typed);
  await page.save();
  expect([toast(), frames()]).toEqual(['Please enter a percentage(%)', []]);
});

test('slats are turned step by step, never below where they began, and the motor keeps the sum', async () => {
  joinMesh([unit({ apperanceType: 'curtain' })]);
  AppGlobals.AUTHORITY = 'owner';
  const page = new RollerShutterWithAngleAngleSetting({ btAddr: CURTAIN, name: '', pid: SHUTTER_PID, cid, callback: jest.fn() }, recordingNavigator());
  page.mount();
  for (const [direction, degrees] of [['up', '30'], ['up', '20'], ['down', '10'], ['down', '41'], ['down', ''], ['up', '-']] as const) {
    page.setState({ [direction]: degrees });
    page.turn(direction);
  }
  void page.save();
  expect(bridge.sent().map(call => call.at(-1))).toEqual([[85, 2, 25, 30, 0], [85, 2, 25, 20, 0], [85, 2, 26, 10, 0], [138, 40, 0], [137]]);
});

test('only an angle that the motor has confirmed is offered for copying to other motors', async () => {
  const { page, answer, frames, toast } = await openSetting(RollerShutterWithAngleAngleSetting, { name: '', pid: SHUTTER_PID, cid, callback: jest.fn() });
  const turn = (degrees: string) => {
    page.setState({ up: degrees });
    page.turn('up');
  };
  turn('65536');
  expect([toast(), frames()]).toEqual(['Please enter the angle (°)', []]);
  turn('40');
  void page.save();
  turn('10');
  // Answers an earlier request of the settings page.
  await answer([139, 254, 90, 0]);
  await answer([139, 254, 40, 0]);
  expect(page.state).toMatchObject({ isSaved: true, angle: 40 });
  page.unmount();
});

test('only users who may change the home can set the end positions of a motor', () => {
  joinMesh([unit({ apperanceType: 'curtain' })]);
  const page = new StrokeSetting({ btAddr: CURTAIN, name: '', pid: SHUTTER_PID, cid }, recordingNavigator());
  const teach = jest.fn();
  for (const role of ['user', 'owner']) {
    AppGlobals.AUTHORITY = role;
    page.teach(teach);
  }
  expect(teach).toHaveBeenCalledTimes(1);
});

import { hideToast } from '../../core/feedback';
import { openSetting } from '../setting.fixture';
import { DazzlingLight } from './DazzlingLight';
import { SwitchBgColor } from './SwitchBgColor';
import { VQSwitchColor } from './VQSwitchColor';

const OTHER_PANEL = [1, 2, 3, 4, 5, 6];
const zones = (...colour: number[]) => Array.from({ length: 8 }, () => colour).flat();
const callback = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  callback.mockClear();
});
afterEach(() => jest.useRealTimers());

test('a new key colour is saved once this panel reports it', async () => {
  const { page, answer, frames, pass, toast, visited } = await openSetting(SwitchBgColor, { callback });
  await answer([34, 1, 0], OTHER_PANEL);
  expect(page.state.value).toBeUndefined();
  await answer([34, 0, 1]);
  expect(page.state.value).toEqual({ light: 'orange' });
  page.change({ light: 'white' });
  frames();

  void page.save();
  expect(frames()).toEqual([[33, 1, 0], [32]]);
  await answer([34, 1, 0], OTHER_PANEL);
  await answer([34, 0, 1]);
  await pass(5000);
  expect([toast(), visited, callback.mock.calls, page.state.value]).toEqual(['Operation failed', [], [], { light: 'white' }]);

  void page.save();
  await answer([34, 1, 0]);
  expect([toast(), visited, callback.mock.calls]).toEqual(['Successful operation', ['back'], [['White']]]);
  page.unmount();
});

test('a slider of the dazzling light colours all zones, and leaves the other channels as the panel told them', async () => {
  const { page, answer, frames, toast, pass } = await openSetting(DazzlingLight, { callback });
  await answer([91, 254, 7, ...zones(16, 32, 48)]);
  frames();
  void page.setChannel(page.settings.values.get().colours!, 0, 200);
  await pass();
  expect(frames()).toEqual([[90, 0, ...zones(200, 32, 48)]]);
  await answer([91, 0], OTHER_PANEL);
  expect([toast(), callback.mock.calls]).toEqual([undefined, []]);
  await answer([91, 0]);
  expect([toast(), callback.mock.calls]).toEqual(['Successful operation', [[zones(200, 32, 48)]]]);
  page.unmount();
});

test.each(['user', 'visiter'])('a %s changes no light', async role => {
  const { page, answer, frames } = await openSetting(DazzlingLight, {}, { AUTHORITY: role });
  await answer([91, 254, 0, ...zones(16, 32, 48)]);
  frames();
  await page.setChannel(page.settings.values.get().colours!, 0, 200);
  expect(frames()).toEqual([]);
  page.unmount();
});

test('buttons and backlight have a hue each', async () => {
  const { page, answer, frames, toast, pass } = await openSetting(VQSwitchColor, {});
  const lights = () => page.settings.values.get().colours!;
  await answer([127, 254, 255, 128, 0, 0, 0, 255]);
  frames();
  expect(lights().hues).toEqual([30, 240]);
  void page.setHue(lights(), 0, 120);
  await pass();
  expect(frames()).toEqual([[126, 0, 255, 0, 0, 0, 255]]);
  await answer([127, 0]);
  expect(toast()).toBe('Successful operation');

  hideToast();
  void page.setHue(lights(), 1, 359);
  await pass();
  expect([lights().hues, frames()]).toEqual([[120, 359], [[126, 0, 255, 0, 255, 0, 4]]]);
  await answer([127, 5]);
  expect([lights().hues, toast()]).toEqual([[120, 240], 'Operation failed']);
  page.unmount();
});

test('a white light stays white while the other gets a hue', async () => {
  const { page, answer, frames, pass } = await openSetting(VQSwitchColor, {});
  await answer([127, 254, 255, 255, 255, 255, 255, 255]);
  frames();
  void page.setHue(page.settings.values.get().colours!, 1, 60);
  await pass();
  expect(frames()).toEqual([[126, 255, 255, 255, 255, 255, 0]]);
  page.unmount();
});

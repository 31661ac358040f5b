import { openSetting } from '../../setting.fixture';
import { QVRHomePageSettings } from '.';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a touch panel that says nothing about its new home page is asked for it', async () => {
  const { page, answer, frames, toast, visited } = await openSetting(QVRHomePageSettings, {});
  const scenes = [7, 1, 9, 3, 10, 3, 11, 3, 12, 3];
  const before = [175, 254, 1, 5, ...scenes];
  await answer(before);
  page.change({ theme: 3 });
  frames();
  void page.save();
  expect(frames()).toEqual([[174, 3, 3, ...scenes.slice(0, 6), ...Array<number>(12).fill(0)], [173]]);
  await answer(before);
  expect(toast()).toBeUndefined();
  await answer([175, 254, 3, 3, ...scenes.slice(0, 6)]);
  expect([toast(), visited]).toEqual(['Successful operation', ['back']]);
  page.unmount();
});

test('scenes are only stored in a touch panel once it has a theme', async () => {
  const { page, answer, frames, toast, visited } = await openSetting(QVRHomePageSettings, {});
  await answer([175, 254, 255, 0]);
  page.change({ scenes: [{ sceneId: 7, icon: 1 }] });
  frames();
  await page.save();
  expect([frames(), toast(), visited]).toEqual([[], 'Please choose', ['QVRHomeStylingSetting']]);
  page.change({ theme: 2 });
  void page.save();
  expect(frames()[0]).toEqual([174, 2, 1, 7, 1, ...Array<number>(16).fill(0)]);
  page.unmount();
});

import { files } from '../platform/files';
import { AppGlobals } from './AppGlobals';
import type { PictureName } from './iconFiles';
import { themeFile } from './themeFile';

const folder = 'file:///data/theme/1/';
const names: PictureName[] = ['LAMP_ON', 'CONTROL_RGB_ICON_BUTTON', 'CONTROL_OTC_ICON_STRIP', 'scene_icon_allon', 'ICO_CLONE', 'LAMP_OFF'];

afterEach(() => Object.assign(AppGlobals, { IS_THEME_IMAGE_LOCAL: true }));

test('pictures come from the downloaded theme if it has their file, otherwise from the app', () => {
  const list = jest.spyOn(files, 'names').mockReturnValue([
    'lamp_on@3x.png', 'control_rgb_icon_button.png', 'control_otc_icon_strip@3x.png', 'scene_icon_allon@3x.png', 'ico-clone@3x.png', 'lamp_off.png',
  ]);
  Object.assign(AppGlobals, { IS_THEME_IMAGE_LOCAL: false, IMAGE_BASE_URI: folder });
  expect(names.map(themeFile)).toEqual([
    `${folder}lamp_on@3x.png`, `${folder}control_rgb_icon_button.png`, `${folder}control_otc_icon_strip@3x.png`, `${folder}scene_icon_allon@3x.png`,
    `${folder}ico-clone@3x.png`, undefined,
  ]);
  expect(list).toHaveBeenCalledTimes(1);

  AppGlobals.IS_THEME_IMAGE_LOCAL = true;
  expect(themeFile('LAMP_ON')).toBeUndefined();
});

import { files } from '../platform/files';
import { AppGlobals } from './AppGlobals';
import { ExtraIcons, iconFiles, type PictureName } from './iconFiles';

/** These come in one size only. */
const withoutScale = ['control_brigh_icon_button', 'control_curtain_icon_button', 'control_otc_icon_button', 'control_rgb_icon_button'];

const assets: Partial<Record<PictureName, string>> = { ...iconFiles, ...ExtraIcons };

function fileOf(name: PictureName): string {
  if (name === 'CONTROL_OTC_ICON_STRIP') return 'control_otc_icon_strip@3x.png';
  const asset = assets[name] ?? name;
  return withoutScale.includes(asset) ? `${asset}.png` : `${asset}@3x.png`;
}

/** Names of the files in the theme's folder, read for the first picture. */
let folder = '';
let present = new Set<string>();

/** Path of the picture in the downloaded theme. Undefined if the theme lacks it, so that the app's own picture is shown. */
export function themeFile(name: PictureName): string | undefined {
  if (AppGlobals.IS_THEME_IMAGE_LOCAL) return undefined;
  if (folder !== AppGlobals.IMAGE_BASE_URI) {
    folder = AppGlobals.IMAGE_BASE_URI;
    present = new Set(files.names(folder));
  }
  if (!present.size) return undefined;
  const file = fileOf(name);
  return present.has(file) ? folder + file : undefined;
}

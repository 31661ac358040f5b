import { files } from '../platform/files';
import { isIos } from '../platform/os';
import { AppGlobals } from './AppGlobals';
import { DEFAULT_THEME_COLOR, type ThemeColor, type ThemeEntry } from './AppGlobals/theme';
import { ConfigStore, isUnset, readJson, writeJson } from './ConfigStore';
import { settings } from './settings';
import { anything, list, maybe, number, record, text } from './shape';

export type ThemeReply = Partial<Omit<ThemeEntry, 'uid'>> & { error?: string };

export const themeReply = record<ThemeReply>({
  version: number, colors: anything, functions: maybe(record({ notSupportS: maybe(list(text)) })), error: maybe(text),
});

const storedEntry = (): ThemeEntry | undefined =>
  readJson('theme')?.data?.find(({ uid }) => uid === AppGlobals.THEME_UID);

/** A theme may lack colours that were added to the app later. */
function complete(colors: Partial<ThemeColor>): ThemeColor {
  const usual = DEFAULT_THEME_COLOR;
  return {
    topNavigationBar: { ...usual.topNavigationBar, ...colors.topNavigationBar },
    bottomNavigationBar: { ...usual.bottomNavigationBar, ...colors.bottomNavigationBar },
    button: { ...usual.button, ...colors.button },
    popupBackground: colors.popupBackground ?? usual.popupBackground,
    airConditioning: { ...usual.airConditioning, ...colors.airConditioning },
    text: { ...usual.text, ...colors.text },
  };
}

function showTabs(notSupported?: string[] | null): void {
  const hidden = notSupported ?? [];
  AppGlobals.IS_LIGHT_TAB_SHOW = !hidden.includes(AppGlobals.LIGHT_TYPE);
  AppGlobals.IS_CURTAIN_TAB_SHOW = !hidden.includes(AppGlobals.CURTAIN_TYPE);
  AppGlobals.IS_SENSOR_TAB_SHOW = !hidden.includes(AppGlobals.SENSOR_TYPE);
}

/**
 * Applies the stored theme before the first screen is rendered. Returns the address of its current version, or undefined at the
 * very first start.
 */
export function openTheme(): string | undefined {
  const isFirstStart = !readJson('theme');
  if (isFirstStart) {
    const entry: ThemeEntry = { uid: '1', version: 0, colors: DEFAULT_THEME_COLOR, functions: { notSupportS: [] } };
    writeJson('theme', { data: [entry] });
    ConfigStore.putValue('themeUid', entry.uid);
    showTabs();
  }

  const uid = ConfigStore.getValue('themeUid');
  AppGlobals.THEME_UID = isUnset(uid) ? '1' : String(uid);
  AppGlobals.THEME_COLOR = complete(storedEntry()?.colors ?? {});

  const folder = encodeURIComponent(AppGlobals.THEME_UID);
  AppGlobals.IMAGE_BASE_URI = isIos ? `${files.documents}/${folder}/` : `file://${AppGlobals.ANDROID_SAVE_FILE_BASE_URI}/theme/${folder}/`;
  return isFirstStart ? undefined : `${settings.catalogueUrl}/v3/theme/${folder}`;
}

/** Applies the theme in the service's reply, unless that is an error. Returns true if the screens must be rendered again. */
export function acceptTheme(reply: ThemeReply | undefined): boolean {
  if (!reply?.colors || reply.error) return false;
  AppGlobals.THEME_COLOR = complete(reply.colors);
  showTabs(reply.functions?.notSupportS);
  // The files of the theme folder belong to the stored version; for a newer one there are none yet.
  AppGlobals.IS_THEME_IMAGE_LOCAL = (reply.version ?? 0) > (storedEntry()?.version ?? 0);
  return true;
}

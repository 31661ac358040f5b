import type { Outcome } from '../../cloud/HttpUtil/outcome';
import { newGet } from '../../cloud/HttpUtil/retrying';
import { AppGlobals } from '../../core/AppGlobals';
import { AppUpdateState } from '../../core/AppUpdateState';
import { ConfigStore, writeJson } from '../../core/ConfigStore';
import { MessageCatalog } from '../../core/MessageCatalog';
import { settings } from '../../core/settings';
import { list, maybe, number, record, text } from '../../core/shape';
import { OS } from '../../platform/os';

interface UpgradeReply {
  exists?: boolean;
  downloadUrl: string;
  force: boolean;
  major: number;
  minor: number;
  revision: number;
  contents?: { lang: string; contents: string }[];
}

const upgradeReply = record<UpgradeReply>({
  downloadUrl: text, major: number, minor: number, revision: number, contents: maybe(list(record({ lang: text, contents: text }))),
});

/** Whether the catalogue has a newer version than this one. */
export const askForUpgrade = (version: string, appName = AppGlobals.APP_NAME, osType = OS): Promise<Outcome<UpgradeReply>> =>
  newGet(`${settings.catalogueUrl}/v3/appUpgrade?${new URLSearchParams({ appName, osType, version })}`, upgradeReply);

/** Stores the offered version for the start, the about page and the mark on "Mine". False if there is nothing newer. */
export function keepUpgrade({ exists, downloadUrl, force, major, minor, revision, contents }: UpgradeReply): boolean {
  if (!exists) {
    ConfigStore.putValue('updateApk', '0');
    return false;
  }
  const updateVersion = `${major}.${minor}.${revision}`;
  const language = MessageCatalog.locale.includes('zh') ? 'zh' : 'en';
  const tips = (contents?.find(({ lang }) => lang === language) ?? contents?.[0])?.contents ?? '';
  Object.assign(AppUpdateState, {
    APP_UPDATE_PATH: downloadUrl, APP_UPDATE_FORCE: force, APP_UPDATE_VERSION: updateVersion, APP_UPDATE_TIPS: `${tips.replaceAll('\\n', '\n')}\n`,
  });
  writeJson('updateApk', { updateVersion, isUpdate: true, currentVersion: AppUpdateState.APP_CURRENT_VERSION, updatePath: downloadUrl });
  return true;
}

import { AppGlobals } from '../../../core/AppGlobals';
import { AppUpdateState } from '../../../core/AppUpdateState';
import { ConfigStore, readJson, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { settings } from '../../../core/settings';
import { list, maybe, number, record, text } from '../../../core/shape';
import { HttpUtil } from '../../../home/HttpUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { OS } from '../../../platform/os';
import type { Welcome } from './Welcome';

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

/** A newer version of the app. An optional one is offered once, a forced one at every start. */
export class AppUpgrade {
  constructor(private readonly page: Welcome) {}

  versionKnown(version: string): void {
    events.emit('app_version', version);
    if (AppUpdateState.APP_CURRENT_VERSION) return;
    AppUpdateState.APP_CURRENT_VERSION = version;
    if (this.page.state.isFirst) return;
    void this.checkUpdate();
    const deviceId = `${QxBleApi.getPhoneMac()}${ConfigStore.getValue('phone')}`;
    void HttpUtil.newPostJson(AppGlobals.APP_INFO, { deviceId, name: AppGlobals.APP_NAME, version });
  }

  private async checkUpdate(): Promise<void> {
    const query = new URLSearchParams({ appName: AppGlobals.APP_NAME, osType: OS, version: AppUpdateState.APP_CURRENT_VERSION });
    const outcome = await HttpUtil.newGet(`${settings.catalogueUrl}/v3/appUpgrade?${query}`, upgradeReply);
    if (!outcome.ok) return;
    AppGlobals.NETWORK_ERROR = 0;
    if (this.page.hasLeftStart) return;
    const { exists, downloadUrl, force, major, minor, revision, contents } = outcome.reply;
    if (!exists) return ConfigStore.putValue('updateApk', '0');

    const updateVersion = `${major}.${minor}.${revision}`;
    const language = MessageCatalog.locale.includes('zh') ? 'zh' : 'en';
    const tips = (contents?.find(({ lang }) => lang === language) ?? contents?.[0])?.contents ?? '';
    Object.assign(AppUpdateState, {
      APP_UPDATE_PATH: downloadUrl, APP_UPDATE_FORCE: force, APP_UPDATE_VERSION: updateVersion, APP_UPDATE_TIPS: `${tips.replaceAll('\\n', '\n')}\n`,
    });
    const isKnown = readJson('updateApk')?.updateVersion === updateVersion;
    if (force || !isKnown) this.page.setState({ isUpdate: true });
    writeJson('updateApk', { updateVersion, isUpdate: true, currentVersion: AppUpdateState.APP_CURRENT_VERSION, updatePath: downloadUrl });
  }

  install(): void {
    QxBleApi.goToMarket(AppUpdateState.APP_UPDATE_PATH, 'android');
    this.close();
  }

  /** The start waited for the answer and goes on. */
  close(): void {
    this.page.setState({ isUpdate: false, isSplash: false });
    this.page.login.restart();
  }
}

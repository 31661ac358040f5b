import { AppGlobals } from '../../../core/AppGlobals';
import { AppUpdateState } from '../../../core/AppUpdateState';
import { ConfigStore, readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { askForUpgrade, keepUpgrade } from '../../../home/data/appUpgrade';
import { HttpUtil } from '../../../home/HttpUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { OS } from '../../../platform/os';
import type { Welcome } from './Welcome';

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
    const outcome = await askForUpgrade(AppUpdateState.APP_CURRENT_VERSION);
    if (!outcome.ok) return;
    AppGlobals.NETWORK_ERROR = 0;
    if (this.page.hasLeftStart) return;
    const known = readJson('updateApk')?.updateVersion;
    if (!keepUpgrade(outcome.reply)) return;
    const { APP_UPDATE_FORCE, APP_UPDATE_VERSION } = AppUpdateState;
    if (APP_UPDATE_FORCE || known !== APP_UPDATE_VERSION) this.page.setState({ isUpdate: true });
  }

  install(): void {
    QxBleApi.goToMarket(AppUpdateState.APP_UPDATE_PATH, OS);
    this.close();
  }

  /** Continues the start, which was waiting for the user's answer. */
  close(): void {
    this.page.setState({ isUpdate: false, isSplash: false });
    this.page.login.restart();
  }
}

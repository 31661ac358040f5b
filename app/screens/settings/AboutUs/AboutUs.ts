import { AppUpdateState } from '../../../core/AppUpdateState';
import { ConfigStore, isUnset, readJson } from '../../../core/ConfigStore';
import { Loading, toastLong, toastShort, withProgress } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { askForUpgrade, keepUpgrade } from '../../../home/data/appUpgrade';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { OS } from '../../../platform/os';

declare module '../../../core/routes' {
  interface RouteParams {
    AboutUs: undefined;
  }
}

const DOWNLOADING = 4;
const LOG_MS = 5000;

interface State {
  version: string;
  isUpdateApk: boolean;
  /** Download progress in percent; undefined while nothing is being downloaded. */
  progress?: number;
}

/** Shows the app's version, offers a newer one, and uploads the app's log. */
export class AboutUs extends Screen<State> {
  state: State = { version: AppUpdateState.APP_CURRENT_VERSION, isUpdateApk: !isUnset(ConfigStore.getValue('updateApk')) };

  protected override mounted(): void {
    this.on('app_version', version => void this.askForUpgrade(version));
    this.addCleanup(QxBleApi.on('dowanloadApk', ({ state, progress }) => {
      if (state === DOWNLOADING) this.setState({ isUpdateApk: true, progress });
      else this.setState({ progress: undefined });
    }));
    this.addCleanup(QxBleApi.on('uploadLog', result => {
      this.endUpload();
      if (result === 1) toastShort(MessageCatalog.t('toast26'));
      else toastLong(MessageCatalog.t('toast27'));
    }));
  }

  protected override unmounted(): void {
    this.endUpload();
  }

  /** The bridge answers with `app_version`, which starts the check for an upgrade. */
  checkVersion(): void {
    QxBleApi.getVersion();
  }

  private async askForUpgrade(version: string): Promise<void> {
    AppUpdateState.APP_CURRENT_VERSION = version;
    this.setState({ version });
    const outcome = await withProgress(askForUpgrade(version));
    if (outcome.ok && keepUpgrade(outcome.reply)) this.setState({ isUpdateApk: true });
    else if (this.isMounted) toastShort(outcome.ok ? MessageCatalog.t('no_need_to_update') : outcome.error);
  }

  update(): void {
    if (this.state.progress !== undefined) return;
    toastShort(MessageCatalog.t('app_update_tips2'));
    // The offer may be one of an earlier run.
    QxBleApi.goToMarket(AppUpdateState.APP_UPDATE_PATH || (readJson('updateApk')?.updatePath ?? ''), OS);
  }

  uploadLog(): void {
    QxBleApi.uploadLog();
    Loading.show(0);
    this.after('upload', LOG_MS, () => Loading.hidden());
  }

  private endUpload(): void {
    if (this.isPending('upload')) Loading.hidden();
    this.cancel('upload');
  }
}

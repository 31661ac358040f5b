import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { chooseLanguage } from '../../../core/language';
import { languageNumber, MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { TripleTap } from '../../TripleTap';

declare module '../../../core/routes' {
  interface RouteParams {
    AppSetting: undefined;
  }
}

interface State {
  /** There is newer firmware for a device of the mesh. */
  isOta: boolean;
  language: 1 | 2 | 3;
  isCentral: boolean;
  isAdvanced: boolean;
  isChoosing: boolean;
}

const titleTaps = new TripleTap();

/** What holds for the whole app on this phone. */
export class AppSetting extends Screen<State> {
  state: State = {
    isOta: AppGlobals.IS_OTA,
    language: languageNumber(),
    isCentral: ConfigStore.getValue('central') === 'true',
    isAdvanced: ConfigStore.getValue('advancedSettings') === '1',
    isChoosing: false,
  };

  protected override mounted(): void {
    this.on('is_ota', isOta => this.setState({ isOta }));
  }

  openFirmware(): void {
    if (MeshUtil.authorityAdminOrUser()) this.navigation.navigate('Firmware', { version: 'all', isMcu: false });
  }

  openWireless(): void {
    if (requireMesh()) this.navigation.navigate('WirelessSetting');
  }

  openNfc(): void {
    if (QxBleApi.startSTNFC()) this.navigation.navigate('STNFCSetting');
    else refuse('nfc_tips6');
  }

  async chooseLanguage(language: 1 | 2 | 3): Promise<void> {
    this.setState({ isChoosing: false });
    try {
      await withProgress(chooseLanguage(language));
    } catch {
      return void refuse('check_net');
    }
    // The demo home stores names in the present language.
    if (isDemo()) MeshUtil.saveDemo();
    // A later choice may have overtaken this one.
    const present = languageNumber();
    this.setState({ language: present });
    events.emit('setLanguage', present);
  }

  /** Sets how the phone joins meshes from now on: as central or as peripheral. */
  switchCentral(isCentral: boolean): void {
    ConfigStore.putValue('central', String(isCentral));
    QxBleApi.saveJoinMethod(isCentral ? AppGlobals.JOIN_METHOD_CENTRAL : AppGlobals.JOIN_METHOD_PERIPHERAL);
    this.setState({ isCentral });
  }

  switchAdvanced(isAdvanced: boolean): void {
    ConfigStore.putValue('advancedSettings', isAdvanced ? '1' : '0');
    this.setState({ isAdvanced });
  }

  /** Three taps release the home's edit lock, if another user's phone still holds it. */
  async tapTitle(): Promise<void> {
    if (!titleTaps.tap()) return;
    const outcome = await HttpUtil.delete(AppGlobals.DELETE_HOME_LOCK + AppGlobals.UUID);
    if (outcome.ok && outcome.reply.result) toastShort(MessageCatalog.t('toast28'));
  }
}

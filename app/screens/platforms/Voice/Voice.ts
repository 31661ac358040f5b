import { reply } from '../../../cloud/replies';
import { AppGlobals } from '../../../core/AppGlobals';
import { isProvider } from '../../../core/conditions';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { record, text } from '../../../core/shape';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { homeKitCode } from '../../../mesh/devices/homeKitCode';
import { HOMEKIT, platforms } from './platforms';

interface VoiceParams {
  /** Index in `platforms`. */
  voiceType: number;
  /** Address of the home gateway, if it serves the platform; empty while it is offline. */
  btAddr?: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Voice: VoiceParams;
  }
}

interface State {
  /** The account or code that the user enters on the other platform; empty until it is known. */
  account: string;
  isAsking: boolean;
}

const homeDetail = reply({ body: record<{ homeIndex: string }>({ homeIndex: text }) });

/** How the home is reached from a speaker or from another maker's app. */
export class Voice extends Screen<State, VoiceParams> {
  readonly btAddr = this.params.btAddr ?? '';
  readonly isHomeKit = this.params.voiceType === HOMEKIT;
  readonly platform = platforms[this.params.voiceType];
  state: State = { account: this.isHomeKit && this.btAddr ? homeKitCode(this.btAddr) : '', isAsking: false };

  protected override mounted(): void {
    if (!this.isHomeKit && !isProvider()) void this.readAccount();
  }

  /** The platforms identify a home by the user's account and the home's own number. */
  private async readAccount(): Promise<void> {
    const phone = ConfigStore.getValue('phone');
    const detail = await HttpUtil.get(AppGlobals.GET_HOME_DETAILS + AppGlobals.UUID, homeDetail);
    const homeIndex = detail.ok && detail.reply.body?.homeIndex;
    if (homeIndex && !isUnset(phone)) this.setState({ account: `${phone}-${homeIndex}` });
  }

  openTutorial(url: string): void {
    this.navigation.navigate('WebHelp', { url, title: MessageCatalog.t('voice_tips4') });
  }

  askToReset(): void {
    this.setState({ isAsking: MeshUtil.authorityAdminOrUser() });
  }

  reset(): void {
    this.setState({ isAsking: false });
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.platform.reset?.(this.btAddr);
    this.navigation.goBack();
  }
}

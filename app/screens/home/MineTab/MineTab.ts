import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor, isLoggedIn, isWithoutAccount } from '../../../core/conditions';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { atEndOf } from '../../../core/lifetimes';
import { MainTab } from '../../../core/mainFrame';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { servingGateway } from '../../../home/gateway/servingGateway';
import { LoadFaults } from '../../../home/hub/LoadFaults';
import { MeshUtil } from '../../../home/MeshUtil';
import { maskedAccount } from '../../account/maskedAccount';
import { TripleTap } from '../../TripleTap';
import { sendLog } from './sendLog';

export interface MineTabState {
  /** Empty while nobody is logged in. */
  phone: string;
  dialog?: 'localLogin' | 'logNumber' | 'loadFault';
  isOta: boolean;
  isUpdateApk: boolean;
  /** The number under which the maker finds this phone's log. */
  logNumber: number;
  fault?: ReturnType<LoadFaults['take']>;
}

/** While one of these is open, an installer is still alerted to load faults. */
const watchedScreens: readonly RouteName[] = ['ProjectManagement', 'AuxiliaryFunctions'];

const faults = new LoadFaults();

const shownAccount = () => {
  const phone = ConfigStore.getValue('phone');
  return isLoggedIn() && !isUnset(phone) ? maskedAccount(String(phone)) : '';
};

const hasAppUpdate = () => !isUnset(ConfigStore.getValue('updateApk'));

/** "Mine": the way to everything that is not a room. */
export class MineTab extends Screen<MineTabState> {
  state: MineTabState = {
    phone: shownAccount(), isOta: AppGlobals.IS_OTA, isUpdateApk: hasAppUpdate(), logNumber: 0,
  };

  private readonly titleTaps = new TripleTap();
  private isSelected = true;
  /** Load faults are shown on this tab. */
  private isInFront = true;
  private isWatching = false;

  protected override mounted(): void {
    this.addCleanup(atEndOf('mesh', faults.forget));
    this.on('is_ota', isOta => this.setState({ isOta }));
    this.on('hard_fault', reply => {
      const fault = this.isInFront && faults.take(reply);
      if (fault) this.setState({ fault, dialog: 'loadFault' });
    });
    this.on('custom_tab_bar', tab => {
      this.isSelected = Number(tab) === MainTab.MINE;
      this.isInFront = this.isSelected;
      if (this.isSelected) this.refresh();
    });
    this.refresh();
  }

  protected override focused(): void {
    this.isWatching = false;
    // While another tab is open, that tab's own page shows the alert.
    this.isInFront = this.isSelected;
    this.setState({ phone: shownAccount(), isUpdateApk: hasAppUpdate() });
  }

  protected override blurred(): void {
    if (!this.isWatching) this.isInFront = false;
  }

  /** Publishes the lists of the joined mesh again, including the gateways. */
  private refresh(): void {
    this.setState({ phone: shownAccount(), isUpdateApk: hasAppUpdate() });
    MeshUtil.publishUnits();
  }

  open(route: RouteName, params: object = {}): void {
    this.isWatching = watchedScreens.includes(route);
    this.navigation.navigate(route, params);
  }

  openAccount(): void {
    if (isLoggedIn()) return this.open('Account');
    this.navigation.popToTop();
    this.navigation.navigate('Login');
  }

  openHomes(): void {
    if (isWithoutAccount() || isVisitor() || isDemo()) return;
    this.open('HomeManagement', { tag: 'Page5', callback: () => {} });
  }

  openPlatforms(): void {
    if (isUnset(ConfigStore.getValue('using'))) refuse('toast4');
    else this.open('OtherPlatform', { tag: 'Page5' });
  }

  openAutomation(): void {
    const isLocal = AppGlobals.IS_THEME_IMAGE_LOCAL;
    if (isLocal && !requireMesh()) return;
    const { ALL_DEVICES_UNITS, GATE_WAY_LAN_CID, GATE_WAY_DOMIRA_PID } = AppGlobals;
    const btAddr = isDemo() ? '' : servingGateway(ALL_DEVICES_UNITS.filter(({ cid, pid }) => GATE_WAY_LAN_CID.includes(cid) && GATE_WAY_DOMIRA_PID.includes(pid)));
    if (!btAddr) return void refuse('no_homekit_tips');
    if (isLocal || MeshUtil.authorityAdminOrUser()) this.open('AutoScene', { btAddr });
  }

  enterVirtualHome(): void {
    MeshUtil.saveDemo();
    events.emit('tab', MainTab.HOME);
  }

  tapTitle(): void {
    if (!this.titleTaps.tap()) return;
    toastShort(MessageCatalog.t('toast28'));
    this.setState({ logNumber: sendLog(), dialog: 'logNumber' });
  }

  closeDialog(): void {
    this.setState({ dialog: undefined });
  }

  followFault(): void {
    const { fault } = this.state;
    this.closeDialog();
    if (fault) faults.follow(this, fault);
  }
}

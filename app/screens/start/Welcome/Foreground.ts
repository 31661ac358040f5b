import { AppState } from 'react-native';
import { accountRequests } from '../../../cloud/account/accountRequests';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor, isLoggedIn } from '../../../core/conditions';
import { writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { loseHome } from '../../../home/roads/leaveAccount';
import { adoptStoredHome, hasStoredHome } from '../../../home/roads/storedHome';
import { PingUtil } from '../../../mesh/road/PingUtil';
import { isAndroid } from '../../../platform/os';
import type { Welcome } from './Welcome';

const SPLASH_MS = 1000;

/** What may have changed while the app was away. */
export class Foreground {
  private wasAway = false;

  constructor(private readonly page: Welcome) {}

  listen(): void {
    const subscription = AppState.addEventListener('change', state => {
      if (state === 'background') {
        this.wasAway = true;
        AppGlobals.NEXT_APP_STATE = 'background';
      } else if (state === 'active') {
        AppGlobals.NEXT_APP_STATE = 'active';
        if (this.wasAway) this.returned();
        this.wasAway = false;
      }
    });
    this.page.endWith(() => subscription.remove());
  }

  private returned(): void {
    const hasAccount = isLoggedIn() && !isVisitor();
    // The camera of a QR scan is no time away, and the virtual home knows no other homes.
    if (!hasAccount || PingUtil.SCAN_QR_BY_BACK || isDemo()) return;
    void this.refreshHomes();
    if (!isAndroid) return;
    this.page.setState({ isSplash: true });
    this.page.after('foreground', SPLASH_MS, () => {
      this.page.setState({ isSplash: false });
      this.page.hasLeftStart = true;
      if (this.page.isFocused) this.page.navigation.navigate('Main');
    });
  }

  private async refreshHomes(): Promise<void> {
    const homes = await accountRequests.homeList();
    if (!homes || isDemo()) return;
    AppGlobals.HOME_LIST = homes;
    writeJson('homeList', homes);
    if (!hasStoredHome()) return;
    if (!adoptStoredHome()) return this.homeIsGone();
    this.page.pings.keepPresent();
    void ServerUtil.initHomeDevice();
    void ServerUtil.initHomeDeviceUnitGroups({ action: 'update' });
    void ServerUtil.initHomeGroup();
    void ServerUtil.initHomeRhythm();
    if (this.page.transport.isBluetoothGone()) void this.page.transport.bleToRemote(SPLASH_MS);
  }

  /** Somebody else removed the home from the account. */
  private homeIsGone(): void {
    loseHome();
    MeshUtil.initAllDevicesData([]);
    MeshUtil.allDevices([]);
    void MeshUtil.getOtaData([]);
    PingUtil.PING_STATUS = 0;
    void ServerUtil.getAllMeshInfo(AppGlobals.HOME_LIST, 0, []);
    events.emit('using_home_delete', 1);
  }
}

import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { bridgeUpgrades, controllerUpgrades, type FirmwareUpgradeItem, gatewayUpgrades, upgradesOf } from '../../../home/data/newerFirmware';
import { deviceUpgrades } from '../../../home/panels/firmware';
import { onReached } from '../../askWhenReached';
import { followVersion } from '../../FirmwareOffer';
import { TripleTap } from '../../TripleTap';
import { ownFirmware } from '../ownFirmware';

export interface FirmwareParams {
  /** "all" for the whole mesh, else what is installed: "61904 2.4", or the own version of a controller or gateway. */
  version?: string;
  btAddr?: string;
  pid?: number;
  cid?: number;
  /** 0: the gateway's own firmware, and not that of its Bluetooth module. */
  appId?: number;
  /** For the controller behind the device's Bluetooth module. */
  isMcu?: boolean;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Firmware: FirmwareParams;
  }
}

interface State {
  /** Undefined until the service has answered. */
  upgrades?: FirmwareUpgradeItem[];
  isAsking: boolean;
}

const TEST_ENVIRONMENT = 'env=test&';
const titleTaps = new TripleTap();

/** The phone often returns after a few seconds, through another transport. */
const LOSS_MS = 20_000;

const installedNow = (): string => JSON.stringify(AppGlobals.OTA_DATA);

/** Which new firmware there is. */
export class Firmware extends Screen<State, FirmwareParams> {
  state: State = { isAsking: true };

  /** The last request; answers to earlier ones are ignored. */
  private question?: Promise<unknown>;
  private version = this.params.version ?? '';
  /** The versions in the whole mesh when the last request was sent. */
  private installed = '';

  protected override mounted(): void {
    const { btAddr, appId, isMcu } = this.params;
    // Firmware that was installed meanwhile is no longer offered.
    if (btAddr && appId !== 0 && !isMcu) followVersion(this, btAddr, version => {
      this.version = version;
      void this.check();
    });
    // Sent with each list of devices, but few of these contain other versions.
    if (this.version === 'all') this.on('is_ota', () => this.installed !== installedNow() && void this.check());
    this.on('mesh_status', status => status === 0 && this.after('lost', LOSS_MS, () => this.forget()));
    this.addCleanup(onReached(() => {
      this.cancel('lost');
      this.checkAgain();
    }));
    this.on('broker_back', () => this.checkAgain());
    void this.check();
  }

  /** The phone may have left the mesh for an upgrade on the page above. */
  protected override focused(): void {
    this.checkAgain();
  }

  private checkAgain(): void {
    if (!this.state.upgrades && !this.state.isAsking) void this.check();
  }

  async check(): Promise<void> {
    this.installed = installedNow();
    const question = this.ask();
    this.question = question;
    this.setState({ isAsking: true });
    const upgrades = await question;
    if (this.question !== question || !this.isMounted) return;
    if (!upgrades && this.state.upgrades) refuse('check_net');
    this.setState({ isAsking: false, upgrades: upgrades ?? this.state.upgrades });
  }

  private ask(): ReturnType<typeof upgradesOf> {
    const { version, params: { appId, pid = 0, cid = 0, isMcu } } = this;
    if (version === 'all') return upgradesOf(AppGlobals.OTA_DATA);
    if (isMcu) return controllerUpgrades(appId ?? 0, version);
    const own = appId === 0 ? ownFirmware(pid, cid) : undefined;
    if (own === 'gateway') return gatewayUpgrades(version);
    return own === 'bridge' ? this.ofBridge() : deviceUpgrades(version, pid, cid);
  }

  private async ofBridge(): ReturnType<typeof upgradesOf> {
    const upgrades = await bridgeUpgrades();
    return upgrades?.map(upgrade => ({ ...upgrade, appId: 0 }));
  }

  private forget(): void {
    this.question = undefined;
    this.setState({ isAsking: false, upgrades: undefined });
  }

  open(upgrade: FirmwareUpgradeItem): void {
    const { version, btAddr = '', pid = 0, cid = 0, isMcu = false } = this.params;
    const device = version === 'all' ? { btAddr: '', pid: 0, cid: 0 } : { btAddr, pid, cid };
    const uris = (this.state.upgrades ?? []).map(({ uri }) => uri);
    this.navigation.navigate('FirmwareUpgrade', { ...upgrade, ...device, isMcu, uris });
  }

  /** Three taps select the catalogue's test environment until the app restarts. */
  tapTitle(): void {
    if (!titleTaps.tap()) return;
    toastShort(MessageCatalog.t('start_the_test_environment'));
    if (!AppGlobals.GET_OTA.endsWith(TEST_ENVIRONMENT)) AppGlobals.GET_OTA += TEST_ENVIRONMENT;
  }
}

import { AppGlobals } from '../../../core/AppGlobals';
import { tabOfProduct, type Tab } from '../../../core/deviceKinds';
import { Loading } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import type { MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { FoundDevice } from '../../../home/adding/DeviceScan';
import { resetDevices } from '../../../mesh/control/deviceOperations';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { ScanUtil } from '../../../mesh/transport/ScanUtil';
import { isIos } from '../../../platform/os';
import { CodeScan } from '../CodeScan';

interface Params {
  /** Names the screen that opened it. */
  tag?: string;
  /** Gets the device, to add it, or nothing when the user comes back without one. */
  callback?: (device?: FoundDevice) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ScanDeviceByQR: Params;
  }
}

interface State {
  /** The user is asked whether to stop scanning. Only on iOS, where the scanner itself can't be closed. */
  isAsking: boolean;
  /** Says on which page this device must be added instead. */
  refusal?: MessageKey;
}

/** The kind of device that each opening page adds. */
const added: Readonly<Record<string, Tab | undefined>> = { Page2: 'light', Page3: 'curtain', Page4: 'sensor', Light: 'light' };

/** Every tab adds air panels, too. */
function accepts(tag: string, appearance: number): boolean {
  const tab = added[tag];
  return !!tab && (tabOfProduct(appearance) === tab || (appearance === AppGlobals.APPEARANCE_AIR_PANEL && tag !== 'Light'));
}

const homes: Readonly<Record<Tab, MessageKey>> = {
  light: 'scan_device_by_qr_tips1', curtain: 'scan_device_by_qr_tips2', sensor: 'scan_device_by_qr_tips3',
};

function homeOf(appearance: number): MessageKey {
  const tab = tabOfProduct(appearance);
  if (tab) return homes[tab];
  return appearance === AppGlobals.APPEARANCE_NETWORK_DEVICE ? 'scan_device_by_qr_tips4' : 'scan_device_by_qr_tips5';
}

/** Place of "Searching for devices" in `LOADING_TIPS`. */
const SEARCHING = 9;
const LIMIT_MS = 15_000;
const QUESTION_MS = 2000;
const RESET_MS = 2000;
/** By then the device has restarted, and the phone has stopped advertising the reset. */
const SCAN_MS = 4000;

/** Finds a device by the code on it, in whatever mesh it is, for the screen that adds it. */
export class ScanDeviceByQR extends Screen<State, Params> {
  state: State = { isAsking: false };
  readonly code = new CodeScan(this, btAddr => this.search(btAddr));
  private btAddr = '';
  private found?: FoundDevice;

  protected override mounted(): void {
    this.on('scan_data', device => this.heard(device));
    this.code.listen();
    this.askSoon();
  }

  protected override unmounted(): void {
    this.endSearch();
    AppGlobals.IS_SCAN_DEVICE = false;
    if (this.found && !this.state.refusal) return;
    ScanUtil.stopScan();
    this.params.callback?.();
  }

  private askSoon(): void {
    if (isIos) this.after('question', QUESTION_MS, () => this.setState({ isAsking: true }));
  }

  goOn(): void {
    this.setState({ isAsking: false });
    this.code.start();
    this.askSoon();
  }

  /** Resets the device, as it can't be found before. A second code replaces the first, within the same time limit. */
  private search(btAddr: string): void {
    if (this.found) return;
    this.cancel('question');
    this.setState({ isAsking: false });
    if (!this.isPending('search')) {
      Loading.show(SEARCHING);
      this.after('search', LIMIT_MS, () => this.giveUp());
    }
    ScanUtil.scanDevice(false);
    AppGlobals.IS_SCAN_DEVICE = true;
    this.btAddr = btAddr;
    this.after('step', RESET_MS, () => {
      resetDevices(btAddr);
      this.after('step', SCAN_MS, () => QxBleApi.scanDevice());
    });
  }

  private endSearch(): void {
    if (!this.isPending('search')) return;
    this.cancel('search');
    this.cancel('step');
    Loading.hidden();
  }

  private giveUp(): void {
    Loading.hidden();
    this.navigation.goBack();
    refuse('toast8');
  }

  private heard(device: FoundDevice): void {
    const { tag = '', callback } = this.params;
    if (this.found || device.btAddr !== this.btAddr) return;
    this.found = device;
    this.endSearch();
    if (!accepts(tag, device.apperance)) return this.setState({ refusal: homeOf(device.apperance) });
    callback?.(device);
    this.navigation.goBack();
  }
}

import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, isUnset, readJson, writeJson } from '../../../core/ConfigStore';
import { completeCatalogue, loadFeatures } from '../../../home/data/catalogue';
import { HttpUtil } from '../../../home/HttpUtil';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { getPid } from '../../../mesh/devices/productLists';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { exitApp } from '../../../platform/backKey';
import { bluetooth } from '../../../platform/bluetooth';
import { isAndroid, isIos } from '../../../platform/os';
import type { Welcome } from './Welcome';

const hasAgreed = () => ConfigStore.getValue('firstUsing') === '1';

const LEARN_AGAIN_MS = 300_000;

/** On Android nothing about the user or the phone is used before they agree to the privacy terms. */
export class Consent {
  constructor(private readonly page: Welcome) {}

  agree(): void {
    ConfigStore.putValue('firstUsing', '1');
    this.userAgree();
    this.page.setState({ isFirst: false, isSplash: false });
  }

  refuse(): void {
    exitApp();
  }

  /** Starts what has been waiting for the consent. Also called at every start. */
  userAgree(): void {
    if (isIos && !hasAgreed()) {
      ConfigStore.putValue('firstUsing', '1');
      this.page.setState({ isFirst: false });
    }
    if (isAndroid && !hasAgreed()) return;
    if (isAndroid) QxBleApi.initAnalytics();
    this.page.on('catalogue_wanted', () => void completeCatalogue());
    this.getApperance();
    this.page.addCleanup(bluetooth.watch(state => this.page.adapterState(state)));
    this.page.transports.search.searchDnssd();
  }

  /** The stored catalogue, else the built-in one, until the server's arrives. */
  private getApperance(): void {
    void this.learnFeatures();
    void HttpUtil.getCidPidInfo();
    if (isUnset(ConfigStore.getValue('apperance'))) writeJson('apperance', AppGlobals.APPERANCE);
    loadProducts(readJson('apperance') ?? AppGlobals.APPERANCE);
    getPid();
  }

  /** Until the table arrives, all firmware counts as new. After a power cut, a wall tablet may start before its network, so this is repeated. */
  private async learnFeatures(): Promise<void> {
    if (!(await loadFeatures())) this.page.after('features', LEARN_AGAIN_MS, () => void this.learnFeatures());
  }
}

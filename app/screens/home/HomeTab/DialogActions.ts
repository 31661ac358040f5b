import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { askForUpgrade } from '../../../home/data/appUpgrade';
import { HttpUtil } from '../../../home/HttpUtil';
import { DemoDataUtil } from '../../../home/lists/DemoDataUtil';
import { QuickSceneUtil } from '../../../home/lists/QuickSceneUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { handOver } from '../../homes/handOver';
import type { HomeTab } from './HomeTab';

/** What the buttons of the page's dialogs do. */
export class DialogActions {
  constructor(private readonly page: HomeTab) {}

  async deleteQuick(): Promise<void> {
    const tile = this.page.tiles.toDelete;
    if (!(await HttpUtil.hasNetwork())) return;
    this.page.onRequestClose();
    if (!tile) return;
    if (isDemo()) return DemoDataUtil.deleteQuick(tile.quickId, tile.index);
    const error = await QuickSceneUtil.deleteQuick(tile.quickId, tile.index, tile.isGroup);
    if (error) toastShort(error);
  }

  joinAgain(): void {
    this.page.onRequestClose();
    QxBleApi.joinNet();
    events.emit('loading', LoadingKind.JOIN);
  }

  async invited(status: 'accept' | 'refuse'): Promise<void> {
    const { inviteUid: uid } = this.page.state;
    this.page.onRequestClose();
    const outcome = await withProgress(HttpUtil.put(`${AppGlobals.BASE_URL}api/homeUserInvite/v1`, { status, uid }));
    if (!outcome.ok) toastShort(outcome.error);
    else if (status === 'accept') {
      toastShort(MessageCatalog.t('toast28'));
      void HttpUtil.getHomeList();
      void HttpUtil.getLoginAuthority();
    }
  }

  async transferHome(name: string, account: string): Promise<void> {
    this.page.onRequestClose();
    await handOver(AppGlobals.UUID, name, account);
  }

  followFault(): void {
    this.page.onRequestClose();
    this.page.hub.faults.follow(this.page, this.page.state);
  }

  keepThisVersion(): void {
    ConfigStore.putValue('goToHomeApp', '1');
    this.page.onRequestClose();
    this.page.hub.start.goOn();
  }

  async openPersonalVersion(): Promise<void> {
    this.keepThisVersion();
    const outcome = await withProgress(askForUpgrade('1.0.0', 'LumenoHome', 'ios'));
    if (!outcome.ok) toastShort(outcome.error);
    else if (outcome.reply.exists) QxBleApi.goToMarket(outcome.reply.downloadUrl, 'ios');
  }
}

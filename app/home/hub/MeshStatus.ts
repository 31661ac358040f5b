import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor, isAddingAll, isBusyWith } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { readHome } from '../../core/homeDocuments';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { getAllDevices } from '../../mesh/control/askLists';
import { replaceUnits } from '../../mesh/devices/unitStates';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { isBehind, isNews } from '../../mesh/transport/join';
import { isOnCloud, isOnLan, isReachedByCloud } from '../../mesh/transport/transport';
import { loadHome } from '../data/loadHome';
import { ReplaceUtil } from '../transports/ReplaceUtil';
import { isWithoutDevices } from '../transports/storedHome';
import type { BusyOverlay } from './BusyOverlay';
import type { HomeDialog, HubPage } from './HubPage';
import type { MeshPing } from './MeshPing';

const { JOIN, ADD_DEVICE, ADD_ALL, BATCH, DEVICE_JOINED, DELETE_MANY, REPLACE } = LoadingKind;
/** Work that goes through joins and losses of its own. */
const joiningWork = [JOIN, ADD_DEVICE, ADD_ALL, BATCH, DEVICE_JOINED, DELETE_MANY, REPLACE];

/** Dialogs that are outdated once the mesh is reached. */
const aboutJoining: readonly HomeDialog[] = ['connecting', 'joinFailed', 'noHome'];

const LOSS_MS = 20_000;

/** Tells the user whether the home's mesh can be reached. Over Bluetooth, `PhoneLink` has already updated `JOIN_MESH`. */
export class MeshStatus {
  constructor(private readonly page: HubPage, private readonly busy: BusyOverlay, private readonly ping: MeshPing) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('onMeshStatus', status => {
      if (!isBehind(status) && !ReplaceUtil.isAway && !isOnLan() && (!isReachedByCloud() || status === MeshState.JOINED)) this.byBluetooth(status);
    }));
    this.page.addCleanup(QxBleApi.on('load', () => this.ping.isInLostMesh || this.page.cancel('meshLoss')));
    this.page.addCleanup(atEndOf('mesh', () => this.page.cancel('meshLoss')));
    this.page.on('mesh_status', status => this.byGateway(status === 1));
  }

  private byBluetooth(status: number): void {
    if (!isBusyWith(...joiningWork)) AppGlobals.LOADING_TYPE = JOIN;
    switch (status) {
      case MeshState.LOST: return this.lost();
      case MeshState.JOINED: return this.joined();
      case MeshState.JOINING: return this.busy.awaitJoin();
      case MeshState.JOIN_FAILED:
        if (isBusyWith(JOIN, ADD_DEVICE) && isWithoutDevices()) return this.nothingToJoin();
        if (isBusyWith(JOIN)) return void this.checkDevices();
        if (isBusyWith(BATCH)) return;
        this.busy.hide();
        return this.page.showModal('joinFailed');
      case MeshState.WRONG_PASSWORD:
        this.busy.hide();
        if (this.page.state.dialog === 'connecting') this.page.onRequestClose();
        return void refuse('toast15');
    }
  }

  private joined(): void {
    const { page, busy } = this;
    page.cancel('meshLoss');
    // The first device of a home opens its mesh. The user is then told that the device was added, not that the mesh is reached.
    if (isNews() && !AppGlobals.IS_ADD_SINGLE_DEVICE) toastShort(MessageCatalog.t('toast2'));
    if (isBusyWith(BATCH, DEVICE_JOINED, REPLACE) || isVisitor()) busy.extend(30_000);
    // The first of many new devices has opened the mesh. After the restarted timeout, the user is asked about the others.
    else if (busy.isShown && isBusyWith(ADD_ALL)) busy.restart();
    else busy.hide();
    this.closeJoining();
    page.setState({ isJoinMesh: true, isConnectByBt: true });
    page.geolocationInit();
  }

  /** Over a slow network, a join may time out before the home's devices are known. Without devices, there is nothing to join. */
  private async checkDevices(): Promise<void> {
    if (readHome('homeDevice')) return;
    await loadHome('homeDevice');
    if (isBusyWith(JOIN) && isWithoutDevices()) this.nothingToJoin();
  }

  /** For homes without devices: ends the wait for the join, without telling the user to try again. */
  private nothingToJoin(): void {
    // The overlay stays while a device is being added.
    if (isBusyWith(JOIN) || !this.busy.isShown) this.busy.hide();
    this.closeJoining();
  }

  /** Closes only dialogs about the join. The user has opened any other, and may be filling it in. */
  private closeJoining(): void {
    const { dialog } = this.page.state;
    if (dialog && aboutJoining.includes(dialog)) this.page.onRequestClose();
  }

  private lost(): void {
    if (isDemo() || isOnCloud()) return;
    this.ping.interrupt();
    this.clearAllDevices();
  }

  /** Waits first, so that a short loss goes unnoticed. */
  private clearAllDevices(): void {
    this.page.after('meshLoss', LOSS_MS, () => {
      const isMeshAtWork = AppGlobals.IS_SCAN_DEVICE || isAddingAll() || AppGlobals.DELETE_BTADDR !== '' || AppGlobals.DELETE_ALL_BTADDR.length > 0;
      if (isMeshAtWork) {
        AppGlobals.ALL_DEVICES = [];
        return;
      }
      AppGlobals.ALL_DEVICES_NUM = 0;
      replaceUnits([]);
      QxBleApi.API_clear_list();
      getAllDevices('Page1');
      if (!isDemo()) events.emit('mesh_status', 0);
    });
  }

  /** Through a gateway on the LAN or through the cloud. */
  private byGateway(isReached: boolean): void {
    const { page } = this;
    AppGlobals.JOIN_MESH = isReached ? 1 : 0;
    if (isReached) {
      this.busy.hide();
      page.cancel('meshLoss');
      this.closeJoining();
    }
    page.setState(isReached ? { isJoinMesh: true, isConnectByBt: false } : { isJoinMesh: false });
    page.geolocationInit();
  }
}

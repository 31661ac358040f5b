import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll, isBusyWith, isVisitor } from '../../core/conditions';
import { events } from '../../core/events';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { mainFrame, MainTab } from '../../core/mainFrame';
import { observable } from '../../core/observable';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { isOnBluetooth, isOnCloud, isOnLan } from '../../mesh/transport/transport';
import type { BusyOverlay } from './BusyOverlay';
import type { MeshPage } from './HubPage';

/** What the bridge reports as `load`. */
const Phase = { STOPPED: -1, ANSWERING: 0, COMPLETE: 1, STARTED: 2 } as const;

const { ADD_ALL, CONFIGURE_GROUPS, STORE_SCENES, BATCH, DEVICE_JOINED, DELETE_MANY, REPLACE, NONE } = LoadingKind;
/** Work that goes on after the ping. */
const longWork = [ADD_ALL, CONFIGURE_GROUPS, STORE_SCENES, BATCH, DEVICE_JOINED, DELETE_MANY, REPLACE];

const ANSWERING_MS = 30_000;
const PROGRESS_MS = 5000;
/** Interval for updating the progress bar, as hundreds of devices may answer. */
const SHOWN_MS = 250;

/** For the dialog `dataSync`. */
interface PingProgress {
  /** Devices that have answered; -1 while none is awaited. */
  pingNum: number;
  /** Their share, from 0 to 1. */
  pingProgress: number;
}

const noProgress: PingProgress = { pingNum: -1, pingProgress: 0 };

/** The ping of all devices: once it is over, the mesh can be used. */
export class MeshPing {
  /** Separate from the page's state, so that the page isn't rendered for every device. */
  readonly progress = observable(noProgress);
  private answered = 0;

  constructor(private readonly page: MeshPage, private readonly busy: BusyOverlay) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('load', phase => this.phase(phase)));
    this.page.addCleanup(QxBleApi.on('pingNum', count => this.counted(count)));
    this.page.addCleanup(atEndOf('mesh', () => this.page.cancel('pingEnd')));
  }

  private phase(phase: number): void {
    events.emit('ping_load', phase);
    if (phase === Phase.STOPPED && !isBusyWith(BATCH)) this.busy.hide();
    if (phase === Phase.ANSWERING) {
      AppGlobals.IS_CONTROL_BTADDR = true;
      AppGlobals.LOADING_TIME = ANSWERING_MS;
      if (!isBusyWith(ADD_ALL, REPLACE)) this.busy.extend(ANSWERING_MS);
      this.pingGetGroup(this.answeringMs());
    }
    if (phase === Phase.COMPLETE) {
      if (!isBusyWith(...longWork)) AppGlobals.LOADING_TYPE = NONE;
      AppGlobals.LOADING_TIME = 5000;
      this.pingGetGroup(this.completingMs());
    }
    if (phase === Phase.STARTED) {
      AppGlobals.ALL_DEVICES_NUM = 0;
      // The page that deletes many devices shows the progress, and only receives their answers during this kind of work.
      if (this.busy.isShown || isBusyWith(DELETE_MANY)) return;
      AppGlobals.LOADING_TIME = 5000;
      this.busy.showJoining();
    }
  }

  private answeringMs(): number {
    if (isOnLan()) return 6000;
    return PingUtil.IS_PING_SINGLE ? 0 : 1000;
  }

  private completingMs(): number {
    if (isOnBluetooth()) return 200;
    if (PingUtil.IS_PING_SINGLE) return 0;
    return AppGlobals.ALL_DEVICES.length === AppGlobals.ALL_DEVICES_NUM ? 2000 : 200;
  }

  /** True if the mesh was lost. The bridge still reports the progress and the end of its ping. */
  get isInLostMesh(): boolean {
    return AppGlobals.JOIN_MESH !== 1;
  }

  /** Ends the ping after the delay, within which devices can still answer. */
  pingGetGroup(delayMs: number): void {
    this.page.after('pingEnd', delayMs, () => {
      if (this.isInLostMesh) {
        AppGlobals.ALL_DEVICES_NUM = 0;
        PingUtil.PING_STATUS = 0;
        return;
      }
      PingUtil.IS_MQTT_PING = false;
      if (!PingUtil.isListFinal()) PingUtil.PING_STATUS = PingUtil.PING_STATUS_FINISH;
      events.emit('ping_load', Phase.COMPLETE);
      if (isVisitor()) {
        QxBleApi.startGroupNameUpdate();
      } else {
        getAllDevices('Page1');
        if (!isBusyWith(...longWork)) this.busy.hide();
      }
      if (!isOnCloud()) QxBleApi.storagePingCheck();
    });
  }

  /** Call this when the mesh is lost during a ping. Resets the device count, so that the next count starts another ping. */
  interrupt(): void {
    if (!this.page.isPending('pingEnd')) return;
    this.page.cancel('pingEnd');
    AppGlobals.ALL_DEVICES_NUM = 0;
  }

  /** Shows the progress of a mesh's first ping. */
  private counted(pingNum: number): void {
    if (!PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM) return;
    // If devices are being added, this isn't the first contact with the mesh.
    if (AppGlobals.ADD_SINGLE_BTADDR || isAddingAll()) return void (PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = false);
    const { page } = this;
    const total = AppGlobals.ALL_DEVICES_NUM;
    this.answered = pingNum;
    if (!page.isPending('pingShown')) page.after('pingShown', SHOWN_MS, () => this.showProgress());
    // Not shown on the tabs for the sensors and the user's account.
    if (!page.state.dialog && page.isFocused && mainFrame.tab <= MainTab.CURTAINS) page.showModal('dataSync');
    const lastMs = isOnCloud() ? 500 : 1000;
    page.after('pingProgress', pingNum === total ? lastMs : PROGRESS_MS, () => this.endProgress());
  }

  private showProgress(): void {
    const { answered: pingNum } = this;
    const total = AppGlobals.ALL_DEVICES_NUM;
    this.progress.set({ pingNum, pingProgress: total > 0 ? Math.min(1, pingNum / total) : 1 });
  }

  /** Also called when the user closes the dialog early. */
  endProgress(): void {
    PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = false;
    this.page.cancel('pingProgress');
    this.page.cancel('pingShown');
    if (this.page.state.dialog === 'dataSync') this.page.onRequestClose();
    this.progress.set(noProgress);
  }
}

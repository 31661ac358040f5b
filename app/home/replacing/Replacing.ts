import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Timers } from '../../core/Timers';
import { authorityAdminOrUser } from '../../mesh/devices/lookups';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { ScanUtil } from '../../mesh/transport/ScanUtil';
import { hasLanBroker } from '../../mesh/transport/transport';
import { ReplaceUtil } from '../transports/ReplaceUtil';
import type { KnownSettings } from './oldSettings';
import type { Reason, Replacement } from './Replacement';
import { Takeover } from './Takeover';

/** Time for devices that were reset to leave the temporary mesh, before the phone does. */
const RETURN_MS = 4000;

/**
 * Replaces a broken device by a new one, one at a time, and independently of pages. Afterwards the phone is always in the
 * home's mesh: either the new device answers there under the old address, or the user has been told why not.
 */
export class Replacing {
  private takeover?: Takeover;
  /** The replacement has failed, and the phone waits before it returns to the home's mesh. */
  private isUndoing = false;
  private readonly timers = new Timers();
  private endings: (() => void)[] = [];

  get isRunning(): boolean {
    return !!this.takeover || this.isUndoing;
  }

  start(replacement: Replacement): void {
    if (this.isRunning || !authorityAdminOrUser()) return;
    const { btAddr, found } = replacement;
    // The old device came back while the user was choosing. Two devices with one address would both obey every command.
    if (btAddr !== found.btAddr && AppGlobals.ALL_DEVICES_UNITS.some(({ controlId }) => controlId === btAddr)) return void refuse('line');
    // Cancels a firmware upgrade that is waiting for another device.
    LinkUpgrade.current?.quit();
    AppGlobals.REPLACE_BTADDR = btAddr;
    this.listen();
    this.takeover = new Takeover(replacement, {
      done: settings => this.succeed(replacement, settings),
      failed: reason => this.giveUp(reason),
      refused: () => this.goHome(),
    });
  }

  private listen(): void {
    this.endings = [
      atEndOf('mesh', () => {
        this.takeover?.undo();
        this.leave();
      }),
      // The bridge no longer knows the temporary mesh, and joins the home's mesh automatically.
      QxBleApi.on('onServiceConnected', () => this.leave()),
      QxBleApi.on('bluetoothState', state => {
        if (state !== 'off') return;
        if (!this.isUndoing) refuse('toast29');
        this.goHome();
      }),
    ];
  }

  private succeed({ btAddr, found }: Replacement, settings: KnownSettings): void {
    this.goHome();
    const isSameMesh = sameMeshCheck();
    const told = btAddr === found.btAddr ? undefined : DeviceUtil.updateDevice(btAddr, { physicalBdAddr: found.btAddr });
    const settled = settings.settle?.();
    afterJoin(async () => {
      const error = (await told)?.error;
      const isSettled = (await settled) ?? true;
      if (isSameMesh()) toastShort(error || MessageCatalog.t(isSettled ? 'toast28' : 'toast29'));
    });
  }

  /** Ends the replacement and shows the reason to the user. Also ends other work that has used the same overlay. */
  giveUp(reason: Reason = 'toast29'): void {
    if (this.isUndoing) return;
    const { takeover } = this;
    toastShort(typeof reason === 'string' ? MessageCatalog.t(reason) : reason.text || MessageCatalog.t('toast29'));
    events.emit('loading', LoadingKind.NONE);
    takeover?.undo();
    // The phone has not left the home's mesh.
    if (takeover && !ReplaceUtil.isAway) return this.end();
    if (takeover) events.emit('loading', LoadingKind.JOIN);
    else this.listen();
    this.isUndoing = true;
    this.timers.after('home', RETURN_MS, () => this.goHome());
  }

  private goHome(): void {
    this.end();
    events.emit('loading', ReplaceUtil.joinInitMesh() ? LoadingKind.JOIN : LoadingKind.NONE);
  }

  /** Call this when the phone is about to join another mesh. */
  private leave(): void {
    if (isBusyWith(LoadingKind.CONNECT_FOR_REPLACEMENT, LoadingKind.DEVICE_JOINED, LoadingKind.REPLACE)) events.emit('loading', LoadingKind.NONE);
    if (!this.isUndoing) refuse('toast29');
    this.end();
    ReplaceUtil.leaveNewMesh();
  }

  private end(): void {
    ScanUtil.stopScan();
    Object.assign(AppGlobals, { IS_SCAN_DEVICE: false, REPLACE_BTADDR: '' } satisfies Partial<typeof AppGlobals>);
    ReplaceUtil.IS_REPLACE = false;
    this.timers.end();
    this.takeover?.end();
    for (const end of this.endings.splice(0)) end();
    this.takeover = undefined;
    this.isUndoing = false;
  }
}

/** Delays the final message until the phone has joined the home's mesh, which shows a message of its own. */
function afterJoin(step: () => void): void {
  if (hasLanBroker()) return step();
  const end = () => {
    for (const ending of endings) ending();
  };
  let isJoining = false;
  const endings = [atEndOf('mesh', end), QxBleApi.on('onMeshStatus', status => {
    // Earlier events are about the mesh that the phone is leaving.
    if (status === MeshState.JOINING) isJoining = true;
    if (!isJoining || status === MeshState.LOST || status === MeshState.JOINING) return;
    end();
    step();
  })];
}

export const replacing = new Replacing();

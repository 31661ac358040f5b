import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { atEndOf } from '../../core/lifetimes';
import { BleUtil } from '../../mesh/BleUtil';
import { syncTime } from '../../mesh/day/rhythm';
import { homeTime, zoneHours } from '../../mesh/day/rhythmNow';
import { MeshProfileConst } from '../../mesh/profile';
import { QxBleApi } from '../../mesh/QxBleApi';
import { phoneInMesh } from '../../mesh/transport/join';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { hasLanBroker } from '../../mesh/transport/transport';
import type { TransportsPage } from './TransportsPage';

/** Shorter than the devices remember a phone. */
const PRESENCE_MS = 110_000;
const CLOCK_MS = 5000;
const SINGLE_PING_MS = 2000;
const MOST_SINGLE_PINGS = 20;

/** Changes at midnight, and when daylight saving time begins or ends. */
const dayAtHome = () => `${homeTime().getDate()} ${zoneHours()}`;

const idle = () => ({
  /** After a full ping the devices' clocks are set. */
  syncTimeAfterPing: false,
  /** The next device count always starts a ping. */
  rejoinPending: false,
  awaitFingerprint: false,
  singlePingDone: false,
  singlePingCount: 0,
  singlePingAddress: '',
});

/** Finds out which devices are there, asking all of them only when something has changed. */
export class MeshPings {
  /** What is under way in the present mesh. */
  now = idle();

  constructor(private readonly page: TransportsPage) {}

  listen(): void {
    this.page.addCleanup(atEndOf('mesh', () => {
      this.now = idle();
    }));
    this.page.addCleanup(QxBleApi.on('deviceNum', count => this.deviceCount(count)));
    this.page.addCleanup(QxBleApi.on('onFingerPrintStatus', fingerprint => this.fingerprint(fingerprint)));
    this.page.addCleanup(QxBleApi.on('load', status => {
      PingUtil.PING_STATUS = status;
      this.page.after('clock', CLOCK_MS, () => {
        if (!AppGlobals.ADD_SINGLE_BTADDR && !isAddingAll() && this.now.syncTimeAfterPing) syncTime();
      });
    }));
  }

  private deviceCount(count: number): void {
    if (!PingUtil.IS_PING_SINGLE) {
      const isFirst = PingUtil.IS_FIRST_JOIN_MESH;
      PingUtil.showFirstPing();
      const isChanged = isFirst || this.now.rejoinPending || count !== AppGlobals.ALL_DEVICES_NUM;
      this.now.syncTimeAfterPing = isChanged;
      this.now.awaitFingerprint = !isChanged;
      if (isChanged) this.pingData(count);
      else PingUtil.getFingerPrint();
    }
    this.now.rejoinPending = false;
    AppGlobals.ALL_DEVICES_NUM = count;
  }

  private fingerprint(fingerprint: string): void {
    if (this.now.awaitFingerprint) {
      const known = ConfigStore.getValue('fingerPrint');
      // The fingerprint may be unchanged while a ping that began over another transport has not returned a list yet.
      const isListed = AppGlobals.ALL_DEVICES.length >= AppGlobals.ALL_DEVICES_NUM;
      if (isUnset(known) || known !== fingerprint || !isListed) this.pingData(AppGlobals.ALL_DEVICES_NUM);
      else PingUtil.PING_STATUS = PingUtil.PING_FINISH;
    }
    this.now.awaitFingerprint = false;
    ConfigStore.putValue('fingerPrint', fingerprint);
  }

  private pingData(count: number): void {
    if (!hasLanBroker() || !AppGlobals.IS_ADD_SINGLE_DEVICE) PingUtil.pingDataDelay(count);
  }

  /**
   * Call this when the mesh is reached, and when the user returns to the app. Sets the clocks, as devices may have lost their power
   * meanwhile, or summer time may have begun.
   */
  keepPresent(): void {
    syncTime();
    this.stayPresent();
  }

  private stayPresent(): void {
    const day = dayAtHome();
    this.page.after('presence', PRESENCE_MS, () => {
      phoneInMesh();
      // If the app is never closed, as on a wall tablet, the devices' clocks would drift for months.
      if (dayAtHome() !== day) syncTime();
      this.stayPresent();
    });
  }

  /** Pings a device that was just added until it answers, then the whole mesh once. Replaces the presence messages meanwhile. */
  pingSingle(): void {
    const address = AppGlobals.ADD_SINGLE_BTADDR;
    if (address !== this.now.singlePingAddress) {
      this.now.singlePingAddress = address;
      this.now.singlePingCount = 0;
    }
    const bytes = BleUtil.hexStringToBytesInv(address);
    if (PingUtil.IS_PING_SINGLE && bytes) {
      this.now.singlePingDone = true;
      this.now.singlePingCount++;
      QxBleApi.pingDelay(bytes, MeshProfileConst.PING_TYPE_SHORT, 0);
      if (this.now.singlePingCount >= MOST_SINGLE_PINGS) PingUtil.IS_PING_SINGLE = false;
      this.page.after('presence', SINGLE_PING_MS, () => this.pingSingle());
    } else {
      if (this.now.singlePingDone && !hasLanBroker()) this.pingData(AppGlobals.ALL_DEVICES_NUM);
      this.now.singlePingDone = false;
      this.now.singlePingCount = 0;
      this.keepPresent();
    }
  }
}

import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isBusyWith } from '../../core/conditions';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import type { BridgeDevice, UnitView } from '../../core/types/mesh';
import { getAllDevices } from '../../mesh/control/askLists';
import { initAllDevicesData } from '../../mesh/devices/allDevices';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { updateMeshName } from '../../mesh/transport/join';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { isOnBluetooth } from '../../mesh/transport/transport';
import { openRecords } from '../configuration/unfinishedRecords';
import { finishRemovals } from '../configuration/unfinishedRemovals';
import { getOtaData } from '../data/newerFirmware';
import { newBatteryDevices } from '../data/pendingList';
import { sendPendingDeletions } from '../deletions/sendPendingDeletions';
import { allDevices } from '../lists/deviceLists';
import { AdvanceSceneUtil } from '../scenes/AdvanceSceneUtil';
import { finishRules } from '../scenes/keyRules';
import type { HomeSync } from '../sync/HomeSync';
import { ReplaceUtil } from '../transports/ReplaceUtil';
import type { HubPage } from './HubPage';

/** Which devices the mesh has. */
export class DeviceList {
  constructor(private readonly page: HubPage, private readonly sync: HomeSync) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('allDevices', devices => {
      if (!isDemo() && !isBusyWith(LoadingKind.DELETE_MANY) && AppGlobals.JOIN_MESH !== 0 && !ReplaceUtil.isAway) this.take(devices);
    }));
    // Work that the cloud didn't answer for continues with the next list.
    this.page.on('broker_back', () => getAllDevices('DeviceList'));
    this.page.addCleanup(QxBleApi.on('onLowPowerDeviceFound', ({ btAddr }) => void sendPendingDeletions(btAddr)));
    this.page.on('all_devices', units => {
      this.page.showShortcuts(units.filter((unit): unit is UnitView => unit.apperanceType !== AppGlobals.AIR_HVAC_TYPE));
    });
  }

  private take(devices: BridgeDevice[]): void {
    const { page } = this;
    AppGlobals.ALL_DEVICES = devices;
    if (devices.length === AppGlobals.ALL_DEVICES_NUM) GatewayAppProtocol.REPING_MESH = [];
    if (AppGlobals.IS_ADD_SINGLE_DEVICE) updateMeshName(page.state.netName);
    const units = initAllDevicesData(devices);
    if (AppGlobals.IS_ADD_SINGLE_DEVICE) allDevices(units);
    // Without internet, only the gateway itself can report its LAN address.
    else if (AppGlobals.HOMEKIT_IP === '') events.emit('gateWays', units.filter(({ apperanceType }) => apperanceType === AppGlobals.GATE_WAY));
    if (units.length) page.setState({ isJoinMesh: true, isConnectByBt: isOnBluetooth() });
    void getOtaData(devices);
    void finishRemovals();
    // Rarely needed, so this code is loaded on demand.
    if (openRecords(AppGlobals.UUID).length) void import('../configuration/finishRecords').then(({ finishRecords }) => finishRecords(), () => {});
    if (newBatteryDevices.read(AppGlobals.UUID).length) void import('../adding/newBatteryDevices').then(adding => adding.finishBatteryDevices(), () => {});
    void sendPendingDeletions();
    void finishRules();
    void AdvanceSceneUtil.finishCopy();
    const isOfOneDevice = PingUtil.IS_PING_SINGLE;
    if (PingUtil.IS_PING_SINGLE && units.some(({ controlId }) => controlId === PingUtil.PING_SINGLE_BTADDR)) {
      PingUtil.IS_PING_SINGLE = false;
      PingUtil.PING_SINGLE_BTADDR = '';
    }
    AppGlobals.IS_SET_TIME_SWITCH = units.some(({ pid, cid }) => DeviceFunctionByPidCidUtil.isTimeSet(pid, cid));
    page.showShortcuts();
    this.sync.take(units, isOfOneDevice);
  }
}

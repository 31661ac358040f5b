import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { BleUtil } from '../../mesh/BleUtil';
import { setGroupOnOff } from '../../mesh/control/groups';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { AutoUtil } from '../data/AutoUtil';
import { FreshUIUtil } from '../data/FreshUIUtil';
import { showGroupOn } from '../lists/QuickSceneUtil/groupOn';
import { updateStatusByScene, updateStatusBySceneOff, updateStatusBySceneToggle } from '../scenes/sceneState';
import type { HubPage, MeshPage } from './HubPage';

const QUIET_MS = 1000;

const followsScenes = (): boolean => !isDemo() && !isVisitor();

/**
 * Requests the states of all lamps when some have changed, whoever has switched them. During a long burst, they are requested
 * only after it, or with `isSteady` every second.
 */
export function followStates(page: MeshPage, isSteady = false): void {
  /** True if a report has arrived since the last request. */
  let hasNews = false;
  /** A group command makes every unit report: the states are read at the start of the burst and once more after it. */
  const reported = () => {
    if (isDemo()) return;
    hasNews = page.isPending('states');
    if (!hasNews) FreshUIUtil.getAllDevicesStatus();
    else if (isSteady) return;
    page.after('states', QUIET_MS, () => {
      if (hasNews) QxBleApi.allDevicesStatus();
    });
  };
  page.addCleanup(QxBleApi.on('onOnoffStatus', reported));
  for (const event of ['onLevelStatus', 'onCTLStatus', 'onHSLStatus'] as const) {
    page.addCleanup(QxBleApi.on(event, () => AppGlobals.SLIDER_IS_MOVE || reported()));
  }
}

/** Handles the states that lamps report, and what follows from them for scenes and rhythms. */
export class DeviceStates {
  constructor(private readonly page: HubPage) {}

  listen(): void {
    const { page } = this;
    followStates(page);
    page.addCleanup(QxBleApi.on('allDevicesStatus', report => FreshUIUtil.freshUIByDevicesStatus(report)));
    page.addCleanup(QxBleApi.on('allDevicesGroup', report => FreshUIUtil.freshUIByGroupChange(report)));

    page.addCleanup(QxBleApi.on('onSceneRecallStatus', status => followsScenes() && void updateStatusByScene(status)));
    page.addCleanup(QxBleApi.on('onSceneToggleStatus', ({ sceneId }) => followsScenes() && void updateStatusBySceneToggle(sceneId & 255)));
    page.addCleanup(QxBleApi.on('onSceneOff', status => followsScenes() && void updateStatusBySceneOff(status, status.sceneId & 255)));
    page.addCleanup(QxBleApi.on('onAutoOn', turned => this.turnedOn(turned, true)));
    page.addCleanup(QxBleApi.on('onAutoOnCheckDynamic', turned => this.turnedOn(turned, false)));
  }

  /** A sensor or a switch has turned on a unit or groups. Those with a daylight rhythm are shown in its present state. */
  private turnedOn({ countrolType, target }: BridgeEvents['onAutoOn'], isWhole: boolean): void {
    const groupIds = countrolType === AppGlobals.CLIENT_CONTROL_TARGET_MULTI ? target.map(byte => byte & 255) : undefined;
    const { LONGITUDE, LATITUDE } = AppGlobals;
    if (!followsScenes()) {
      if (isWhole && groupIds?.length) setGroupOnOff(groupIds[0], 1);
      return;
    }
    if (groupIds) {
      for (const groupId of isWhole ? groupIds : groupIds.slice(0, 1)) showGroupOn(groupId, LONGITUDE, LATITUDE);
      return;
    }
    if (target.length < 7) return;
    const [address, unit] = [BleUtil.byte2HexStrInv(target, 0, 6), target[6]];
    if (AutoUtil.isOnWithAuto(false, address, unit)) return;
    FreshUIUtil.syncRhythm(address, unit, LONGITUDE, LATITUDE);
    FreshUIUtil.getAllDevicesStatus();
  }
}

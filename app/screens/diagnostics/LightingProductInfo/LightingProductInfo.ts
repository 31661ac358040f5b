import { LightUtil } from '../../../commands/LightUtil';
import { WirelessSettingUtil } from '../../../commands/WirelessSettingUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { loadHome } from '../../../home/data/loadHome';
import { MeshUtil } from '../../../home/MeshUtil';
import { senderAddress } from '../../../mesh/control/sender';
import { answers, sendToAll } from '../../../mesh/control/sendToAll';
import { ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { askWhenReached } from '../../askWhenReached';
import { signalsOf } from '../signals';
import { historyOf, type Change, type HistoryEntry } from './history';
import { storedScenes, type StoredScene } from './storedScenes';

interface Params {
  name: string;
  btAddr: string;
  version: string;
  unitIndex: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    LightingProductInfo: Params;
  }
}

interface State {
  rssi: string;
  currentTime: string;
  runningTime: string;
  changeHistoryData: readonly HistoryEntry[];
  sceneList: readonly StoredScene[];
  /** To be deleted, once the user has confirmed it. */
  sceneId?: number;
}

const parts: readonly [seconds: number, within: number, name: MessageKey][] = [
  [86_400, Infinity, 'days'], [3600, 86_400, 'hours'], [60, 3600, 'minute'], [1, 60, 'second'],
];

/** "1Hour0Min5s", from the largest part that is not 0. */
export function getDuration(seconds: number): string {
  const first = parts.findIndex(([size]) => seconds >= size);
  return first < 0 ? '' : parts.slice(first).map(([size, within, name]) => Math.trunc((seconds % within) / size) + MessageCatalog.t(name)).join('');
}

/** What one lamp reports about itself. */
export class LightingProductInfo extends Screen<State, Params> {
  state: State = { rssi: '0', currentTime: '', runningTime: '', changeHistoryData: [], sceneList: [] };
  /** The scenes that the lamp has reported; undefined until then. */
  private held?: readonly number[];
  private changes: readonly Change[] = [];

  /** Older lamps keep neither their running time nor a history. */
  get hasHistory(): boolean {
    return ProfileVerUtil.getProfileVer(this.params.btAddr) > ProfileVerUtil.CHANGE_HISTORY_PROFILE_VERSION;
  }

  protected override mounted(): void {
    const { btAddr, unitIndex } = this.params;
    // These two events don't contain the sender's address.
    this.addCleanup(QxBleApi.on('onStatusChangeHistory', ({ changeHistory }) => this.showHistory(changeHistory)));
    this.addCleanup(QxBleApi.on('onTimeStatus', ({ year, month, day, hour, minute, runningSecond }) => this.setState({
      currentTime: `${year}-${month}-${day} ${hour}:${String(minute).padStart(2, '0')}`,
      runningTime: getDuration(runningSecond),
    })));
    this.addCleanup(QxBleApi.on('onSettingRssiGot', answer => {
      if (answer.mac === btAddr) this.setState({ rssi: signalsOf(answer).join('\n') });
    }));
    this.addCleanup(QxBleApi.on('onSceneRegStatus', answer => {
      if (senderAddress(answer) === btAddr && answer.unitIndex === unitIndex) this.showScenes(answer.sceneList);
    }));
    const showAgain = () => {
      this.showHistory(this.changes);
      this.showScenes(this.held);
    };
    this.on('home_scene', showAgain);
    // The lamp may answer sooner than the server.
    if (!readHome('homeScene')) void loadHome('homeScene').then(showAgain);

    askWhenReached(this, () => {
      LightUtil.getLightTime(btAddr, AppGlobals.UNIT0);
      LightUtil.getStatusChangeHistory(btAddr);
      WirelessSettingUtil.getRssi(MeshUtil.getvAddr(btAddr));
      LightUtil.getDeviceScenes(btAddr, unitIndex);
    });
  }

  private showHistory(changes: readonly Change[]): void {
    const units = readHome('homeDeviceUnitGroups')?.deviceUnits;
    const scenes = readHome('homeScene')?.scenes;
    this.changes = changes;
    this.setState({ changeHistoryData: units && scenes ? historyOf(changes, units, scenes) : [] });
  }

  private showScenes(held: readonly number[] | undefined): void {
    const scenes = readHome('homeScene')?.scenes;
    this.held = held;
    const sceneList = scenes && held ? storedScenes(held, scenes, { ...this.params, group: this.groups() }) : [];
    // Another user may have added the lamp to this scene while the question is open.
    const isStillLocal = sceneList.some(({ sceneId, error }) => sceneId === this.state.sceneId && error === 'local');
    this.setState({ sceneList, sceneId: isStillLocal ? this.state.sceneId : undefined });
  }

  /** The mesh does not list a lamp that has missed the last ping. */
  private groups(): readonly number[] {
    const { btAddr, unitIndex } = this.params;
    const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId, index }) => controlId === btAddr && index === unitIndex);
    return (unit ?? cachedCloudUnits()?.ofDevice.get(btAddr)?.find(record => record.unit === unitIndex))?.group ?? [];
  }

  /** Only scenes that the home doesn't know can be deleted here. */
  choose({ sceneId, error }: StoredScene): void {
    if (error === 'local' && MeshUtil.authorityAdminOrUser()) this.setState({ sceneId });
  }

  async delete(sceneId: number): Promise<void> {
    const { btAddr: controlId, unitIndex: index } = this.params;
    this.setState({ sceneId: undefined });
    const failed = await withProgress(sendToAll([{ controlId, index }], {
      send: () => MeshUtil.deleteDeviceScene(controlId, sceneId, index),
      listen: answers('onSceneRegDeleteStatus'),
      times: 1,
    }));
    if (!failed.length) this.showScenes(this.held?.filter(id => id !== sceneId));
    else if (this.isMounted) refuse('toast29');
  }
}

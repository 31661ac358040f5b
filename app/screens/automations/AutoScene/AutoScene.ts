import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { matchScenes, removeTimer } from '../../../commands/sceneDocument';
import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { GatewayScenes } from '../../../core/types/gateway';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { gatewayScenes, loadScenes, storedScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { RemoteUtil } from '../../../mesh/road/RemoteUtil';
import type { TimerRow } from '../rows';
import { loadLists, storedLists, type HomeLists } from '../targets';

interface State {
  /** Undefined until it could be read. */
  document?: GatewayScenes;
  lists: HomeLists;
  isLoading: boolean;
  /** Id of the timer that the gateway is being told of. */
  changing?: number;
  /** A touch deletes instead of switching. */
  isDeleting: boolean;
  /** The one that is about to be deleted. */
  deleting?: TimerRow;
}

/** The timers that the home gateway runs. */
export class AutoScene extends Screen<State> {
  state: State = { document: storedScenes(), lists: storedLists(), isLoading: true, isDeleting: false };

  protected override mounted(): void {
    for (const changed of ['update_timers', 'gate_way_ip', 'mesh_advance_scene_detail'] as const) this.on(changed, () => void this.load());
    void this.syncScenes().then(() => this.load());
    void loadLists().then(lists => this.setState({ lists }));
  }

  /** Timers start the home's scenes by what the document says of them. */
  private async syncScenes(): Promise<void> {
    const scenes = readHome('homeScene')?.scenes;
    if (!scenes || !RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || !MeshUtil.mayEdit()) return;
    await gatewayScenes.change(document => matchScenes(document, scenes, AdvanceSceneConstants.ADVANCE_ACTION_SCENE_AUTO));
  }

  async load(): Promise<void> {
    this.setState({ isLoading: true });
    const document = await loadScenes();
    this.setState({ isLoading: false, ...(document && { document }) });
  }

  /** Says what keeps the timers from being changed. */
  private async canChange(): Promise<boolean> {
    if (!(await HttpUtil.hasNetwork())) return false;
    return RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION !== '' || refuse('remote_control_tips3');
  }

  private async change({ timer }: TimerRow, edit: (document: GatewayScenes) => GatewayScenes | undefined): Promise<boolean> {
    if (!MeshUtil.authorityAdminOrUser() || !(await this.canChange())) return false;
    this.setState({ changing: timer.id });
    const document = await gatewayScenes.change(edit);
    this.setState({ changing: undefined, ...(document && { document }) });
    return !!document || refuse('toast29');
  }

  async toggle(row: TimerRow): Promise<void> {
    await this.change(row, document => {
      const timer = document.schedule.find(({ id }) => id === row.timer.id);
      if (!timer) return undefined;
      timer.onoff = !row.isOn;
      if (timer.onoff && timer.dateType === 'once') timer.date = [BleUtil.getTimeStamp(timer.hour, timer.minute)];
      return document;
    });
  }

  async remove(row: TimerRow): Promise<void> {
    this.setState({ deleting: undefined });
    if (await this.change(row, document => removeTimer(document, row.timer.id))) toastShort(MessageCatalog.t('toast28'));
  }

  async add(): Promise<void> {
    const { document } = this.state;
    if (!MeshUtil.authorityAdminOrUser() || !document || !(await this.canChange())) return;
    if (AppGlobals.IS_THEME_IMAGE_LOCAL) this.navigation.navigate('AddTimer', { router: 0, jsonData: document });
    else this.navigation.navigate('AddAutoScene', { jsonData: document });
  }

  async edit({ timer, days, kind, action, scene, targets }: TimerRow): Promise<void> {
    if (!(await this.canChange())) return;
    this.navigation.navigate('EditTimer', {
      router: 1, timerId: timer.id, jsonData: this.state.document, name: timer.name, data: days, hour: timer.hour, minute: timer.minute,
      controlType: kind, controls: scene ? [scene] : targets, action,
    });
  }
}

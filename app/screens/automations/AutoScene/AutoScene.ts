import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { readHome } from '../../../core/homeDocuments';
import { Screen } from '../../../core/Screen';
import type { GatewayScenes } from '../../../core/types/gateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { gatewayScenes, loadScenes, storedScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { plainMatcher } from '../../../home/scenes/matchGatewayScenes';
import { nextAtHome } from '../../../mesh/day/rhythmNow';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { changeTimers, requireTimerGateway } from '../changeTimers';
import { nextEnd, type TimerRow } from '../rows';
import { loadLists, storedLists, type HomeLists } from '../targets';

interface State {
  /** Undefined until it could be read. */
  document?: GatewayScenes;
  lists: HomeLists;
  isLoading: boolean;
  /** Id of the timer that is being changed on the gateway. */
  changing?: number;
}

/** Longest wait, as the phone's timers can't run for months. */
const DAY_MS = 86_400_000;

/** The timers that the home gateway runs. */
export class AutoScene extends Screen<State> {
  state: State = { document: storedScenes(), lists: storedLists(), isLoading: true };

  protected override mounted(): void {
    this.on('gateway_scenes', document => this.show(document));
    for (const changed of ['update_timers', 'gate_way_ip', 'mesh_advance_scene_detail'] as const) this.on(changed, () => void this.load());
    // Syncs after the document is shown, as the server's list of scenes may take long. Changes arrive as `gateway_scenes`.
    void this.load().then(() => this.syncScenes());
    void loadLists().then(lists => this.setState({ lists }));
  }

  /** Updates the document's copies of the home's scenes, by which timers start them. */
  private async syncScenes(): Promise<void> {
    const scenes = readHome('homeScene')?.scenes;
    if (!scenes || !RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || !MeshUtil.mayEdit()) return;
    const isSameMesh = sameMeshCheck();
    const match = await plainMatcher(scenes, AdvanceSceneConstants.ADVANCE_ACTION_SCENE_AUTO);
    if (isSameMesh()) await gatewayScenes.change(match, { isQuiet: true });
  }

  async load(): Promise<void> {
    this.setState({ isLoading: true });
    const document = await loadScenes();
    this.setState({ isLoading: false });
    if (document) this.show(document);
  }

  /** Shows the document again when a one-time timer has run, as that timer then counts as off. */
  private show(document: GatewayScenes): void {
    this.setState({ document: { ...document } });
    const end = nextEnd(document);
    if (end) this.after('end', Math.min(end - Date.now(), DAY_MS), () => this.show(document));
    else this.cancel('end');
  }

  async toggle({ timer: { id }, isOn }: TimerRow): Promise<void> {
    this.setState({ changing: id });
    await changeTimers(document => {
      const timer = document.schedule.find(one => one.id === id);
      if (!timer) return undefined;
      timer.onoff = !isOn;
      if (timer.onoff && timer.dateType === 'once') timer.date = [nextAtHome(timer.hour, timer.minute)];
      return document;
    });
    this.setState({ changing: undefined });
  }

  async add(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || !this.state.document || !(await requireTimerGateway())) return;
    if (AppGlobals.IS_THEME_IMAGE_LOCAL) this.navigation.navigate('AddTimer', {});
    else this.navigation.navigate('AddAutoScene');
  }

  async edit({ timer, days, scene, targets }: TimerRow): Promise<void> {
    if (!(await requireTimerGateway())) return;
    const { id: timerId, name, hour, minute } = timer;
    this.navigation.navigate('EditTimer', { timerId, name, days, hour, minute, scene, targets });
  }
}

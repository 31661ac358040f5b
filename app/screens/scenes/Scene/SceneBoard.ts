import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { tellGateway } from '../../../cloud/askGateway';
import { removeScene, sceneNames } from '../../../commands/sceneDocument';
import { AppGlobals } from '../../../core/AppGlobals';
import { hasGateway, isDemo, sameHomeCheck, sameMeshCheck } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import type { GatewayScenes, MusicSystem } from '../../../core/types/gateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { controlScene, gatewayScenes, loadScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { matchGatewayScenes, mayMatchScenes, readMusic } from '../../../home/scenes/matchGatewayScenes';
import { deletePlainScene, readPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { sceneUtil } from '../../../home/scenes/sceneUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { firstAnswer } from '../../../mesh/control/ask';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { mayChangeHome } from '../../mayChangeHome';

type BoardPage = Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'cancel' | 'isMounted' | 'navigation'>;

/** A scene of the home gateway. */
export interface DynamicScene {
  sceneId: number;
  name: string;
  icon?: number;
  roomId: number;
}

export type AnyScene = PlainScene | DynamicScene;

export const isPlain = (scene: AnyScene): scene is PlainScene => scene.sceneId < AdvanceSceneConstants.ADVANCE_SCENE_STATIC_ID_START;

/** "All on" and "all off", which can't be edited. */
export const isFixed = ({ sceneId }: { sceneId: number }): boolean => sceneId === AppGlobals.SCENE_ALL_ON || sceneId === AppGlobals.SCENE_ALL_OFF;

interface BoardState {
  /** Undefined until they were read. */
  plain?: readonly PlainScene[];
  dynamic?: readonly DynamicScene[];
  /** Neither the gateway nor a copy of its scenes could be read. */
  hasLoadFailed?: boolean;
  /** Loading takes longer than usual. */
  isSlow?: boolean;
  /** Scenes of another maker, which the gateway reaches. */
  partners: readonly { uuid: string; id: number; name: string }[];
  music: readonly MusicSystem[];
  /** Ids of the gateway's scenes that run now. */
  running: ReadonlySet<number>;
  pressed?: number;
  question?: 'menu' | 'delete' | 'help' | 'addPlain' | 'addDynamic';
}

const POLL_MS = 3000;
const MOST_POLL_MS = 30_000;
const ID_BYTES = 4;

/** The home's scenes of every kind, or those of one room: tiles that start them, and what a long press offers. */
export class SceneBoard {
  readonly state = observable<BoardState>({ partners: [], music: [], running: new Set() });
  /** The long-pressed one. */
  chosen?: AnyScene;
  private isGatewayUpdated = false;
  /** The gateway reports running scenes automatically. */
  private isTold = false;

  /** `roomId` narrows it to one room. */
  constructor(private readonly page: BoardPage, private roomId?: number) {}

  listen(): void {
    const { page } = this;
    page.on('create', step => {
      if (step === HomeChange.SCENES) return void this.loadPlain();
      if (step === HomeChange.SWITCHED || step === HomeChange.ADDED || step === HomeChange.GONE) this.begin();
    });
    page.on('home_scene', () => void this.loadPlain());
    for (const changed of ['gate_way_ip', 'mesh_advance_scene_simple', 'mesh_advance_scene_detail', 'update_timers', 'update_dynamic_scene'] as const) page.on(changed, () => void this.loadDynamic());
    page.addCleanup(QxBleApi.on('onAdvancedSceneStatus', ({ data }) => this.show({ running: new Set(idsIn(data)) })));
    page.addCleanup(QxBleApi.on('onAdvancedSceneChanged', () => {
      this.isTold = true;
      void this.loadDynamic();
    }));
    this.begin();
  }

  /** Starts again, for another home or another room of this one. */
  begin(roomId = this.roomId): void {
    this.roomId = roomId;
    this.isGatewayUpdated = false;
    this.isTold = false;
    this.state.set({ partners: [], music: [], running: new Set() });
    if (AppGlobals.HOMEKIT_BTADDR && !isDemo()) MeshUtil.advancedSceneGetChanged(AppGlobals.HOMEKIT_BTADDR);
    void this.loadPlain();
    void this.loadDynamic();
  }

  private show(change: Partial<BoardState>): void {
    this.state.set({ ...this.state.get(), ...change });
  }

  private async loadPlain(againMs = POLL_MS): Promise<void> {
    const isSameMesh = sameMeshCheck();
    const scenes = await readPlainScenes();
    if (!isSameMesh() || !this.page.isMounted) return;
    // The server may answer the next time. If it keeps refusing, the interval grows.
    if (!scenes) return this.page.after('plain', againMs, () => void this.loadPlain(Math.min(2 * againMs, MOST_POLL_MS)));
    this.show({ plain: scenes.filter(({ groupId }) => this.roomId === undefined || groupId === this.roomId) });
    this.renewMenu();
    this.isGatewayUpdated = false;
    if (mayMatchScenes()) void this.updateGateway();
  }

  private async loadDynamic(): Promise<void> {
    if (isDemo()) return;
    const isSameMesh = sameMeshCheck();
    if (!this.state.get().dynamic) this.page.after('slow', POLL_MS, () => this.show({ isSlow: true }));
    const document = await loadScenes();
    if (!isSameMesh() || !this.page.isMounted) return;
    if (!document) {
      if (this.state.get().dynamic) return;
      // A gateway that is found later triggers `gate_way_ip`.
      if (hasGateway()) this.page.after('unread', POLL_MS, () => void this.loadDynamic());
      return this.show({ hasLoadFailed: true });
    }
    this.take(document);
    this.askWhatRuns();
    if (mayMatchScenes()) void this.updateGateway();
    else if (hasGateway()) void this.loadMusic();
    // Partners' scenes belong to no room.
    if (this.roomId !== undefined || !hasGateway()) return;
    // Away from the LAN the document was a copy, without those scenes.
    const told = !RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY && (await gatewayScenes.read());
    if (told && isSameMesh() && this.page.isMounted) this.take(told);
  }

  /** Music belongs to no room. It is loaded without waiting for the server or the home's own scenes. */
  private async loadMusic(): Promise<MusicSystem[] | undefined> {
    if (this.roomId !== undefined) return undefined;
    const isSameMesh = sameMeshCheck();
    const music = await readMusic();
    if (music && isSameMesh() && this.page.isMounted) this.show({ music });
    return music;
  }

  private take(document: GatewayScenes): void {
    // Scenes without a room are only on the page for all scenes.
    const advancedScene = document.advancedScene.filter(({ roomId }) => this.roomId === undefined || roomId === this.roomId);
    this.show({
      hasLoadFailed: false,
      dynamic: sceneNames({ ...document, advancedScene }),
      // Partners' scenes belong to no room, and only the gateway itself reports them.
      ...(document.castrel && this.roomId === undefined && {
        partners: document.castrel.flatMap(({ uuid, scenes }) => (scenes ?? []).map(({ id, name }) => ({ uuid, id, name }))),
      }),
      ...(document.running && { running: new Set(document.running.map(({ id }) => id)) }),
    });
    this.renewMenu();
  }

  /**
   * Another user may change or delete the scene while its menu is open. A new scene may get the number of the deleted one,
   * and would then be edited or deleted instead.
   */
  private renewMenu(): void {
    const { plain = [], dynamic = [], question } = this.state.get();
    const now = [...plain, ...dynamic].find(({ sceneId }) => sceneId === this.chosen?.sceneId);
    if (now) this.chosen = now;
    else if (question === 'menu' || question === 'delete') this.ask();
  }

  /** On the LAN the document contains the running scenes. Over the mesh they are polled until the gateway reports them automatically. */
  private askWhatRuns(): void {
    this.page.cancel('whatRuns');
    const { HOMEKIT_BTADDR } = AppGlobals;
    if (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || !HOMEKIT_BTADDR || isDemo()) return;
    MeshUtil.advancedSceneGet(HOMEKIT_BTADDR);
    if (!this.isTold) this.page.after('whatRuns', POLL_MS, () => this.askWhatRuns());
  }

  /** Runs once after each change of the home's own scenes, if the user may edit. Shows the document that the gateway then has. */
  private async updateGateway(): Promise<void> {
    if (this.isGatewayUpdated) return;
    const isSameMesh = sameMeshCheck();
    const scenes = (await readPlainScenes()) ?? [];
    if (!isSameMesh() || this.isGatewayUpdated) return;
    this.isGatewayUpdated = true;
    const document = await matchGatewayScenes(scenes, this.loadMusic());
    if (document && isSameMesh() && this.page.isMounted) this.take(document);
  }

  // touches

  press(sceneId: number | undefined): void {
    if (sceneId === undefined || AppGlobals.JOIN_MESH === 1) this.show({ pressed: sceneId });
  }

  start(scene: AnyScene): void {
    if (!isPlain(scene)) return void this.toggle(scene.sceneId);
    if (!requireMesh()) return;
    if (isFixed(scene)) MeshUtil.onOffGroup(0, scene.sceneId === AppGlobals.SCENE_ALL_ON);
    else sceneUtil.sceneByAuto(scene.sceneId);
  }

  private async toggle(sceneId: number): Promise<void> {
    const control = this.state.get().running.has(sceneId) ? 'stop' : 'start';
    const isSameMesh = sameMeshCheck();
    if (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) {
      const isDone = await withProgress(controlScene({ id: sceneId, control }));
      if (!isDone) return void refuse('toast29');
      toastShort(MessageCatalog.t('toast28'));
      if (isSameMesh()) this.mark(sceneId, control === 'start');
      return void this.loadDynamic();
    }
    const address = AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR || AppGlobals.HOMEKIT_BTADDR;
    if (!address) return void refuse('no_homekit_tips');
    if (!requireMesh()) return;
    MeshUtil.advancedSceneControl(address, sceneId, control);
    // The gateway's next report corrects this. If it doesn't answer, the scene doesn't count as running.
    this.mark(sceneId, control === 'start');
    const isHeard = await firstAnswer<true>(hear => QxBleApi.on('onAdvancedSceneStatus', () => hear(true)), () => MeshUtil.advancedSceneGet(address));
    if (isHeard || !isSameMesh() || !this.page.isMounted) return;
    this.mark(sceneId, false);
    refuse('toast29');
  }

  private mark(sceneId: number, isRunning: boolean): void {
    const running = new Set(this.state.get().running);
    if (isRunning) running.add(sceneId);
    else running.delete(sceneId);
    this.show({ running });
  }

  private async tell(outcome: Promise<boolean>): Promise<void> {
    if (await withProgress(outcome)) toastShort(MessageCatalog.t('toast28'));
    else refuse('toast29');
  }

  startPartner({ uuid, id }: { uuid: string; id: number }): Promise<void> {
    return this.tell(controlScene({ control: 'castrelScene', uuid, id }));
  }

  play(uuid: string, isPlaying: boolean): Promise<void> {
    return this.tell(tellGateway(`:${AppGlobals.HOMEKIT_MUSIC_PORT}${AppGlobals.SET_MUSIC_BRISELL_PLAY}`, { uuid, play: isPlaying }));
  }

  playList(uuid: string, id: number): Promise<void> {
    return this.tell(tellGateway(`:${AppGlobals.HOMEKIT_MUSIC_PORT}${AppGlobals.SET_MUSIC_BRISELL_PLAYLIST}`, { uuid, id }));
  }

  // what a long press offers

  ask(question?: BoardState['question']): void {
    this.show({ question });
  }

  private async mayChange(): Promise<boolean> {
    return isDemo() || (await mayChangeHome());
  }

  async openMenu(scene: AnyScene): Promise<void> {
    if (!(await this.mayChange())) return;
    this.chosen = scene;
    this.ask('menu');
  }

  async add(kind: 'addPlain' | 'addDynamic'): Promise<void> {
    if (!(await this.mayChange())) return;
    if (this.roomId !== undefined) return this.ask(kind);
    if (kind === 'addPlain') return this.page.navigation.navigate('EditScene', { roomId: 0, router: 0, callback: () => {} });
    if (!hasGateway()) return void refuse('no_homekit_tips');
    this.create();
  }

  /** Opens the editor for a new scene of the gateway. */
  create(): void {
    this.page.navigation.navigate('EditDynamicScene', { roomId: this.roomId ?? 0, sceneId: -1, btAddr: AppGlobals.HOMEKIT_BTADDR, callback: () => void this.loadDynamic() });
  }

  edit(): void {
    const { chosen: scene } = this;
    const { navigation } = this.page;
    this.ask();
    if (!scene) return;
    if (!isPlain(scene)) {
      return navigation.navigate('EditDynamicScene', { sceneId: scene.sceneId, btAddr: AppGlobals.HOMEKIT_BTADDR, callback: () => void this.loadDynamic() });
    }
    const { sceneId, name, icon, items, groupId: roomId } = scene;
    // Recalls the scene, so that the user sees what they edit.
    sceneUtil.sceneByAuto(sceneId);
    navigation.navigate('SceneDetails', { sceneId, name, icon, items, roomId, router: 0 });
  }

  /** Name, room and picture. */
  editHead(): void {
    const { chosen: scene } = this;
    this.ask();
    if (!scene || !isPlain(scene)) return;
    const { sceneId, name, icon, groupId: roomId, quick: isQuick } = scene;
    this.page.navigation.navigate('EditScene', { sceneId, name, icon, router: 1, roomId, isQuick, callback: () => {} });
  }

  /** Opens an editor that sends nothing to the devices until the user has finished. */
  editQuietly(tag: string): void {
    const { chosen: scene } = this;
    this.ask();
    if (!scene || !isPlain(scene)) return;
    const { sceneId, items, name, groupId: roomId } = scene;
    this.page.navigation.navigate('DeviceConfigureSceneDetails', { sceneId, items, name, roomId, tag });
  }

  async delete(): Promise<void> {
    const { chosen: scene } = this;
    this.ask();
    if (!scene || !(await this.mayChange())) return;
    if (isPlain(scene)) {
      const refusal = await deletePlainScene(scene);
      return refusal ? toastShort(refusal) : undefined;
    }
    const isSameHome = sameHomeCheck();
    const document = await gatewayScenes.change(known => removeScene(known, scene.sceneId));
    if (!isSameHome()) return;
    if (!document) return void refuse('toast29');
    toastShort(MessageCatalog.t('toast28'));
    events.emit('update_dynamic_scene', scene.sceneId);
    if (this.page.isMounted) this.take(document);
  }
}

const idsIn = (data: readonly number[]): number[] =>
  Array.from({ length: Math.trunc(data.length / ID_BYTES) }, (_, index) => BleUtil.byte2int(data, ID_BYTES * index));

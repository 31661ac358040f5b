import { Keyboard } from 'react-native';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameHomeCheck } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { AdvancedSceneAction, GatewayScenes } from '../../../core/types/gateway';
import { followRooms, type Room } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { followScenes, gatewayScenes, loadScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { COLOUR_CHANGE, CUSTOMIZE, ENDLESS, FUSION, readPass, RHYTHM_DEMO } from '../../../home/scenes/dynamicModels';
import { isMember, putScene, readFusion, type Member } from '../../../home/scenes/dynamicScenes';
import { loadLists } from '../../automations/targets';
import { moved, type SortedState } from '../../ListSorting';
import { rowOfModel } from '../modelRows';
import { isAirRow, memberRow, passOfRows, storedRow, targetRow, type SceneRow } from './rows';

interface EditDynamicSceneParams {
  /** Without one, or with -1, a new scene is made. */
  sceneId?: number;
  /** Room of a new scene; 0 for the whole home. */
  roomId?: number;
  btAddr?: string;
  /** The page has closed. */
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditDynamicScene: EditDynamicSceneParams;
  }
}

interface State extends SortedState<SceneRow> {
  /** Undefined until the scene has been read. */
  rows?: readonly SceneRow[];
  hasLoadFailed: boolean;
  /** The scene was deleted elsewhere. */
  isGone: boolean;
  isSaving: boolean;
  /** Key of the expanded row, which shows its settings. */
  open?: string;
  deleting?: SceneRow;

  name: string;
  icon: number;
  roomId: number;
  rooms: readonly Room[];
  cycleCount: number;
  /** A fusion scene plays this one. */
  isMerge: boolean;
  modeType: number;
  /** As typed. */
  time: string;
  level: string;
  isWarm: boolean;
  colours: number;
  stopScenes: readonly Omit<Member, 'delay'>[];
}

const NEW = -1;

/** What the scene does. These values only fit together, so they are saved together. */
const PASS = ['rows', 'modeType', 'cycleCount', 'time', 'level', 'isWarm', 'colours', 'stopScenes'] as const;

/** Edits a dynamic scene: what the gateway does, one after the other, with lamps, curtains, air units and other scenes. */
export class EditDynamicScene extends Screen<State, EditDynamicSceneParams> {
  private readonly sceneId = this.params.sceneId === NEW ? undefined : this.params.sceneId;
  /** A new scene that the gateway may already have stored without answering, or after a double tap. */
  private sent?: { id: number; name: string };
  /** The scene as it was read. */
  private opened?: State;
  /** The name under which it is stored. */
  title = MessageCatalog.t(this.sceneId === undefined ? 'create_dynamic_scene' : 'dynamic_scene');
  state: State = {
    rows: this.sceneId === undefined ? [] : undefined, hasLoadFailed: false, isGone: false, isSaving: false,
    name: '', icon: 0, roomId: this.params.roomId ?? 0, rooms: [], cycleCount: 0, isMerge: false,
    modeType: CUSTOMIZE, time: '2000', level: '100', isWarm: false, colours: 0, stopScenes: [],
  };

  get roomName(): string {
    return this.state.rooms.find(({ roomId }) => roomId === this.state.roomId)?.name ?? MessageCatalog.t('room0');
  }

  get isFusion(): boolean {
    return this.state.modeType === FUSION;
  }

  protected override mounted(): void {
    followRooms(this, 'light', rooms => this.setState({ rooms }));
    this.on('delete_device', address => {
      const { rows = [] } = this.state;
      const left = rows.filter(({ controlId }) => controlId !== address);
      if (left.length < rows.length) this.setState({ rows: left });
    });
    if (this.sceneId === undefined) return;
    void this.load();
    followScenes(this, ({ advancedScene }) => advancedScene.some(({ id }) => id === this.sceneId) || this.closeAsDeleted());
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  /** While rows are being sorted, the back key restores their old order instead of closing the page. */
  override onBack(): boolean {
    const isSorting = !!this.state.sorted;
    this.setState({ sorted: undefined });
    return isSorting;
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const [known, lists] = await Promise.all([loadScenes(), loadLists()]);
    const entryIn = (scenes?: GatewayScenes) => scenes?.advancedScene.find(({ id }) => id === this.sceneId);
    // Away from the LAN this was a copy, which may lack scenes that the server has rejected.
    const document = known && !entryIn(known) ? (await gatewayScenes.read()) ?? known : known;
    const entry = entryIn(document);
    if (!document || !entry) return this.setState({ hasLoadFailed: !document, isGone: !!document });
    const { firsts, time, level, cycles, isWarm, colours } = readPass(entry);
    const { members, stopped } = readFusion(document, entry);
    const { name, icon = 0, roomId = 0, appMode = CUSTOMIZE } = entry;
    const isFusion = appMode === FUSION || members.length + stopped.length > 0;
    const modeType = isFusion ? FUSION : rowOfModel(appMode).model;
    // These patterns run inside the lamps, and the page shows the lamps as off. If the user chooses "Customize" instead, they must not go on.
    const isInLamps = [COLOUR_CHANGE, RHYTHM_DEMO].includes(modeType);
    const rowOf = (action: AdvancedSceneAction) => ({ ...storedRow(action, lists), ...(isInLamps && { stored: undefined }) });
    this.title = name || this.title;
    this.setState({
      name, icon, roomId, modeType, cycleCount: cycles, isMerge: isMember(document, entry.id), time: String(time), level: String(level), isWarm, colours,
      stopScenes: stopped, rows: isFusion ? members.map(memberRow) : firsts.map(rowOf),
    });
    this.opened = this.state;
  }

  // pages on which one thing is chosen

  chooseIcon(): void {
    this.navigation.navigate('SceneIcon', { icon: this.state.icon, callback: icon => this.setState({ icon }) });
  }

  chooseRoom(): void {
    this.navigation.navigate('RoomSelect', { roomId: this.state.roomId, apperanceType: AppGlobals.LIGHT_TYPE, callback: (roomId, rooms) => this.setState({ roomId, rooms }) });
  }

  chooseCycle(): void {
    const { cycleCount, isMerge } = this.state;
    this.navigation.navigate('DynamicCycle', { cycleCount, isMerge, callback: chosen => this.setState({ cycleCount: chosen }) });
  }

  chooseModel(): void {
    this.navigation.navigate('DynamicSceneModel', { model: this.state.modeType, callback: model => this.turnTo(model) });
  }

  /** Scenes can't be mixed with devices, and air units need the pattern in which the user sets all times. */
  private turnTo(modeType: number): void {
    const { modeType: before, rows = [] } = this.state;
    if (modeType === before) return;
    const emptying = AppGlobals.IS_THEME_IMAGE_LOCAL ? [FUSION] : [FUSION, COLOUR_CHANGE];
    const isOther = emptying.some(model => model === modeType || model === before);
    this.setState({ modeType, rows: isOther ? [] : modeType === CUSTOMIZE ? rows : rows.filter(row => !isAirRow(row)) });
  }

  chooseStopScenes(): void {
    this.navigation.navigate('SelectScene', { sceneId: NEW, stopSceneData: this.state.stopScenes, type: 'stop', callback: stopScenes => this.setState({ stopScenes }) });
  }

  add(): void {
    const { modeType } = this.state;
    const take = (added: SceneRow[]) => {
      if (added.length) this.setState({ rows: [...this.state.rows!, ...added], open: undefined });
    };
    if (this.isFusion) {
      this.navigation.navigate('SelectScene', { sceneId: this.sceneId ?? NEW, stopSceneData: [], type: 'start', callback: scenes => take(scenes.map(memberRow)) });
    } else {
      this.navigation.navigate('DynamicChangeDevice', { modeType, callback: targets => take(targets.map(targetRow)) });
    }
  }

  // rows

  change(key: string, change: Partial<SceneRow>): void {
    const isOther = !('delay' in change || 'time' in change);
    this.setState({ rows: this.state.rows!.map(row => (row.key === key ? { ...row, ...change, ...(isOther && { stored: undefined }) } : row)) });
  }

  delete({ key }: SceneRow): void {
    this.setState({ rows: this.state.rows!.filter(row => row.key !== key), deleting: undefined });
  }

  startSorting(): void {
    this.setState({ sorted: [...this.state.rows!], open: undefined });
  }

  move(from: number, to: number): void {
    this.setState({ sorted: moved(this.state.sorted!, from, to) });
  }

  endSorting(): void {
    const { sorted } = this.state;
    if (sorted) this.setState({ rows: sorted, sorted: undefined });
  }

  // "Done"

  private fault(): MessageKey | undefined {
    const { rows = [], cycleCount, name, modeType, level, time, stopScenes } = this.state;
    const model = rowOfModel(modeType);
    if (cycleCount !== 1 && rows.some(isAirRow)) return 'edit_dynamic_scene_tips1';
    if (!name.trim()) return 'modal_txt7';
    if (!rows.length && !(this.isFusion && stopScenes.length)) return 'please_select';
    if (model.hasLevel && (!level || Number(level) > 100)) return 'brightness_txt2';
    // A pass that takes no time would keep the gateway sending without a pause.
    return model.time && !Number(time) ? 'please_enter_time_toast' : undefined;
  }

  /** Values that weren't changed here stay as the gateway has them, as another user may have changed them. */
  private put(document: GatewayScenes): GatewayScenes | undefined {
    const { state, opened } = this;
    const now = opened && document.advancedScene.find(({ id }) => id === this.sceneId);
    const isUnchanged = (name: keyof State) => state[name] === opened?.[name];
    const name = now && isUnchanged('name') ? now.name : state.name.trim();
    const icon = now && isUnchanged('icon') ? now.icon : state.icon;
    const roomId = now && isUnchanged('roomId') ? now.roomId : state.roomId;
    if (now && PASS.every(isUnchanged)) {
      Object.assign(now, { name, icon, roomId });
      return document;
    }
    const { rows = [], cycleCount: cycles, modeType, time, level, isWarm, colours, stopScenes } = state;
    const appTime = Number(time);
    const pass = this.isFusion ? { actions: [], actionRoundEndTime: 0 } : passOfRows(modeType, rows, { time: appTime, level: Number(level), isWarm, colours, cycles });
    const { sent } = this;
    const sceneId = this.sceneId ?? document.advancedScene.find(entry => entry.id === sent?.id && entry.name === sent.name)?.id;
    const changed = putScene(document, sceneId, {
      name, icon, roomId, actionLoopCounter: cycles || ENDLESS, ...pass, appMode: modeType, appTime, appTemperature: Number(isWarm),
      stop: this.isFusion ? stopScenes.map(({ sceneId }) => sceneId) : [],
    }, this.isFusion ? rows.map(({ controlId, delay }) => ({ sceneId: Number(controlId), delay })) : []);
    if (this.sceneId === undefined) this.sent = { id: sceneId ?? changed!.advancedScene.at(-1)!.id, name };
    return changed;
  }

  async done(): Promise<void> {
    const fault = this.fault();
    if (fault) return void refuse(fault);
    if (this.state.isSaving || !MeshUtil.authorityAdminOrUser()) return;
    Keyboard.dismiss();
    this.setState({ isSaving: true });
    const isSameHome = sameHomeCheck();
    const document = await gatewayScenes.change(current => this.put(current));
    this.setState({ isSaving: false });
    if (!isSameHome()) return;
    if (!document) return void refuse('toast29');
    toastShort(MessageCatalog.t('toast28'));
    events.emit('update_dynamic_scene', 0);
    if (this.isMounted) this.navigation.goBack();
  }
}

import { readMusicScenes, writeMusicScenes } from '../../../commands/musicScenes';
import { sameMeshCheck } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import { nameTrack } from '../../../home/data/trackNames';
import { knownPlainScenes, readPlainScenes } from '../../../home/scenes/plainScenes';
import { senderAddress } from '../../../mesh/control/sender';
import { type MusicScene, NO_SCENE, PACKETS, SCENES_IN_PACKET } from '../../../mesh/frames/music';
import { ANSWER_ACCEPTED } from '../../../mesh/frames/setting';
import { moved } from '../../ListSorting';
import { memberRow, type SceneRow } from '../../scenes/EditDynamicScene/rows';
import { SettingScreen } from '../../SettingScreen';

interface Params {
  btAddr: string;
  pid: number;
  cid: number;
  name: string;
  /** The older controller has a single list, and no tracks. */
  musicIndex?: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    MusicControllerSettingScene: Params;
  }
}

interface Music {
  name: string;
  /** 0 repeats the scenes until the music ends. */
  cycleCount: number;
  /** Recalled when the music is switched off; -1 for none. */
  offSceneId: number;
  rows: readonly SceneRow[];
  /** False if the controller reports only the beginning of a longer list. */
  isWhole: boolean;
}

const NEW_MS = 100;
/** A long list is saved in several packets. */
const ALL_SET_MS = 500;

/** The scenes that go with the music. */
export class MusicControllerSettingScene extends SettingScreen<Music, Params> {
  /** The rows while they are being sorted. */
  readonly sorted = observable<readonly SceneRow[] | undefined>(undefined);
  private readonly track = this.params.musicIndex;
  readonly hasName = this.track !== undefined;
  /** The value as last read. While the page shows it, the user has changed nothing. */
  private known?: Music;

  protected override mounted(): void {
    super.mounted();
    for (const name of ['music_scene', 'music_controller_info'] as const) {
      this.on(name, reply => {
        if (senderAddress(reply) === this.btAddr && reply.data[1] === ANSWER_ACCEPTED) this.after('set elsewhere', ALL_SET_MS, () => void this.follow());
      });
    }
  }

  protected override async load(): Promise<void> {
    await super.load();
    this.known = this.state.value;
  }

  /** Another phone has saved a list. Saving the old one here would undo that. */
  private async follow(): Promise<void> {
    const isUnchanged = () => this.state.value === this.known && !this.sorted.get();
    const value = this.known && isUnchanged() && (await this.read());
    if (!value || !isUnchanged()) return;
    this.known = value;
    this.setState({ value });
  }

  protected read = async (): Promise<Music | undefined> => {
    // Loads the names of the scenes.
    await readPlainScenes();
    const reported = await readMusicScenes(this.btAddr, this.track);
    if (!reported) return undefined;
    const { count, cycleCount, scenes: [last = NO_SCENE, ...scenes] } = reported;
    const rows = scenes.map(({ sceneId, delayTime }) => memberRow({ sceneId, name: this.nameOf(sceneId), delay: delayTime }));
    return { name: this.params.name, cycleCount, offSceneId: last.sceneId, rows, isWhole: count === reported.scenes.length };
  };

  protected write = async ({ name, cycleCount, offSceneId, rows }: Music): Promise<boolean | undefined> => {
    const isSameMesh = sameMeshCheck();
    const last: MusicScene = offSceneId === NO_SCENE.sceneId ? NO_SCENE : { sceneId: offSceneId, delayTime: 0 };
    const scenes = [last, ...rows.map(({ controlId, delay }) => ({ sceneId: Number(controlId), delayTime: delay }))];
    if (!(await writeMusicScenes(this.btAddr, { scenes, cycleCount }, this.track))) return false;
    const { params: { pid, cid, name: before }, track } = this;
    if (track === undefined || !name.trim() || name === before || !isSameMesh()) return true;
    const refusal = await nameTrack({ bdAddr: this.btAddr, pid, cid }, track, name.trim());
    if (refusal) toastShort(refusal);
    return refusal ? undefined : true;
  };

  protected override fault = ({ rows, isWhole }: Music): MessageKey | undefined => {
    const most = SCENES_IN_PACKET * (this.track === undefined ? PACKETS : 1) - 1;
    return !isWhole ? 'toast29' : rows.length > most ? 'toast14' : undefined;
  };

  nameOf(sceneId: number): string {
    if (sceneId === NO_SCENE.sceneId) return MessageCatalog.t('nothing');
    return knownPlainScenes()?.find(scene => scene.sceneId === sceneId)?.name ?? `${MessageCatalog.t('sensor_scene')}${sceneId}`;
  }

  chooseCycle(): void {
    this.navigation.navigate('DynamicCycle', { cycleCount: this.state.value!.cycleCount, isMerge: false, callback: cycleCount => this.change({ cycleCount }) });
  }

  chooseLast(): void {
    this.navigation.navigate('MusicControllerSelectScene', {
      sceneType: 'off', sceneId: this.state.value!.offSceneId, callback: ([scene]) => this.change({ offSceneId: scene?.sceneId ?? NO_SCENE.sceneId }),
    });
  }

  /** New scenes are added in the order in which the home shows them. */
  add(): void {
    this.navigation.navigate('MusicControllerSelectScene', {
      sceneType: 'on', sceneId: NO_SCENE.sceneId,
      callback: chosen => {
        const order = knownPlainScenes()?.map(({ sceneId }) => sceneId) ?? [];
        const added = [...chosen].sort((one, other) => order.indexOf(one.sceneId) - order.indexOf(other.sceneId));
        this.change({ rows: [...this.state.value!.rows, ...added.map(scene => memberRow({ ...scene, delay: NEW_MS }))] });
      },
    });
  }

  setRow(key: string, change: Partial<SceneRow>): void {
    this.change({ rows: this.state.value!.rows.map(row => (row.key === key ? { ...row, ...change } : row)) });
  }

  delete({ key }: SceneRow): void {
    this.change({ rows: this.state.value!.rows.filter(row => row.key !== key) });
  }

  startSorting(): void {
    this.sorted.set(this.state.value!.rows);
  }

  move(from: number, to: number): void {
    this.sorted.set(moved(this.sorted.get()!, from, to));
  }

  endSorting(): void {
    const rows = this.sorted.get();
    if (rows) this.change({ rows });
    this.sorted.set(undefined);
  }

  /** While scenes are being sorted, the back key restores their old order instead of closing the page. */
  override onBack(): boolean {
    const isSorting = !!this.sorted.get();
    this.sorted.set(undefined);
    return isSorting;
  }
}

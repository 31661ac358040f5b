import { AppGlobals } from '../../../core/AppGlobals';
import { refuse } from '../../../core/guards';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import type { ButtonSceneTarget } from '../../../core/types/vendor';
import { byKind, readSceneRooms, type PlacedScene, type SceneKind, type SceneRoom } from '../../../home/scenes/roomScenes';

interface State {
  /** Undefined until they have come. */
  rooms?: SceneRoom[];
  hasLoadFailed: boolean;
  /** Ids of the chosen scenes. */
  chosen: readonly number[];
}

export function kindsFor(buttonFun?: number): SceneKind[] {
  switch (buttonFun) {
    case AppGlobals.BTN_FUNC_CUSTOM:
    case AppGlobals.BTN_FUNC_SCENE_TOGGLE: return ['plain'];
    case AppGlobals.BTN_FUNC_KEY_ACTION: return ['fusion'];
    // Timers. With a downloaded theme they can also start dynamic scenes that are in no room.
    case undefined: return ['plain', AppGlobals.IS_THEME_IMAGE_LOCAL ? 'placed' : 'dynamic', 'castrel', 'music'];
    default: return ['plain', 'dynamic', 'castrel', 'music'];
  }
}

/** A scene with a delay runs second. */
export function inOrder(scenes: readonly PlacedScene[], delayOf: (sceneId: number) => number): ButtonSceneTarget[] {
  const hasDelay = scenes.some(({ sceneId }) => delayOf(sceneId) > 0);
  return scenes
    .map(({ name, sceneId, roomId }, index): ButtonSceneTarget => {
      const delayTime = delayOf(sceneId);
      return { name, sceneId, roomId, sort: hasDelay ? Number(delayTime > 0) : index, delayTime, apperanceType: 'scene' };
    })
    .sort((a, b) => a.sort - b.sort);
}

/** The scene that a key, a sensor or a timer runs, or the two of a custom key. */
export class SwitchChooseScene extends Screen<State, ParamsOf<'SwitchChooseScene'>> {
  /** Undefined for a single scene. */
  private readonly pair = this.params.chooseData?.filter(target => 'sceneId' in target);
  readonly isSingle = !this.pair;
  state: State = { hasLoadFailed: false, chosen: this.pair?.map(({ sceneId }) => sceneId) ?? [this.params.sceneId ?? -1] };

  protected override mounted(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const { buttonFun } = this.params;
    const kinds = kindsFor(buttonFun);
    // Shows the scenes on record without waiting for the gateway's.
    if (kinds.length > 1) this.setState({ rooms: await readSceneRooms('plain') });
    const rooms = await readSceneRooms(...kinds);
    this.setState({ rooms: rooms && kinds.includes('placed') ? byKind(rooms, kinds) : rooms, hasLoadFailed: !rooms });
  }

  /** A timer may start a plain scene by the gateway's number for it. */
  isChosen({ sceneId, gatewayIds = [] }: PlacedScene): boolean {
    return [sceneId, ...gatewayIds].some(id => this.state.chosen.includes(id));
  }

  choose(sceneId: number): void {
    const { chosen } = this.state;
    const others = this.isSingle ? [] : chosen.filter(other => other !== sceneId);
    this.setState({ chosen: this.isSingle || !chosen.includes(sceneId) ? [...others, sceneId] : others });
  }

  done(): void {
    const { params, state: { rooms, chosen } } = this;
    const scenes = rooms!.flatMap(room => room.scenes).filter(({ sceneId }) => chosen.includes(sceneId));
    if (!params.chooseData) {
      params.callback(chosen[0], scenes.at(0)?.name);
      return this.navigation.goBack();
    }
    if (scenes.length !== 2) return void refuse('choose_scene_over_tips1');
    const delayOf = (sceneId: number) => this.pair!.find(scene => scene.sceneId === sceneId)?.delayTime ?? 0;
    this.navigation.navigate('SwitchChooseSceneDetails', { chooseData: inOrder(scenes, delayOf), callback: params.callback });
  }
}

import { isDemo } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import { screen } from '../../../core/Screen';
import { byKind, readSceneRooms, type PlacedScene, type SceneKind, type SceneRoom } from '../../../home/scenes/roomScenes';
import { titleWithKind } from '../SceneRooms';
import { SceneTicks, SceneTicksPage, startWith } from '../SceneTicks';

interface SelectSceneParams {
  /** Left out of the list; -1 for none. */
  sceneId: number;
  /** "start" for those that a fusion scene plays, "stop" for those that it ends. */
  type: 'start' | 'stop';
  /** Ticked from the start. */
  stopSceneData: readonly Pick<PlacedScene, 'sceneId'>[];
  /** Gets the ticked ones once the user has confirmed. */
  callback: (scenes: PlacedScene[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SelectScene: SelectSceneParams;
  }
}

/** Scenes that the gateway can play or end. */
export class SelectScene extends SceneTicks<SelectSceneParams> {
  override titleOf = titleWithKind;
  state = startWith(this.params.stopSceneData.map(({ sceneId }) => sceneId));

  protected async read(): Promise<SceneRoom[] | undefined> {
    const kinds: SceneKind[] = isDemo() ? ['plain'] : ['started', 'dynamic', 'castrel', 'music'];
    const read = await readSceneRooms(...kinds);
    return read && byKind(read, kinds)
      .map(room => ({ ...room, scenes: room.scenes.filter(({ sceneId }) => sceneId !== this.params.sceneId) }))
      .filter(({ scenes }) => scenes.length);
  }

  confirm(): void {
    if (this.params.type === 'start' && !this.chosen.length) return void refuse('toast9');
    this.params.callback(this.chosen);
    this.navigation.goBack();
  }
}

export default screen(SelectScene, SceneTicksPage);

import { screen } from '../../../core/Screen';
import { isSceneGone } from '../../../home/scenes/plainScenes';
import { readSceneRooms, type PlacedScene } from '../../../home/scenes/roomScenes';
import { SceneTicks, SceneTicksPage, startWith } from '../../scenes/SceneTicks';

interface Params {
  /** "on": any number of scenes that go with the music. "off": the one that ends it. */
  sceneType: 'on' | 'off';
  /** Ticked from the start; -1 for none. */
  sceneId: number;
  /** Gets the ticked ones once the user has confirmed. */
  callback: (scenes: PlacedScene[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    MusicControllerSelectScene: Params;
  }
}

/** Scenes that a music controller recalls. */
export class MusicControllerSelectScene extends SceneTicks<Params> {
  state = startWith(this.params.sceneId === -1 ? [] : [this.params.sceneId]);

  protected read = () => readSceneRooms('plain');

  override tick(sceneId: number): void {
    if (this.params.sceneType === 'off') this.setState({ ticked: new Set([...this.state.ticked].filter(id => id === sceneId)) });
    super.tick(sceneId);
  }

  confirm(): void {
    // Returns nothing if a ticked scene could not be listed, as nobody has unticked it. Deleted scenes don't count.
    const ticked = [...this.state.ticked].filter(id => !isSceneGone(id));
    if (this.chosen.length === ticked.length) this.params.callback(this.chosen);
    this.navigation.goBack();
  }
}

export default screen(MusicControllerSelectScene, SceneTicksPage);

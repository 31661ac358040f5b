import { screen } from '../../../core/Screen';
import { isSceneGone } from '../../../home/scenes/plainScenes';
import { readSceneRooms, type PlacedScene } from '../../../home/scenes/roomScenes';
import { SceneTicks, SceneTicksPage, startWith } from '../../scenes/SceneTicks';

interface Params {
  /** "on" for any number that go with the music, "off" for the one that ends it. */
  sceneType: 'on' | 'off';
  /** Ticked from the start; -1 for none. */
  sceneId: number;
  /** Gets the ticked ones once the person has confirmed. */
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
    // What could not be listed was not unticked by anybody, but a deleted scene is given up.
    const ticked = [...this.state.ticked].filter(id => !isSceneGone(id));
    if (this.chosen.length === ticked.length) this.params.callback(this.chosen);
    this.navigation.goBack();
  }
}

export default screen(MusicControllerSelectScene, SceneTicksPage);

import { readSceneEntry, sceneEntry } from '../../../commands/homeKitDevices';
import { screen } from '../../../core/Screen';
import { knownPlainScenes } from '../../../home/scenes/plainScenes';
import { readSceneRooms } from '../../../home/scenes/roomScenes';
import { SceneTicks, SceneTicksPage, startWith } from '../../scenes/SceneTicks';

interface SyncSceneParams {
  /** Entries of the gateway's list. */
  data: readonly string[];
  /** Gets the new ones once the user has confirmed. */
  callback: (entries: string[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SyncScene: SyncSceneParams;
  }
}

/** The scenes that HomeKit shows. */
export class SyncScene extends SceneTicks<SyncSceneParams> {
  state = startWith(this.params.data.map(entry => readSceneEntry(entry)!));

  protected read = () => readSceneRooms('plain');

  confirm(): void {
    // Includes scenes in no room, which have no row.
    const scenes = (knownPlainScenes() ?? []).filter(({ sceneId }) => this.state.ticked.has(sceneId));
    if (this.state.rooms?.length) this.params.callback(scenes.map(({ sceneId }) => sceneEntry(sceneId)));
    this.navigation.goBack();
  }
}

export default screen(SyncScene, SceneTicksPage);

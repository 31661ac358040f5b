import type { MessageKey } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { readPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { ReferenceList, ReferenceListView } from './ReferenceList';
import { scenesOf, type Referred } from './references';

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceConfigureScene: Referred;
  }
}

type SceneReference = PlainScene & { isReachable: boolean };

export class DeviceConfigureScene extends ReferenceList<SceneReference> {
  override readonly title: MessageKey = 'association_scene1';

  protected override async read() {
    const scenes = await readPlainScenes();
    return scenes && scenesOf(this.params, scenes).map(scene => ({ ...scene, isReachable: true }));
  }

  override nameOf({ name }: SceneReference): string {
    return name;
  }

  protected override open({ sceneId, items, name, groupId: roomId }: SceneReference): void {
    this.navigation.navigate('DeviceConfigureSceneDetails', { sceneId, items, name, roomId, tag: 'DeviceConfigureScene' });
  }
}

export default screen(DeviceConfigureScene, ReferenceListView);

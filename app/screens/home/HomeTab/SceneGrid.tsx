import { View } from 'react-native';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { SceneTile as SceneEntry } from '../../../core/types/home';
import { sceneGrid, sceneIcon, sceneName, SceneTile } from '../../scenes/SceneTiles';
import type { Tiles } from './Tiles';

/** The home's scenes, four in a line, and the way to one more. */
export function SceneGrid({ scenes, tiles }: { scenes: readonly SceneEntry[]; tiles: Tiles }) {
  return (
    <View style={sceneGrid}>
      {scenes.map((scene, index) => {
        if (!('name' in scene)) {
          return <SceneTile key={index} name={MessageCatalog.t('page1_txt4')} icon="HOME_ADD_SCENE" isAddTile onPress={() => void tiles.addScene()} />;
        }
        const { sceneId, icon, flag = false } = scene;
        return (
          <SceneTile
            key={index}
            name={sceneName(scene)}
            icon={sceneIcon(icon, flag)}
            isPressed={flag}
            onPressIn={() => tiles.pressScene(sceneId, true)}
            onPressOut={() => tiles.pressScene(sceneId, false)}
            onPress={() => tiles.recall(sceneId)}
            onLongPress={() => tiles.recallByHand(sceneId)}
          />
        );
      })}
    </View>
  );
}

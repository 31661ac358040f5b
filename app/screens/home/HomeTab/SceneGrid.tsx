import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '../../../components/Icon';
import { look, panel, theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable, type TouchableProps } from '../../../components/Touchable';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { SceneTile } from '../../../core/types/home';
import { sceneIcon } from './pictures';
import type { Tiles } from './Tiles';

/** The home's scenes, four in a line, and the way to one more. */
export function SceneGrid({ scenes, tiles }: { scenes: readonly SceneTile[]; tiles: Tiles }) {
  return (
    <View style={styles.grid}>
      {scenes.map((scene, place) => {
        if (!('name' in scene)) {
          return <Tile key={place} name={MessageCatalog.t('page1_txt4')} icon="HOME_ADD_SCENE" isQuiet onPress={() => void tiles.addScene()} />;
        }
        const { sceneId, icon, flag = false } = scene;
        return (
          <Tile
            key={place}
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

function sceneName({ sceneId, name }: { sceneId: number; name: string }): string {
  if (sceneId === AppGlobals.SCENE_ALL_ON) return MessageCatalog.t('scene_on');
  return sceneId === AppGlobals.SCENE_ALL_OFF ? MessageCatalog.t('scene_off') : name;
}

interface TileProps extends Omit<TouchableProps, 'role'> {
  icon: IconName;
  isPressed?: boolean;
  isQuiet?: boolean;
}

function Tile({ name, icon, isPressed = false, isQuiet = false, ...touches }: TileProps) {
  const pressed = { backgroundColor: theme().button.specialBackground };
  const colour = isPressed ? look.onAccent : isQuiet ? look.faint : undefined;
  return (
    <View style={styles.cell}>
      <Touchable role="button" name={name} {...touches} style={[styles.tile, panel(), isPressed && pressed, isQuiet && styles.quiet]}>
        <Icon name={icon} size={26} color={colour} />
        <View style={styles.words}>
          <Text numberOfLines={2} style={[styles.name, colour !== undefined && { color: colour }]}>{name}</Text>
        </View>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2 },
  cell: { width: '25%', padding: look.gap / 2 },
  tile: { height: 88, paddingTop: 14, paddingHorizontal: 4, borderRadius: look.radius, alignItems: 'center' },
  quiet: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  words: { height: 34, marginTop: 6, justifyContent: 'center' },
  name: { fontSize: 12, lineHeight: 15, textAlign: 'center' },
});

import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '../../components/Icon';
import { look, panel, theme } from '../../components/look';
import { Text } from '../../components/Text';
import { Touchable, type TouchableProps } from '../../components/Touchable';
import { AppGlobals } from '../../core/AppGlobals';
import { iconLists } from '../../core/iconFiles';
import { MessageCatalog } from '../../core/MessageCatalog';

const DEFAULT_SCENE = 11;

export function sceneIcon(icon: number, isPressed: boolean): IconName {
  const icons = isPressed ? iconLists.SCENE_SCENE_ICON : iconLists.HOME_SCENE_ICON_NOR;
  return icons[icon] ?? icons[DEFAULT_SCENE];
}

/** The fixed scenes speak the person's language, whatever they are stored as. */
export function sceneName({ sceneId, name }: { sceneId: number; name: string }): string {
  if (sceneId === AppGlobals.SCENE_ALL_ON) return MessageCatalog.t('scene_on');
  return sceneId === AppGlobals.SCENE_ALL_OFF ? MessageCatalog.t('scene_off') : name;
}

interface SceneTileProps extends Omit<TouchableProps, 'role'> {
  icon: IconName;
  /** Under the finger, or running. */
  isPressed?: boolean;
  /** Adds one more. */
  isQuiet?: boolean;
}

/** Four stand in a line of `sceneGrid`. */
export function SceneTile({ name, icon, isPressed = false, isQuiet = false, ...touches }: SceneTileProps) {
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

export const sceneGrid = styles.grid;

import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '../../components/Icon';
import { look, panel, theme } from '../../components/look';
import { Text } from '../../components/Text';
import { Touchable, type TouchableProps } from '../../components/Touchable';
import { AppGlobals } from '../../core/AppGlobals';
import { iconLists } from '../../core/iconFiles';
import { MessageCatalog } from '../../core/MessageCatalog';

const DEFAULT_SCENE = 11;

/** One colour for each scene icon, in the order of the icons. None is amber, which marks a lamp that is on. */
const colours = [
  '#7FD1C0', '#FFAB7A', '#B7A6FF', '#8FB8FF', '#B4BFCC', '#F29BB8', '#9BD694', '#D9B48F', '#D9A877', '#F5B7C6', '#7CCBEE', '#EBD372', '#F5DC9A', '#B4BFCC',
] as const;

/** "Hall(Pause)" is too long for one line on a small phone. */
const MAY_BREAK = '\u200B(';

export function sceneIcon(icon: number, isPressed: boolean): IconName {
  const icons = isPressed ? iconLists.SCENE_SCENE_ICON : iconLists.HOME_SCENE_ICON_NOR;
  return icons[icon] ?? icons[DEFAULT_SCENE];
}

/** Fixed scenes are named in the user's language, whatever name is stored. */
export function sceneName({ sceneId, name }: { sceneId: number; name: string }): string {
  if (sceneId === AppGlobals.SCENE_ALL_ON) return MessageCatalog.t('scene_on');
  return sceneId === AppGlobals.SCENE_ALL_OFF ? MessageCatalog.t('scene_off') : name;
}

interface SceneTileProps extends Omit<TouchableProps, 'role'> {
  icon: IconName;
  /** Under the finger. */
  isPressed?: boolean;
  /** The scene goes on until it is stopped. */
  isRunning?: boolean;
  /** For a tile that adds another item. */
  isAddTile?: boolean;
}

/** The tile of a scene; `sceneGrid` has four in a row. */
export function SceneTile({ name, icon, isPressed = false, isRunning = false, isAddTile = false, ...touches }: SceneTileProps) {
  const pressed = { backgroundColor: theme().button.specialBackground };
  const colour = isPressed || isRunning ? look.onAccent : isAddTile ? look.faint : undefined;
  const own = colours[(iconLists.HOME_SCENE_ICON_NOR as readonly IconName[]).indexOf(icon)];
  return (
    <View style={styles.cell}>
      <Touchable role="button" name={name} checked={isRunning || undefined} {...touches} style={[styles.tile, panel(isRunning), isPressed && pressed, isAddTile && styles.quiet]}>
        <View style={[styles.picture, !colour && own && { backgroundColor: `${own}24` }]}><Icon name={icon} size={24} color={colour ?? own} /></View>
        <View style={styles.words}>
          <Text numberOfLines={2} style={[styles.name, colour !== undefined && { color: colour }]}>{name.replace('(', MAY_BREAK)}</Text>
        </View>
        {isRunning && <Text style={[styles.name, styles.running, { color: colour }]}>{MessageCatalog.t('on')}</Text>}
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2 },
  cell: { width: '25%', padding: look.gap / 2 },
  tile: { height: 88, paddingTop: 7, paddingHorizontal: 4, borderRadius: look.radius, alignItems: 'center' },
  quiet: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  picture: { width: 38, height: 38, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  words: { alignSelf: 'stretch', height: 34, marginTop: 4, justifyContent: 'center' },
  name: { fontSize: 12, lineHeight: 17, textAlign: 'center' },
  running: { position: 'absolute', top: 4, right: 6 },
});

export const sceneGrid = styles.grid;

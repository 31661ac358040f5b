import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '../../components/Icon';
import { look, panel } from '../../components/look';
import { Text } from '../../components/Text';
import { Touchable, type TouchableProps } from '../../components/Touchable';

interface PictureTileProps extends Omit<TouchableProps, 'role'> {
  picture: IconName;
  /** Smaller and dashed, for the tile that adds a scene. */
  isAddTile?: boolean;
}

/** The tile of one scene of the lamp; `pictureGrid` has two in a row. */
export const PictureTile = ({ name, picture, isAddTile = false, ...touches }: PictureTileProps) => (
  <View style={styles.cell}>
    <Touchable role="button" name={name} {...touches} style={[styles.tile, panel(), isAddTile && styles.quiet]}>
      <Icon name={picture} size={isAddTile ? 26 : 56} color={isAddTile ? look.faint : undefined} />
      <Text numberOfLines={2} style={[styles.name, isAddTile && { color: look.faint }]}>{name}</Text>
    </Touchable>
  </View>
);

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2 },
  cell: { width: '50%', padding: look.gap / 2 },
  tile: { height: 120, padding: 8, gap: 8, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
  quiet: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  name: { fontSize: 14, textAlign: 'center' },
});

export const pictureGrid = styles.grid;

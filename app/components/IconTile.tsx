import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { look, panel } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

interface IconTileProps {
  name: string;
  icon: IconName;
  /** Below the name, such as "offline". */
  state?: string;
  /** For a tile that adds another item. */
  isAddTile?: boolean;
  /** Missing if the tile does nothing. */
  onPress?: () => void;
}

/** One of several tiles in a row: a picture above its name. */
export function IconTile({ name, icon, state, isAddTile, onPress }: IconTileProps) {
  const isFaint = isAddTile || !onPress;
  const content = (
    <>
      <Icon name={icon} size={28} color={isFaint ? look.faint : undefined} />
      <View style={styles.words}>
        <Text numberOfLines={2} style={[styles.name, isFaint && styles.faint]}>{name}</Text>
        {state && <Text style={[styles.state, styles.faint]}>{state}</Text>}
      </View>
    </>
  );
  const style = [styles.tile, panel(), isAddTile && styles.quiet];
  return onPress ? <Touchable role="button" name={name} onPress={onPress} style={style}>{content}</Touchable> : <View style={style}>{content}</View>;
}

const styles = StyleSheet.create({
  tile: { height: 88, paddingTop: 10, paddingHorizontal: 2, borderRadius: look.radius, alignItems: 'center' },
  quiet: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  // Centres a single line in the space for two.
  words: { minHeight: 36, marginTop: 4, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: look.small, lineHeight: 18, textAlign: 'center' },
  state: { fontSize: 12, lineHeight: 16 },
  faint: { color: look.faint },
});

import { FlatList, StyleSheet, View } from 'react-native';
import { Sheet, SheetTitle } from './ActionSheet';
import { Icon } from './Icon';
import { look } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

interface Place {
  key: string;
  name: string;
  isCurrent: boolean;
  /** Indented, as part of the place above. */
  isPart?: boolean;
  onPress: () => void;
}

interface PlacePickerProps {
  title?: string;
  places: readonly Place[];
  /** The last row, which opens the page for managing places. */
  manage: { name: string; onPress: () => void };
  onClose: () => void;
}

/** The list that opens from a tab's title: homes or rooms, with the current one marked. */
export function PlacePicker({ title, places, manage, onClose }: PlacePickerProps) {
  return (
    <Sheet title={title ?? manage.name} onClose={onClose}>
      {title && <SheetTitle>{title}</SheetTitle>}
      <FlatList data={places} renderItem={({ item }) => <PlaceRow place={item} />} style={styles.list} />
      <Touchable role="button" name={manage.name} onPress={manage.onPress} style={[styles.row, styles.manage]}>
        <Icon name="IE_ICON_HOME_TOP" size={20} />
        <Text style={styles.name}>{manage.name}</Text>
      </Touchable>
    </Sheet>
  );
}

function PlaceRow({ place: { name, isCurrent, isPart, onPress } }: { place: Place }) {
  return (
    <Touchable role="radio" name={name} checked={isCurrent} onPress={onPress} style={[styles.row, isPart && styles.part]}>
      <View style={styles.mark}>{isCurrent && <Icon name="IE_ICON_SELECT" size={20} />}</View>
      <Text numberOfLines={1} style={[styles.name, isCurrent && styles.current]}>{name}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  row: {
    minHeight: 54, paddingHorizontal: 20, flexDirection: 'row', alignItems: 'center', gap: 14,
    borderTopWidth: StyleSheet.hairlineWidth, borderColor: look.line,
  },
  part: { paddingLeft: 54 },
  manage: { borderTopWidth: 8, borderColor: look.field },
  mark: { width: 20 },
  name: { flex: 1, fontSize: 16 },
  current: { fontWeight: '600' },
});

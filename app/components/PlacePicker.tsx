import { FlatList, StyleSheet, View } from 'react-native';
import { AppSizes } from '../core/size';
import { Dialog } from './Dialog';
import { Icon } from './Icon';
import { look } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface Place {
  key: string;
  name: string;
  isCurrent: boolean;
  /** Stands further in, as part of the one above. */
  isPart?: boolean;
  onPress: () => void;
}

export interface PlacePickerProps {
  title?: string;
  places: readonly Place[];
  /** The last row leads to where places are made and changed. */
  manage: { name: string; onPress: () => void };
  onClose: () => void;
}

/** The list behind a tab's title: homes or rooms, the current one marked. */
export function PlacePicker({ title, places, manage, onClose }: PlacePickerProps) {
  return (
    <Dialog title={title} closesOutside onClose={onClose} buttons={[]}>
      <FlatList data={places} ItemSeparatorComponent={Line} renderItem={({ item }) => <PlaceRow place={item} />} style={styles.list} />
      {places.length > 0 && <Line />}
      <Touchable role="button" name={manage.name} onPress={manage.onPress} style={styles.row}>
        <Icon name="IE_ICON_HOME_TOP" size={20} />
        <Text style={styles.name}>{manage.name}</Text>
      </Touchable>
    </Dialog>
  );
}

const Line = () => <View style={styles.line} />;

function PlaceRow({ place: { name, isCurrent, isPart, onPress } }: { place: Place }) {
  return (
    <Touchable role="radio" name={name} checked={isCurrent} onPress={onPress} style={[styles.row, isPart && styles.part]}>
      <View style={styles.mark}>{isCurrent && <Icon name="IE_ICON_SELECT" size={20} />}</View>
      <Text numberOfLines={1} style={[styles.name, isCurrent && styles.current]}>{name}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, maxHeight: AppSizes.screen.height - 260 },
  row: { minHeight: look.row, flexDirection: 'row', alignItems: 'center', gap: 12 },
  part: { paddingLeft: 32 },
  line: { height: StyleSheet.hairlineWidth, backgroundColor: look.line },
  mark: { width: 20 },
  name: { flex: 1 },
  current: { fontWeight: '600' },
});

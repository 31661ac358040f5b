import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** As the home counts them, from Sunday. */
export const weekdays = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;

/** Chinese names differ in their last sign only. */
const short = (name: string): string => (/^[a-z]/i.test(name) ? name.slice(0, 1) : name.slice(-1));

interface WeekdayRowProps {
  /** 0 is Sunday. Undefined while the days are not known yet. */
  days?: readonly number[];
  /** In the order of the week. */
  onChange: (days: number[]) => void;
}

/** Seven days to choose from. */
export function WeekdayRow({ days, onChange }: WeekdayRowProps) {
  return (
    <View style={styles.row}>
      {weekdays.map((key, day) => {
        const name = MessageCatalog.t(key);
        const isChosen = !!days?.includes(day);
        const turn = () => onChange(weekdays.flatMap((_, other) => ((other === day) !== !!days?.includes(other) ? other : [])));
        return (
          <Touchable key={key} role="checkbox" name={name} checked={isChosen} disabled={!days} onPress={turn} style={styles.area}>
            <View style={[styles.day, isChosen && { backgroundColor: theme().button.specialBackground, borderColor: 'transparent' }]}>
              <Text style={isChosen && styles.chosen}>{short(name)}</Text>
            </View>
          </Touchable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: look.gap, paddingVertical: 8 },
  // At 320 wide the seven stand closer than a finger is wide, and each keeps all the room that there is.
  area: { flex: 1, maxWidth: look.touch + 8, minHeight: look.touch, alignItems: 'center', justifyContent: 'center' },
  day: {
    width: '100%', maxWidth: look.touch, aspectRatio: 1, borderRadius: look.touch / 2, borderWidth: 1, borderColor: look.edge,
    backgroundColor: look.field, alignItems: 'center', justifyContent: 'center',
  },
  chosen: { color: look.onAccent, fontWeight: '600' },
});

import { StyleSheet, View } from 'react-native';
import { Card } from '../../../components/Card';
import { look, theme } from '../../../components/look';
import type { Choice } from '../../../components/SettingRows';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';

interface SpeedBarsProps {
  /** From the lowest. */
  speeds: readonly Choice<number>[];
  chosen: number;
  /** Name of the current speed. It may not be one of `speeds`, as a unit can choose its speed automatically. */
  present: string;
  isOn: boolean;
  onChoose: (speed: number) => void;
}

const LOWEST = 10;
const HIGHEST = 30;

/** One bar per speed, as up to five names don't fit side by side. Only the current speed is named. */
export function SpeedBars({ speeds, chosen, present, isOn, onChoose }: SpeedBarsProps) {
  const title = MessageCatalog.t('wind_speed');
  const isListed = speeds.some(({ value }) => value === chosen);
  return (
    <Card>
      <View style={styles.head}>
        <Text>{title}</Text>
        <Text style={styles.present}>{present}</Text>
      </View>
      <View role="radiogroup" aria-label={title} style={styles.bars}>
        {speeds.map(({ value, name }, index) => (
          <Touchable key={value} role="radio" name={name} checked={value === chosen} onPress={() => onChoose(value)} style={styles.speed}>
            <View
              style={[styles.bar, { height: LOWEST + (index * (HIGHEST - LOWEST)) / (speeds.length - 1) }, isOn && isListed && value <= chosen && { backgroundColor: theme().button.specialBackground }]}
            />
          </Touchable>
        ))}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { paddingHorizontal: look.inset, paddingTop: look.inset, flexDirection: 'row', justifyContent: 'space-between' },
  present: { color: look.faint },
  bars: { paddingHorizontal: look.inset, paddingBottom: look.inset, flexDirection: 'row', gap: 6 },
  speed: { flex: 1, height: 48, justifyContent: 'flex-end' },
  bar: { borderRadius: 4, backgroundColor: look.line },
});

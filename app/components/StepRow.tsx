import { StyleSheet, View } from 'react-native';
import { Icon } from './Icon';
import { ListRow } from './ListRow';
import { look } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** A value between two arrows. */
export function StepRow({ name, value, onStep }: { name: string; value: string; onStep: (by: -1 | 1) => void }) {
  const arrow = (by: -1 | 1) => (
    <Touchable role="button" name={`${name} ${by < 0 ? '−' : '+'}`} onPress={() => onStep(by)} style={styles.arrow}>
      <Icon name={by < 0 ? 'KTLB_ICON_LEFT' : 'KTLB_ICON_RIGHT'} size={16} />
    </Touchable>
  );
  return (
    <ListRow
      title={name}
      right={<View style={styles.value}>{arrow(-1)}<Text numberOfLines={1} style={styles.text}>{value}</Text>{arrow(1)}</View>}
    />
  );
}

const styles = StyleSheet.create({
  value: { flexDirection: 'row', alignItems: 'center', marginRight: -look.inset },
  arrow: { width: look.touch, height: look.touch, alignItems: 'center', justifyContent: 'center' },
  text: { minWidth: 90, textAlign: 'center', color: look.faint },
});

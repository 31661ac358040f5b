import { StyleSheet } from 'react-native';
import { Icon } from './Icon';
import { look } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

interface CheckBoxProps {
  name: string;
  checked: boolean;
  onPress: () => void;
  /** Shows the name next to the box. */
  isLabelled?: boolean;
  disabled?: boolean;
}

export function CheckBox({ name, checked, onPress, isLabelled = false, disabled }: CheckBoxProps) {
  return (
    <Touchable role="checkbox" name={name} checked={checked} onPress={onPress} disabled={disabled} style={styles.box}>
      <CheckMark checked={checked} />
      {isLabelled && <Text style={styles.label}>{name}</Text>}
    </Touchable>
  );
}

/** The mark alone, for a row that is itself the check box. */
export function CheckMark({ checked }: { checked: boolean }) {
  return <Icon name={checked ? 'CHOOSE_ICON_PRE' : 'CHOOSE_ICON_NOR'} size={20} />;
}

const styles = StyleSheet.create({
  box: { minWidth: look.touch, minHeight: look.touch, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  label: { flexShrink: 1, fontSize: look.small + 1 },
});

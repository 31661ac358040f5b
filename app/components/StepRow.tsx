import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from './Icon';
import { ListRow } from './ListRow';
import { look } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

const HOLD_MS = 400;
const REPEAT_MS = 100;

interface StepRowProps {
  name: string;
  /** Undefined until it is known. */
  value?: string;
  disabled?: boolean;
  /** Tells whether the value can change in that direction. */
  canStep?: (by: -1 | 1) => boolean;
  onStep: (by: -1 | 1) => void;
}

/** A value between two arrows. Holding an arrow repeats its step. */
export function StepRow({ name, value, disabled = value === undefined, canStep = () => true, onStep }: StepRowProps) {
  const latest = useRef({ canStep, onStep });
  const held = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hasRepeated = useRef(false);
  useEffect(() => {
    latest.current = { canStep, onStep };
  });
  // An arrow that becomes disabled while pressed gets no release event.
  useEffect(() => () => clearTimeout(held.current), [disabled]);

  const hold = (by: -1 | 1, waitMs: number) => {
    clearTimeout(held.current);
    held.current = setTimeout(() => {
      if (!latest.current.canStep(by)) return;
      hasRepeated.current = true;
      latest.current.onStep(by);
      hold(by, REPEAT_MS);
    }, waitMs);
  };
  const arrow = (by: -1 | 1) => (
    <Touchable
      role="button"
      name={`${name} ${by < 0 ? '−' : '+'}`}
      disabled={disabled || !canStep(by)}
      onPressIn={() => {
        hasRepeated.current = false;
        hold(by, HOLD_MS);
      }}
      onPressOut={() => clearTimeout(held.current)}
      onPress={() => hasRepeated.current || onStep(by)}
      style={styles.arrow}
    >
      <Icon name={by < 0 ? 'KTLB_ICON_LEFT' : 'KTLB_ICON_RIGHT'} size={16} />
    </Touchable>
  );
  return (
    <ListRow
      title={name}
      right={<View style={styles.value}>{arrow(-1)}<Text numberOfLines={1} style={styles.text}>{value ?? '–'}</Text>{arrow(1)}</View>}
    />
  );
}

const styles = StyleSheet.create({
  value: { flexDirection: 'row', alignItems: 'center', marginRight: -look.inset },
  arrow: { width: look.touch, height: look.touch, alignItems: 'center', justifyContent: 'center' },
  text: { minWidth: 90, textAlign: 'center', color: look.faint },
});

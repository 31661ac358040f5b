import { useEffect, useRef } from 'react';
import { Platform, ScrollView, StyleSheet, View, type NativeScrollEvent, type NativeSyntheticEvent, type ViewStyle } from 'react-native';
import { look } from './look';
import { Text } from './Text';
import { arrowKeys } from './TouchArea';
import { Touchable } from './Touchable';

const ROW = 44;
/** Number of rows above and below the selected one. */
const AROUND = 2;
const REST_MS = 120;

/** Otherwise, browsers stop between two rows. */
const snapping = Platform.select({
  web: { wheel: { scrollSnapType: 'y mandatory' } as unknown as ViewStyle, row: { scrollSnapAlign: 'center' } as unknown as ViewStyle },
});

interface WheelProps {
  /** What is set: "Hours". */
  name: string;
  labels: readonly string[];
  /** Index of the selected label. */
  value: number;
  onChange: (value: number) => void;
}

/** With Tab, browsers would turn the wheel to each row in turn. Instead, the whole wheel gets the focus. */
const byTab = Platform.select({ web: -1 as const });

/** A picker wheel: a finger, a mouse wheel or an arrow key turns the wanted label to the middle. */
export function Wheel({ name, labels, value, onChange }: WheelProps) {
  const list = useRef<ScrollView>(null);
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);
  const position = useRef(-1);

  useEffect(() => {
    if (position.current === value) return;
    list.current?.scrollTo({ y: value * ROW, animated: position.current >= 0 });
    position.current = value;
  }, [value]);
  useEffect(() => () => clearTimeout(rest.current), []);

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const reached = Math.max(0, Math.min(labels.length - 1, Math.round(nativeEvent.contentOffset.y / ROW)));
    clearTimeout(rest.current);
    rest.current = setTimeout(() => {
      if (reached === position.current) return;
      position.current = reached;
      onChange(reached);
    }, REST_MS);
  };

  /** Also returns to the selected row if the wheel was turned but has not reported it yet. */
  const turnTo = (row: number) => {
    clearTimeout(rest.current);
    position.current = row;
    list.current?.scrollTo({ y: row * ROW, animated: true });
    onChange(row);
  };

  return (
    <View role="radiogroup" aria-label={name} style={styles.wheel}>
      <View style={styles.middle} pointerEvents="none" />
      <ScrollView
        ref={list}
        style={snapping?.wheel}
        contentOffset={{ x: 0, y: value * ROW }}
        contentContainerStyle={styles.content}
        showsVerticalScrollIndicator={false}
        snapToInterval={ROW}
        decelerationRate="fast"
        scrollEventThrottle={16}
        nestedScrollEnabled
        onScroll={onScroll}
        {...arrowKeys((right, up) => turnTo(Math.max(0, Math.min(labels.length - 1, position.current + right - up))))}
      >
        {labels.map((label, index) => (
          <Touchable
            key={label}
            role="radio"
            name={label}
            checked={index === value}
            tabIndex={byTab}
            onPress={() => turnTo(index)}
            style={[styles.row, snapping?.row]}
          >
            <Text numberOfLines={1} style={index === value ? styles.chosen : styles.label}>{label}</Text>
          </Touchable>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  wheel: { flex: 1, minWidth: 44, height: ROW * (2 * AROUND + 1) },
  middle: { position: 'absolute', left: 2, right: 2, top: ROW * AROUND, height: ROW, borderRadius: look.radius, backgroundColor: look.field },
  content: { paddingVertical: ROW * AROUND },
  row: { height: ROW, alignItems: 'center', justifyContent: 'center' },
  label: { fontSize: 17, color: look.faint },
  chosen: { fontSize: 20, fontWeight: '600' },
});

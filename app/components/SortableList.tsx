import { useRef, useState, type ReactNode } from 'react';
import { Animated, PanResponder, Platform, ScrollView, StyleSheet, View } from 'react-native';

export interface SortableListProps<Item> {
  items: Item[];
  keyOf: (item: Item) => string;
  nameOf: (item: Item) => string;
  /** Every row is as high, its gap included. */
  rowHeight: number;
  onMove: (from: number, to: number) => void;
  /** `handle` goes around the part of the row that the finger drags. */
  renderRow: (item: Item, isDragged: boolean) => ReactNode;
}

/** Rows that change places under the finger. A screen reader moves them with its own actions. */
export function SortableList<Item>({ items, keyOf, nameOf, rowHeight, onMove, renderRow }: SortableListProps<Item>) {
  const [dragged, setDragged] = useState<string>();
  return (
    <ScrollView scrollEnabled={dragged === undefined} contentContainerStyle={styles.content}>
      {items.map((item, index) => (
        <Row
          key={keyOf(item)}
          name={nameOf(item)}
          index={index}
          count={items.length}
          rowHeight={rowHeight}
          onMove={onMove}
          onDrag={isDragged => setDragged(isDragged ? keyOf(item) : undefined)}
        >
          {renderRow(item, dragged === keyOf(item))}
        </Row>
      ))}
    </ScrollView>
  );
}

interface RowProps {
  name: string;
  index: number;
  count: number;
  rowHeight: number;
  onMove: (from: number, to: number) => void;
  onDrag: (isDragged: boolean) => void;
  children: ReactNode;
}

function Row(props: RowProps) {
  const { name, index, count, rowHeight, onMove, children } = props;
  const latest = useRef(props);
  latest.current = props;
  const [offset] = useState(() => new Animated.Value(0));
  const [isLifted, setIsLifted] = useState(false);
  /** How far the row's own place has moved since the finger came down. */
  const passed = useRef(0);

  const [gestures] = useState(() => {
    const settle = () => {
      passed.current = 0;
      setIsLifted(false);
      latest.current.onDrag(false);
      Animated.timing(offset, { toValue: 0, duration: 120, useNativeDriver: Platform.OS !== 'web' }).start();
    };
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => {
        setIsLifted(true);
        latest.current.onDrag(true);
      },
      onPanResponderMove: (_, { dy }) => {
        const { index: at, count: all, rowHeight: height, onMove: move } = latest.current;
        const steps = Math.round((dy - passed.current) / height);
        const to = Math.min(Math.max(at + steps, 0), all - 1);
        if (to !== at) {
          passed.current += (to - at) * height;
          move(at, to);
        }
        offset.setValue(dy - passed.current);
      },
      onPanResponderRelease: settle,
      onPanResponderTerminate: settle,
    });
  });

  return (
    <Animated.View
      {...gestures.panHandlers}
      role="listitem"
      aria-label={name}
      accessibilityActions={[{ name: 'decrement' }, { name: 'increment' }]}
      onAccessibilityAction={({ nativeEvent }) => {
        const to = index + (nativeEvent.actionName === 'increment' ? 1 : -1);
        if (to >= 0 && to < count) onMove(index, to);
      }}
      style={[{ height: rowHeight, transform: [{ translateY: offset }] }, styles.row, isLifted && styles.lifted]}
    >
      <View>{children}</View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  content: { paddingBottom: 10 },
  row: Platform.select({ web: { touchAction: 'none', cursor: 'grab', userSelect: 'none' } as object, default: {} }),
  lifted: { zIndex: 1, opacity: 0.85 },
});

import { useEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, PanResponder, Platform, ScrollView, StyleSheet, View } from 'react-native';
import { moveTo } from '../core/animation';
import { AppSizes } from '../core/size';
import { SORT_ROW_HEIGHT } from './SortRow';

interface SortableListProps<Item> {
  items: Item[];
  keyOf: (item: Item) => string;
  nameOf: (item: Item) => string;
  onMove: (from: number, to: number) => void;
  /** The end of the row is its drag handle. Elsewhere, the finger scrolls the list. */
  renderRow: (item: Item, isLifted: boolean) => ReactNode;
}

/** When the finger is this near to an edge, the list scrolls. */
const EDGE = 60;
const EDGE_STEP = 8;
const FRAME_MS = 16;
const BELOW = 10;

/** Number of rows rendered above and below the visible ones; also the step in which they are replaced. */
const ROWS_AT_ONCE = 10;

/** The list's position in the window, and its scroll offset. */
class Viewport {
  scrollY = 0;
  top = 0;
  height = 0;
  readonly frame = { current: null as View | null };
  readonly list = { current: null as ScrollView | null };

  measure(): void {
    this.frame.current?.measure((_x, _y, _width, height, _pageX, top) => Object.assign(this, { top, height }));
  }

  /** Scrolls on while the finger rests near an edge. */
  pull(fingerY: number, contentHeight: number): void {
    const isUp = fingerY < this.top + EDGE;
    const isDown = fingerY > this.top + this.height - EDGE;
    if (!this.height || isUp === isDown) return;
    const last = Math.max(contentHeight - this.height, 0);
    this.scrollY = Math.min(Math.max(this.scrollY + (isUp ? -EDGE_STEP : EDGE_STEP), 0), last);
    this.list.current?.scrollTo({ y: this.scrollY, animated: false });
  }
}

/** Rows that can be reordered by dragging. Renders only the rows around the visible ones, so there may be any number. Screen readers move rows with actions of their own. */
export function SortableList<Item>({ items, keyOf, nameOf, onMove, renderRow }: SortableListProps<Item>) {
  const [viewport] = useState(() => new Viewport());
  const [top, setTop] = useState(0);
  const first = Math.max(top - ROWS_AT_ONCE, 0);
  const last = top + Math.ceil(AppSizes.screen.height / SORT_ROW_HEIGHT) + 2 * ROWS_AT_ONCE;
  return (
    <View ref={viewport.frame} role="list" style={styles.frame}>
      <ScrollView
        ref={viewport.list}
        scrollEventThrottle={FRAME_MS}
        onScroll={({ nativeEvent }) => {
          viewport.scrollY = nativeEvent.contentOffset.y;
          setTop(ROWS_AT_ONCE * Math.max(Math.floor(viewport.scrollY / SORT_ROW_HEIGHT / ROWS_AT_ONCE), 0));
        }}
        contentContainerStyle={{ height: items.length * SORT_ROW_HEIGHT + BELOW, paddingTop: first * SORT_ROW_HEIGHT }}
      >
        {items.slice(first, last).map((item, index) => (
          <Row key={keyOf(item)} name={nameOf(item)} index={first + index} count={items.length} onMove={onMove} viewport={viewport}>
            {isLifted => renderRow(item, isLifted)}
          </Row>
        ))}
      </ScrollView>
    </View>
  );
}

interface RowProps {
  name: string;
  index: number;
  count: number;
  onMove: (from: number, to: number) => void;
  viewport: Viewport;
  children: (isLifted: boolean) => ReactNode;
}

function Row(props: RowProps) {
  const { name, index, count, onMove, viewport, children } = props;
  const latest = useRef(props);
  const [offset] = useState(() => new Animated.Value(0));
  const [isLifted, setIsLifted] = useState(false);
  const pulling = useRef<ReturnType<typeof setInterval>>(undefined);

  useEffect(() => {
    latest.current = props;
  });
  useEffect(() => () => clearInterval(pulling.current), []);

  const [gestures] = useState(() => {
    /** `from` and `at` are indexes: the row's original one and its current one. */
    const finger = { dy: 0, y: 0, scrollY: 0, from: 0, at: 0 };
    const follow = () => {
      const { count: all, onMove: move } = latest.current;
      const distance = finger.dy + viewport.scrollY - finger.scrollY;
      const to = Math.min(Math.max(finger.from + Math.round(distance / SORT_ROW_HEIGHT), 0), all - 1);
      if (to !== finger.at) move(finger.at, to);
      finger.at = to;
      offset.setValue(distance - (to - finger.from) * SORT_ROW_HEIGHT);
    };
    const settle = () => {
      clearInterval(pulling.current);
      setIsLifted(false);
      moveTo(offset, 0, 120).start();
    };
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: (_, { y0 }) => {
        const { index: place } = latest.current;
        Object.assign(finger, { dy: 0, y: y0, scrollY: viewport.scrollY, from: place, at: place });
        viewport.measure();
        setIsLifted(true);
        clearInterval(pulling.current);
        pulling.current = setInterval(() => {
          const { scrollY } = viewport;
          viewport.pull(finger.y, latest.current.count * SORT_ROW_HEIGHT);
          if (viewport.scrollY !== scrollY) follow();
        }, FRAME_MS);
      },
      onPanResponderMove: (_, { dy, moveY }) => {
        Object.assign(finger, { dy, y: moveY });
        follow();
      },
      onPanResponderRelease: settle,
      onPanResponderTerminate: settle,
    });
  });

  return (
    <Animated.View
      accessible
      role="listitem"
      aria-label={name}
      accessibilityActions={[{ name: 'decrement' }, { name: 'increment' }]}
      onAccessibilityAction={({ nativeEvent }) => {
        const to = index + (nativeEvent.actionName === 'increment' ? 1 : -1);
        if (to >= 0 && to < count) onMove(index, to);
      }}
      style={[{ height: SORT_ROW_HEIGHT, transform: [{ translateY: offset }] }, isLifted && styles.lifted]}
    >
      {children(isLifted)}
      <View {...gestures.panHandlers} testID="handle" style={styles.handle} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // Otherwise, dragging next to the handle would select text in a browser.
  frame: { flex: 1, ...Platform.select({ web: { userSelect: 'none' } as object }) },
  lifted: { zIndex: 1 },
  handle: {
    position: 'absolute', right: 0, top: 0, bottom: 0, width: 72,
    ...Platform.select({ web: { touchAction: 'none', cursor: 'grab' } as object }),
  },
});

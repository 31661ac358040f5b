import { useEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { Inert } from '../core/Inert';
import { AppSizes } from '../core/size';
import { CustomTabBar } from './CustomTabBar';
import { look, theme } from './look';

const REST_MS = 100;

interface TabViewProps {
  /** One name per page. */
  tabs: readonly string[];
  page: number;
  onPage: (page: number) => void;
  /** Renders a page. Once it was opened, it stays mounted behind the others. */
  children: (page: number) => ReactNode;
  /** Pages only change with a tap on their tab, not with a swipe. */
  isLocked?: boolean;
  /** Temporarily blocks both tabs and swipes. */
  disable?: boolean;
}

/** Pages side by side, with a tab bar above them. */
export function TabView({ tabs, page, onPage, children, isLocked = false, disable = false }: TabViewProps) {
  const pages = useRef<ScrollView>(null);
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  const [scrollValue] = useState(() => new Animated.Value(page));
  const [opened, setOpened] = useState<ReadonlySet<number>>(new Set([page]));
  if (!opened.has(page)) setOpened(new Set([...opened, page]));

  const isPlaced = useRef(false);
  useEffect(() => {
    if (!width) return;
    pages.current?.scrollTo({ x: page * width, animated: isPlaced.current });
    isPlaced.current = true;
  }, [page, width]);
  useEffect(() => () => clearTimeout(rest.current), []);

  const { common } = theme().text;
  return (
    <View style={styles.fill}>
      <CustomTabBar
        tabs={tabs}
        activeTab={page}
        goToPage={onPage}
        scrollValue={scrollValue}
        disable={disable}
        backgroundColor={theme().button.commonBackground}
        activeTextColor={common}
        inactiveTextColor={common}
        underlineWidth={70}
        style={styles.bar}
        tabStyle={styles.tabSpace}
        textStyle={styles.tab}
      />
      <ScrollView
        ref={pages}
        horizontal
        pagingEnabled
        keyboardShouldPersistTaps="handled"
        scrollEnabled={!isLocked && !disable}
        showsHorizontalScrollIndicator={false}
        bounces={false}
        scrollEventThrottle={16}
        style={styles.fill}
        contentContainerStyle={styles.pages}
        onLayout={({ nativeEvent: { layout: { width, height } } }) => {
          // On a hidden tab it has no size.
          if (width) setSize({ width, height });
        }}
        onScroll={({ nativeEvent }) => {
          if (!width) return;
          const position = nativeEvent.contentOffset.x / width;
          scrollValue.setValue(position);
          clearTimeout(rest.current);
          if (isLocked || disable) return;
          rest.current = setTimeout(() => {
            const reached = Math.round(position);
            if (reached !== page && reached < tabs.length) onPage(reached);
          }, REST_MS);
        }}
      >
        {tabs.map((name, index) => (width > 0 || index === page) && (
          <Inert key={`${name}_${index}`} when={index !== page} style={width ? { width, height } : styles.unmeasured}>
            {opened.has(index) && children(index)}
          </Inert>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  bar: { margin: look.gap, borderRadius: look.radius, borderWidth: 1, borderColor: look.edge },
  tab: { fontSize: look.text },
  // Lets four names fit side by side on the smallest phone.
  tabSpace: { paddingHorizontal: 11 },
  pages: { flexGrow: 1 },
  // Until the width is known: in a share of the row's width, the content would be squashed.
  unmeasured: { width: AppSizes.screen.width, height: '100%' },
});

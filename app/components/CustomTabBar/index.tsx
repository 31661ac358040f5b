import { useCallback, useEffect, useRef, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';
import { log } from '../../core/log';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { follow, type Span } from './follow';

interface CustomTabBarProps {
  tabs: readonly string[];
  activeTab?: number;
  goToPage?: (page: number) => void;
  /** Page position; fractional while the pages move. */
  scrollValue: Animated.Value;
  /** Ignores taps on tabs. */
  disable?: boolean;
  backgroundColor?: string;
  activeTextColor?: string;
  inactiveTextColor?: string;
  underlineWidth?: number;
  style?: StyleProp<ViewStyle>;
  tabStyle?: StyleProp<ViewStyle>;
  tabsContainerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  underlineStyle?: StyleProp<ViewStyle>;
}

const stay = () => {};

/** The tab bar of a `TabView`, with an underline that follows the swipe. */
export function CustomTabBar({
  tabs, activeTab = 1, goToPage = stay, scrollValue, disable = false, backgroundColor = '#ffffff', activeTextColor = 'black',
  inactiveTextColor = '#9BA3B6', underlineWidth = 20, style, tabStyle, tabsContainerStyle, textStyle, underlineStyle,
}: CustomTabBarProps) {
  const row = useRef<ScrollView>(null);
  const measures = useRef<{ tabs: Span[]; barWidth?: number; position: number }>({ tabs: [], position: activeTab });
  // Off screen until the tabs have been measured.
  const [underlineLeft] = useState(() => new Animated.Value(-underlineWidth));
  const count = tabs.length;

  const update = useCallback(() => {
    const { tabs: spans, barWidth, position } = measures.current;
    const motion = follow(position, Array.from({ length: count }, (_, index) => spans[index]), barWidth, underlineWidth);
    if (!motion) return;
    underlineLeft.setValue(motion.underlineLeft);
    row.current?.scrollTo({ x: motion.scrollX, animated: false });
  }, [count, underlineWidth, underlineLeft]);

  useEffect(() => {
    const listener = scrollValue.addListener(({ value }) => {
      measures.current.position = value;
      update();
    });
    return () => scrollValue.removeListener(listener);
  }, [scrollValue, update]);

  const names = JSON.stringify(tabs);
  const shownNames = useRef(names);
  useEffect(() => {
    if (shownNames.current === names) return;
    shownNames.current = names;
    goToPage(0);
  }, [names, goToPage]);

  return (
    <View
      style={[styles.bar, { backgroundColor }, style]}
      onLayout={({ nativeEvent }) => {
        measures.current.barWidth = nativeEvent.layout.width;
        update();
      }}
    >
      <ScrollView
        ref={row}
        horizontal
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        bounces={false}
        directionalLockEnabled
        scrollsToTop={false}
        contentContainerStyle={styles.content}
      >
        <View
          role="tablist"
          style={[styles.row, tabsContainerStyle]}
          onLayout={({ nativeEvent }) => log('CustomTabBar:width:', nativeEvent.layout.width)}
        >
          {tabs.map((name, index) => {
            const isActive = index === activeTab;
            return (
              <View
                key={`${name}_${index}`}
                style={styles.place}
                onLayout={({ nativeEvent: { layout } }) => {
                  measures.current.tabs[index] = { left: layout.x, width: layout.width };
                  update();
                }}
              >
                <Touchable role="tab" name={name} selected={isActive} onPress={() => !disable && goToPage(index)} style={[styles.tab, tabStyle]}>
                  <Text
                    numberOfLines={1}
                    style={[{ color: isActive ? activeTextColor : inactiveTextColor, fontWeight: isActive ? 'bold' : 'normal' }, textStyle]}
                  >
                    {name}
                  </Text>
                </Touchable>
              </View>
            );
          })}
          <Animated.View style={[styles.underline, { width: underlineWidth, left: underlineLeft }, underlineStyle]} />
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { height: 50 },
  content: { minWidth: '100%' },
  row: { flexGrow: 1, flexDirection: 'row' },
  // No gaps between the tabs, so that a tap next to a short name counts too.
  place: { flexGrow: 1 },
  tab: { height: 50, paddingHorizontal: 20, alignItems: 'center', justifyContent: 'center' },
  underline: { position: 'absolute', bottom: 0, height: 4, borderRadius: 2, backgroundColor: '#ffffff' },
});

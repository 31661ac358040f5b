import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import { Background } from '../../../components/Background';
import { Icon } from '../../../components/Icon';
import { theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { useInsets } from '../../../components/useInsets';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { RouteView } from '../../../core/RouteView';
import { screen } from '../../../core/Screen';
import { AppSizes } from '../../../core/size';
import { FollowUnits } from '../../../mesh/devices/useUnits';
import { isIos } from '../../../platform/os';
import { Main } from './Main';

/** Height and bottom inset of the tab bar. iPhones with a notch are known by their height. */
function tabBarSize(insetBottom: number): { height: number; paddingBottom: number } {
  if (isIos) return AppGlobals.IOS_PLUS.includes(AppSizes.screen.height) ? { height: 80, paddingBottom: 30 } : { height: 50, paddingBottom: 0 };
  return { height: 50 + insetBottom, paddingBottom: insetBottom };
}

function MainView({ screen: main, state }: { screen: Main; state: Main['state'] }) {
  const { background, text } = theme().bottomNavigationBar;
  const { bottom } = useInsets();
  const tabs = main.visibleTabs();
  const inFront = state.opened.find(page => page.toLowerCase() === state.selectedTab);
  // Pages that are opened in advance are rendered with low priority. Closed ones disappear immediately.
  const drawn = useDeferredValue(state.opened).filter(page => state.opened.includes(page));
  const opened = inFront && !drawn.includes(inFront) ? state.opened : drawn;
  return (
    <View style={styles.fill}>
      <View style={styles.fill}>
        <Background />
        {opened.map(page => {
          const isInFront = page === inFront;
          return (
            <View key={page} style={isInFront ? styles.fill : styles.behind}>
              <FollowUnits when={isInFront}><RouteView name={page} onFailure={page === 'Page1' ? undefined : () => main.close(page)} /></FollowUnits>
            </View>
          );
        })}
      </View>
      <View role="tablist" style={[styles.bar, { backgroundColor: background }, tabBarSize(bottom)]}>
        {tabs.map(({ number, title, icon, isSelected }) => (
          <Touchable
            key={number}
            role="tab"
            name={MessageCatalog.t(title)}
            selected={isSelected}
            onPress={() => main.press(number)}
            style={styles.tab}
          >
            <Icon name={icon} size={22} />
            <Text numberOfLines={1} style={[styles.title, { color: text }, isSelected && styles.selected]}>{MessageCatalog.t(title)}</Text>
          </Touchable>
        ))}
      </View>
    </View>
  );
}

export default screen(Main, MainView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  behind: { display: 'none' },
  bar: { flexDirection: 'row' },
  tab: { flex: 1, minWidth: 0, height: 50, alignItems: 'center', justifyContent: 'center', gap: 3 },
  title: { fontSize: 11, lineHeight: 15 },
  selected: { fontWeight: '600' },
});

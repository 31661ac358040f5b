import {
  DarkTheme, NavigationContainer, useIsFocused, useNavigation, useRoute,
  type NavigationAction, type ParamListBase, type Router, type StackNavigationState,
} from '@react-navigation/native';
import {
  createStackNavigator, type StackCardInterpolationProps, type StackCardInterpolatedStyle, type StackNavigationOptions, type StackNavigationProp,
} from '@react-navigation/stack';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { onBackKey } from '../platform/backKey';
import { keepFocus } from '../platform/focus';
import { easeOutQuartic, pageSlideMs } from './animation';
import { Inert } from './Inert';
import { navigation } from './navigation';
import { HasArrived, OverlayHost } from './Overlay';
import { routes, type RouteName } from './routes';
import { RouteView } from './RouteView';

type StackRouter<Action extends NavigationAction> = Router<StackNavigationState<ParamListBase>, Action>;

const Stack = createStackNavigator();

/** A getter, as the duration depends on the phone's current setting for reduced motion. */
const timing = { animation: 'timing', config: { get duration() { return pageSlideMs(); }, easing: easeOutQuartic } } as const;

/** A new screen comes in from the right, opaque after a hundredth of its way, and pushes the one before out to the left. */
export function slideOver({ current, next, layouts }: StackCardInterpolationProps): StackCardInterpolatedStyle {
  const { width } = layouts.screen;
  const entering = current.progress.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  const covered = next?.progress.interpolate({ inputRange: [0, 1], outputRange: [0, 10 - width] }) ?? 0;
  return {
    cardStyle: {
      transform: [{ translateX: Animated.add(entering, covered) }],
      opacity: current.progress.interpolate({ inputRange: [0, 0.01, 1], outputRange: [0, 1, 1] }),
    },
  };
}

/** The background shows for a moment while a screen loads. */
const theme = { ...DarkTheme, colors: { ...DarkTheme.colors, background: '#22272E' } };

const screenOptions: StackNavigationOptions = {
  // Keeps a long screen within the window in a browser, so that its own list scrolls and not the page.
  cardStyle: { flex: 1 },
  headerShown: false,
  // A swipe would close a screen without asking its `onBack`.
  gestureEnabled: false,
  animation: 'slide_from_right',
  transitionSpec: { open: timing, close: timing },
  cardStyleInterpolator: slideOver,
  cardOverlayEnabled: false,
  cardShadowEnabled: false,
};

/** True at once for the first screen, for all others when they have slid in. */
function useHasArrived(): boolean {
  const navigation = useNavigation<StackNavigationProp<ParamListBase>>();
  const { key } = useRoute();
  const [hasArrived, setHasArrived] = useState(() => navigation.getState().routes[0].key === key);
  useEffect(() => navigation.addListener('transitionEnd', ({ data }) => data.closing || setHasArrived(true)), [navigation]);
  return hasArrived;
}

/**
 * Makes a page inert as soon as another one opens above it. When that one closes, keyboard and screen reader focus return to
 * where they were.
 */
function Place({ children }: { children: ReactNode }) {
  const isInFront = useIsFocused();
  const hasArrived = useHasArrived();
  const goOn = useRef(() => {});
  useLayoutEffect(() => {
    if (!isInFront) return;
    goOn.current();
    return () => void (goOn.current = keepFocus());
  }, [isInFront]);
  return <HasArrived value={hasArrived}><Inert when={!isInFront} style={styles.place}>{children}</Inert></HasArrived>;
}

const screens = (Object.keys(routes) as RouteName[]).map(name => {
  const Route = () => <Place><RouteView name={name} /></Place>;
  return <Stack.Screen key={name} name={name} component={Route} />;
});

/** Ignores navigation to a screen that the app doesn't have. */
const stay = () => {};

const goBack = () => {
  if (!navigation.isReady() || !navigation.canGoBack()) return false;
  navigation.goBack();
  return true;
};

/**
 * Opening a screen that is already in the stack goes back to it. When `Main` opens, the screens that led to it (such as the log-in)
 * are removed from the stack, except the first one, so that they start anew next time.
 */
function returning<Action extends NavigationAction>(router: StackRouter<Action>): Partial<StackRouter<Action>> {
  return {
    getStateForAction(state, action, options) {
      const opened = action.type === 'NAVIGATE' && (action.payload as { name: string }).name;
      const isReturn = state.routes.some(({ name }) => name === opened);
      const next = router.getStateForAction(state, isReturn ? { ...action, payload: { ...action.payload, pop: true } } : action, options);
      if (opened !== 'Main' || !next || next.routes.length < 3) return next;
      const { routes: [start, ...others] } = next;
      return { ...next, index: 1, routes: [start, others[others.length - 1]] } as typeof next;
    },
  };
}

export function AppStackNavigator() {
  useEffect(() => onBackKey(goBack), []);
  return (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <StatusBar style="light" />
      <OverlayHost>
        <NavigationContainer ref={navigation} theme={theme} documentTitle={{ enabled: false }} onUnhandledAction={stay}>
          <Stack.Navigator initialRouteName="Welcome" screenOptions={screenOptions} UNSTABLE_router={returning}>
            {screens}
          </Stack.Navigator>
        </NavigationContainer>
      </OverlayHost>
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1 },
});

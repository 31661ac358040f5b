import {
  DarkTheme, NavigationContainer,
  type NavigationAction, type ParamListBase, type Router, type StackNavigationState,
} from '@react-navigation/native';
import {
  createStackNavigator, type StackCardInterpolationProps, type StackCardInterpolatedStyle, type StackNavigationOptions,
} from '@react-navigation/stack';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { Animated } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { onBackKey } from '../platform/backKey';
import { keepFocus } from '../platform/focus';
import { easeOutQuartic } from './animation';
import { navigation } from './navigation';
import { OverlayHost } from './Overlay';
import { routes, type RouteName } from './routes';
import { RouteView } from './RouteView';

type StackRouter<Action extends NavigationAction> = Router<StackNavigationState<ParamListBase>, Action>;

const Stack = createStackNavigator();

const timing = { animation: 'timing', config: { duration: 300, easing: easeOutQuartic } } as const;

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

/** Shows for a moment while a screen loads. */
const theme = { ...DarkTheme, colors: { ...DarkTheme.colors, background: '#22272E' } };

const screenOptions: StackNavigationOptions = {
  // Keeps a long screen within the window in a browser, so that its own list scrolls and not the page.
  cardStyle: { flex: 1 },
  headerShown: false,
  // A swipe would leave a screen without asking it.
  gestureEnabled: false,
  animation: 'slide_from_right',
  transitionSpec: { open: timing, close: timing },
  cardStyleInterpolator: slideOver,
  cardOverlayEnabled: false,
  cardShadowEnabled: false,
};

const screens = (Object.keys(routes) as RouteName[]).map(name => {
  const Route = () => <RouteView name={name} />;
  return <Stack.Screen key={name} name={name} component={Route} />;
});

/** Where keys and screen readers go on, on the pages that lie below. */
const left = new Map<string, () => void>();

const screenListeners = ({ route: { key } }: { route: { key: string } }) => ({
  blur: () => void left.set(key, keepFocus()),
  focus() {
    left.get(key)?.();
    left.delete(key);
  },
  beforeRemove: () => void left.delete(key),
});

/** A way to a screen that the app does not have. */
const stay = () => {};

const goBack = () => {
  if (!navigation.isReady() || !navigation.canGoBack()) return false;
  navigation.goBack();
  return true;
};

/** Opening a screen that already lies in the stack goes back to it. */
function returning<Action extends NavigationAction>(router: StackRouter<Action>): Partial<StackRouter<Action>> {
  return {
    getStateForAction(state, action, options) {
      const isReturn = action.type === 'NAVIGATE' && state.routes.some(({ name }) => name === (action.payload as { name: string }).name);
      return router.getStateForAction(state, isReturn ? { ...action, payload: { ...action.payload, pop: true } } : action, options);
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
          <Stack.Navigator initialRouteName="Welcome" screenOptions={screenOptions} screenListeners={screenListeners} UNSTABLE_router={returning}>
            {screens}
          </Stack.Navigator>
        </NavigationContainer>
      </OverlayHost>
    </SafeAreaProvider>
  );
}

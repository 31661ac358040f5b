import { createNavigationContainerRef, DarkTheme, NavigationContainer, type ParamListBase, type StackNavigationState } from '@react-navigation/native';
import {
  createStackNavigator, type StackCardInterpolationProps, type StackCardInterpolatedStyle, type StackNavigationOptions,
} from '@react-navigation/stack';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { Animated } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { onBackKey } from '../platform/backKey';
import { easeOutQuartic } from './animation';
import { OverlayHost } from './Overlay';
import { routes, type RouteName } from './routes';
import { RouteView } from './RouteView';

const Stack = createStackNavigator();
const navigation = createNavigationContainerRef();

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

const screenOptions: StackNavigationOptions = {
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

const goBack = () => {
  if (!navigation.isReady() || !navigation.canGoBack()) return false;
  navigation.goBack();
  return true;
};

type Router = Parameters<NonNullable<Parameters<typeof Stack.Navigator>[0]['UNSTABLE_router']>>[0];

/** Opening a screen that already lies in the stack goes back to it. */
const returning = (router: Router): Partial<Router> => ({
  getStateForAction(state: StackNavigationState<ParamListBase>, action, options) {
    const isNavigate = action.type === 'NAVIGATE';
    return router.getStateForAction(state, isNavigate ? { ...action, payload: { ...action.payload, pop: true } } : action, options);
  },
});

export function AppStackNavigator() {
  useEffect(() => onBackKey(goBack), []);
  return (
    <SafeAreaProvider>
      <StatusBar style="light" />
      <OverlayHost>
        <NavigationContainer ref={navigation} theme={DarkTheme} documentTitle={{ enabled: false }}>
          <Stack.Navigator initialRouteName="Welcome" screenOptions={screenOptions} UNSTABLE_router={returning}>
            {screens}
          </Stack.Navigator>
        </NavigationContainer>
      </OverlayHost>
    </SafeAreaProvider>
  );
}

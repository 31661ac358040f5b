import { useNavigation } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { Component, lazy, Suspense, useContext, useState, type ComponentType, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { background } from '../images/surfaces';
import { AppGlobals } from './AppGlobals';
import { toastShort } from './feedback';
import { logError } from './log';
import { MessageCatalog } from './MessageCatalog';
import { routes, type RouteName } from './routes';

const loaded = new Map<RouteName, ComponentType>();

function screenOf(name: RouteName): ComponentType {
  if (!loaded.has(name)) {
    const screen = routes[name]();
    loaded.set(name, screen instanceof Promise ? lazy(() => screen) : screen.default);
    // Opened later, it need not be waited for. Whoever waits for it hears of a failure; the next one tries again.
    if (screen instanceof Promise) screen.then(module => loaded.set(name, module.default), () => loaded.delete(name));
  }
  return loaded.get(name)!;
}

/** Gets a screen's code before somebody opens it. False when it doesn't come; the opening then tries again. */
export async function loadAhead(name: RouteName): Promise<boolean> {
  try {
    loaded.set(name, (await routes[name]()).default);
    return true;
  } catch {
    return false;
  }
}

interface GuardProps {
  name: RouteName;
  /** Another one from the opening on, when the screen was drawn ahead. */
  navigation: object;
  onFailure: () => void;
  children: ReactNode;
}

/** A screen that cannot be loaded or drawn closes and leaves the rest of the app alone. The next opening tries again. */
class Guard extends Component<GuardProps, { hasFailed: boolean; navigation?: object }> {
  override state = { hasFailed: false, navigation: undefined };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  static getDerivedStateFromProps({ navigation }: GuardProps, state: { navigation?: object }) {
    return navigation === state.navigation ? null : { navigation, hasFailed: false };
  }

  override componentDidCatch(error: unknown): void {
    logError(`screen ${this.props.name}`, error);
    loaded.delete(this.props.name);
    toastShort(MessageCatalog.t('toast29'));
    this.props.onFailure();
  }

  override render(): ReactNode {
    return this.state.hasFailed ? null : this.props.children;
  }
}

const [top, middle, bottom] = background.surface!.colours;
const ground = [top, middle, bottom] as const;

/** Looks like any page whose rows are still to come, so that nothing flashes while the screen's code loads. */
function Frame() {
  const insets = useContext(SafeAreaInsetsContext) ?? { top: 0 };
  return (
    <View style={styles.fill}>
      <View style={{ height: insets.top + 48, backgroundColor: AppGlobals.THEME_COLOR.topNavigationBar.background }} />
      <LinearGradient colors={ground} style={styles.fill} />
    </View>
  );
}

/** The screen of a route, loaded when it is first drawn. */
export function RouteView({ name }: { name: RouteName }) {
  const navigation = useNavigation();
  const [Loaded] = useState(() => screenOf(name));
  return (
    <Guard name={name} navigation={navigation} onFailure={() => navigation.canGoBack() && navigation.goBack()}>
      <Suspense fallback={<Frame />}>
        <Loaded />
      </Suspense>
    </Guard>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

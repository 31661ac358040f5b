import { useNavigation, useRoute } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { Component, useContext, useEffect, useLayoutEffect, useState, type ReactNode } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { setIcons } from '../images/icons.generated';
import { background } from '../images/surfaces';
import { Path, Svg } from '../platform/shapes';
import { AppGlobals } from './AppGlobals';
import { toastShort } from './feedback';
import { logError } from './log';
import { MessageCatalog } from './MessageCatalog';
import { routes, type RouteName, type ScreenModule } from './routes';

const loaded = new Map<RouteName, ScreenModule>();

/** Loads a screen's code before the screen is opened. Resolves with false on failure; opening the screen then tries again. */
export async function loadAhead(name: RouteName): Promise<boolean> {
  try {
    loaded.set(name, await routes[name]());
    return true;
  } catch {
    return false;
  }
}

interface GuardProps {
  name: RouteName;
  /** A preloaded screen gets another one when it is opened. */
  navigation: object;
  onFailure: () => void;
  children: ReactNode;
}

/** If a screen can't be loaded or rendered, only that screen closes. Opening it again retries. */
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

/** Most screens come sooner. */
const SLOW_MS = 500;

/**
 * Looks like any page without rows, so that nothing flashes while the screen's code loads.
 * On a slow network it shows a spinner, and a back button unless the screen is a tab.
 */
function Frame({ name }: { name: RouteName }) {
  const insets = useContext(SafeAreaInsetsContext) ?? { top: 0 };
  const navigation = useNavigation();
  const isPage = useRoute().name === name;
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsSlow(true), SLOW_MS);
    return () => clearTimeout(timer);
  }, []);
  const { topNavigationBar, text } = AppGlobals.THEME_COLOR;
  return (
    <View style={styles.fill}>
      <View style={{ height: insets.top + 48, paddingTop: insets.top, backgroundColor: topNavigationBar.background }}>
        {isSlow && isPage && navigation.canGoBack() && (
          <Pressable role="button" aria-label={MessageCatalog.t('back')} onPress={() => navigation.goBack()} style={styles.back}>
            <Svg width={24} height={24} viewBox="0 0 24 24" aria-hidden>
              <Path d={setIcons['chevron-left']} stroke={text.common} fill="none" strokeWidth={1.5} strokeLinecap="round" strokeLinejoin="round" />
            </Svg>
          </Pressable>
        )}
      </View>
      <LinearGradient colors={ground} style={[styles.fill, styles.middle]}>
        {isSlow && <ActivityIndicator color={text.common} aria-label={AppGlobals.LOADING_TIPS[0]} />}
      </LinearGradient>
    </View>
  );
}

/** Shows an empty page until the screen's code has loaded. `Suspense` would keep that page for at least 0.3 s. */
function Loaded({ name }: { name: RouteName }) {
  const [screen, setScreen] = useState(() => loaded.get(name) ?? routes[name]());
  useLayoutEffect(() => {
    if (!(screen instanceof Promise)) return void loaded.set(name, screen);
    // Thrown during rendering, so that the error reaches `Guard`.
    screen.then(setScreen, error => setScreen(() => {
      throw error;
    }));
  }, [name, screen]);
  return screen instanceof Promise ? <Frame name={name} /> : <screen.default />;
}

/** The screen of a route, loaded when it is first rendered. `onFailure` removes a screen that is only a part of a page. */
export function RouteView({ name, onFailure }: { name: RouteName; onFailure?: () => void }) {
  const navigation = useNavigation();
  return (
    <Guard name={name} navigation={navigation} onFailure={onFailure ?? (() => void (navigation.canGoBack() && navigation.goBack()))}>
      <Loaded name={name} />
    </Guard>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  middle: { justifyContent: 'center' },
  back: { width: 52, height: 48, alignItems: 'center', justifyContent: 'center' },
});

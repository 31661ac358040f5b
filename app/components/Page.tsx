import { useContext, useState, type ReactNode } from 'react';
import { KeyboardAvoidingView, Platform, RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { Close } from '../core/Screen';
import { Background } from './Background';
import { HelpButton, helpButtonSpace } from './HelpButton';
import { look } from './look';
import { NavBar, type NavBarProps } from './NavBar';
import { useInsets } from './useInsets';

interface PageProps extends NavBarProps {
  /** Makes the content scrollable. Not needed for a list, which scrolls by itself. */
  scrolls?: boolean;
  /** Enables pull to refresh. */
  onRefresh?: () => Promise<unknown>;
  /** Stays below the content, such as the `Button` for the page's main action. */
  foot?: ReactNode;
  /** Shows a help button; the content leaves room for it. */
  onHelp?: () => void;
  children: ReactNode;
}

/**
 * A whole screen: navigation bar, background of the theme, and content. The arrow closes the page, unless `onBack` is set.
 * Android shows its keyboard over the window, so the page ends above it. An iPhone scrolls the field into view by itself.
 */
export function Page({ scrolls = false, onRefresh, foot, onHelp, children, ...bar }: PageProps) {
  const { bottom } = useInsets();
  const close = useContext(Close);
  return (
    <View style={styles.fill}>
      <NavBar onBack={close} {...bar} />
      <KeyboardAvoidingView behavior="padding" enabled={Platform.OS === 'android'} style={styles.fill}>
        <Background />
        <View style={styles.fill}>
          {scrolls ? (
            <ScrollView
              style={styles.fill}
              contentContainerStyle={{ flexGrow: 1, paddingBottom: (foot ? 0 : bottom) + (onHelp ? helpButtonSpace : 20) }}
              keyboardShouldPersistTaps="handled"
              automaticallyAdjustKeyboardInsets
              refreshControl={onRefresh && <Refresh onRefresh={onRefresh} />}
            >
              {children}
            </ScrollView>
          ) : children}
          {onHelp && <HelpButton onPress={onHelp} />}
        </View>
        {foot && <View style={[styles.foot, { paddingBottom: Math.max(bottom, look.gap) }]}>{foot}</View>}
      </KeyboardAvoidingView>
    </View>
  );
}

function Refresh({ onRefresh, ...given }: { onRefresh: () => Promise<unknown> }) {
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = () => {
    setIsRefreshing(true);
    void onRefresh().finally(() => setIsRefreshing(false));
  };
  return <RefreshControl {...given} refreshing={isRefreshing} onRefresh={refresh} />;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  foot: { paddingHorizontal: look.gap, paddingTop: look.gap, borderTopWidth: 1, borderColor: look.edge },
});

import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Background } from './Background';
import { NavBar, type NavBarProps } from './NavBar';
import { useInsets } from './useInsets';

export interface PageProps extends NavBarProps {
  /** The content is longer than the screen; a list that scrolls by itself does without. */
  scrolls?: boolean;
  children: ReactNode;
}

/** A whole screen: navigation bar, the theme's background and the content on it. */
export function Page({ scrolls = false, children, ...bar }: PageProps) {
  const { bottom } = useInsets();
  return (
    <View style={styles.fill}>
      <NavBar {...bar} />
      <View style={styles.fill}>
        <Background />
        {scrolls ? (
          <ScrollView
            style={styles.fill}
            contentContainerStyle={{ flexGrow: 1, paddingBottom: bottom + 20 }}
            keyboardShouldPersistTaps="handled"
            automaticallyAdjustKeyboardInsets
          >
            {children}
          </ScrollView>
        ) : children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

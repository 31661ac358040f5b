import { useEffect, useState, useSyncExternalStore } from 'react';
import { ActivityIndicator, Animated, Keyboard, Pressable, StyleSheet, Text, View } from 'react-native';
import { moveTo } from './animation';
import { AppGlobals } from './AppGlobals';
import { hideToast } from './feedback';
import { fontFor } from './fontFor';
import { AppSizes } from './size';

const MOVE_MS = 220;
const ABOVE_FOOT = 96;

/** Animates from 0 to 1 after the component has mounted. */
function usePresence(): Animated.Value {
  const [presence] = useState(() => new Animated.Value(0));
  useEffect(() => {
    moveTo(presence, 1, MOVE_MS).start();
  }, [presence]);
  return presence;
}

const watchKeyboard = (changed: () => void) => {
  const watches = [Keyboard.addListener('keyboardDidShow', changed), Keyboard.addListener('keyboardDidHide', changed)];
  return () => watches.forEach(watch => watch.remove());
};

/** The keyboard covers the window, and stays open after a tap on a button, so messages are shown above it. */
function useToastPlace() {
  const covered = useSyncExternalStore(watchKeyboard, () => (Keyboard.isVisible() ? Keyboard.metrics()!.height : 0));
  return [styles.toastPlace, { bottom: ABOVE_FOOT + covered }];
}

/** Dims the whole app and blocks every touch, even while it fades in. */
export function BusyMask({ text }: { text: string }) {
  const { popupBackground, text: colour } = AppGlobals.THEME_COLOR;
  const presence = usePresence();
  return (
    <Animated.View style={[styles.mask, { opacity: presence }]} accessible role="progressbar" aria-label={text} aria-busy aria-live="polite">
      <View style={[styles.box, { backgroundColor: popupBackground }]}>
        <View style={[StyleSheet.absoluteFill, styles.lift]} />
        <ActivityIndicator aria-hidden size="small" color="#C2C9D1" />
        {!!text && <Text allowFontScaling={false} style={[styles.busyText, { color: colour.common }, fontFor(text)]}>{text}</Text>}
      </View>
    </Animated.View>
  );
}

/** Shown where the toast with the result will appear. */
export function WaitingSign() {
  const [text] = AppGlobals.LOADING_TIPS;
  return (
    <View style={useToastPlace()} pointerEvents="none">
      <View style={[styles.toast, styles.waiting]} accessible role="progressbar" aria-label={text} aria-live="polite">
        <ActivityIndicator aria-hidden size="small" color="#C2C9D1" />
        <Text allowFontScaling={false} style={[styles.toastText, fontFor(text)]}>{text}</Text>
      </View>
    </View>
  );
}

/** Rises into view; a tap sends it away early. */
export function Toast({ text }: { text: string }) {
  const presence = usePresence();
  const place = useToastPlace();
  if (!text) return null;
  return (
    <View style={place} pointerEvents="box-none">
      <Animated.View
        style={{ opacity: presence, transform: [{ translateY: presence.interpolate({ inputRange: [0, 1], outputRange: [16, 0] }) }] }}
      >
        <Pressable onPress={hideToast} style={styles.toast} role="alert" aria-live="polite" tabIndex={-1}>
          <Text allowFontScaling={false} style={[styles.toastText, fontFor(text)]}>{text}</Text>
        </Pressable>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  mask: {
    position: 'absolute', top: 0, bottom: 0, left: 0, right: 0,
    alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  // As wide as its text, with the background of a dialog.
  box: {
    maxWidth: AppSizes.screen.width - 50, minHeight: 56, paddingVertical: 16, paddingHorizontal: 22, borderRadius: 14, overflow: 'hidden',
    borderWidth: 1, borderColor: '#FFFFFF1F', flexDirection: 'row', alignItems: 'center', justifyContent: 'center',
  },
  lift: { backgroundColor: '#7C99C440' },
  busyText: { flexShrink: 1, marginLeft: 12, fontSize: 15, lineHeight: 21, textAlign: 'center' },
  toastPlace: { position: 'absolute', left: 24, right: 24, alignItems: 'center' },
  toast: {
    maxWidth: 360, minHeight: 44, paddingHorizontal: 18, paddingVertical: 11, borderRadius: 22, justifyContent: 'center',
    backgroundColor: '#3A3D42', boxShadow: '0 6px 20px rgba(0, 0, 0, 0.45)',
  },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  toastText: { color: '#FFFFFF', fontSize: 15, lineHeight: 21, textAlign: 'center' },
});

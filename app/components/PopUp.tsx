import { useEffect, useId, useRef, useState, type ReactNode } from 'react';
import { Animated, KeyboardAvoidingView, Platform, Pressable, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { moveTo } from '../core/animation';
import { Overlay } from '../core/Overlay';
import { onBackKey } from '../platform/backKey';
import { focusInto } from '../platform/focus';
import { look, theme } from './look';
import { isForAnother } from './Touchable';
import { useInsets } from './useInsets';

interface PopUpProps {
  name: string;
  place: 'centre' | 'bottom';
  /** Called by the back key. Without it, only the pop-up's own buttons close it. */
  onClose?: () => void;
  /** A tap outside closes the pop-up too. */
  closesOutside?: boolean;
  children: ReactNode;
}

/** Keeps long dialogs clear of the system bars, which would take the taps on their buttons. */
const clear = (bar: number) => Math.max(40, bar + look.gap);

/** Base of dialogs and sheets: dims the app and makes only its children accessible. */
export function PopUp(props: PopUpProps) {
  return (
    <Overlay>
      <OpenPopUp {...props} />
    </Overlay>
  );
}

function OpenPopUp({ name, place, onClose, closesOutside = false, children }: PopUpProps) {
  const [presence] = useState(() => new Animated.Value(0));
  const body = useRef<View>(null);
  const close = useRef(onClose);
  const outside = useId();
  const { top, bottom } = useInsets();

  useEffect(() => {
    close.current = onClose;
  });
  useEffect(() => {
    moveTo(presence, 1, 260).start();
    focusInto(body.current);
    return onBackKey(() => {
      close.current?.();
      return true;
    });
  }, [presence]);

  const isBottom = place === 'bottom';
  const translateY = presence.interpolate({ inputRange: [0, 1], outputRange: [isBottom ? 320 : 24, 0] });
  return (
    <>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: look.mask, opacity: presence }]}>
        <Pressable
          style={styles.fill}
          onPress={closesOutside ? event => isForAnother(outside, event) || onClose?.() : undefined}
          accessible={false}
          tabIndex={-1}
          aria-hidden
          testID="outside"
        />
      </Animated.View>
      {/** KeyboardAvoidingView sets its own bottom padding, so the distance to the edges belongs to a view inside it. */}
      <KeyboardAvoidingView behavior="padding" pointerEvents="box-none" style={styles.fill}>
        <View pointerEvents="box-none" style={[styles.fill, isBottom ? styles.bottom : [styles.centre, { paddingTop: clear(top), paddingBottom: clear(bottom) }]]}>
          <Animated.View style={[styles.body, { opacity: isBottom ? 1 : presence, transform: [{ translateY }] }]}>
            <View ref={body} role="dialog" aria-modal aria-label={name} style={[styles.body, styles.frame]}>
              {children}
            </View>
          </Animated.View>
        </View>
      </KeyboardAvoidingView>
    </>
  );
}

/** Background of a dialog or sheet: the theme's colour, slightly lighter, to set it off from the dimmed app. */
export function PopUpGround({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return (
    <View style={[styles.ground, { backgroundColor: theme().popupBackground }, style]}>
      <View style={[StyleSheet.absoluteFill, styles.lift]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centre: { justifyContent: 'center', paddingHorizontal: 25 },
  bottom: { justifyContent: 'flex-end', paddingTop: 60 },
  body: { flexShrink: 1, minHeight: 0 },
  ground: { flexShrink: 1, overflow: 'hidden', borderWidth: 1, borderColor: look.edge },
  lift: { backgroundColor: '#7C99C440' },
  frame: { ...Platform.select({ web: { outlineStyle: 'none' } as object }) },
});

import { useEffect, useEffectEvent, useRef, useState, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View, type RefreshControlProps } from 'react-native';

/** How far the finger has to pull the list down, in pixels. */
const PULL = 80;
/** From here on, a movement counts as vertical or horizontal. */
const SLACK = 10;

/** Pull to refresh, which browsers lack. The list is passed as the child. */
export default function RefreshControl({ refreshing, onRefresh, style, children }: RefreshControlProps & { children?: ReactNode }) {
  const area = useRef<View>(null);
  const [pulled, setPulled] = useState(0);
  const refresh = useEffectEvent(() => onRefresh?.());
  useEffect(() => {
    const element = area.current as unknown as HTMLElement;
    const list = element.firstElementChild!;
    let start: Pick<Touch, 'pageX' | 'pageY'> | undefined;
    let distance = 0;
    const pull = (by: number) => setPulled(distance = Math.min(Math.max(by, 0), PULL));
    const handlers: { [Type in 'touchstart' | 'touchmove' | 'touchend' | 'touchcancel']: (event: TouchEvent) => void } = {
      touchstart({ touches: { length, 0: { pageX, pageY } } }) {
        // A copy, as some browsers move the same object along with the finger.
        start = list.scrollTop <= 0 && length === 1 ? { pageX, pageY } : undefined;
      },
      touchmove({ touches: { 0: { pageX, pageY } }, defaultPrevented }) {
        if (!start) return;
        const [x, y] = [Math.abs(pageX - start.pageX), pageY - start.pageY];
        // The finger scrolls the list, or moves a slider or dial in it.
        if (defaultPrevented || (!distance && (y < -SLACK || (x > SLACK && x > y)))) start = undefined;
        pull(start && y > SLACK ? y - SLACK : 0);
      },
      touchend() {
        if (distance === PULL) refresh();
        pull(0);
      },
      touchcancel: () => pull(0),
    };
    const ending = new AbortController();
    for (const [type, handler] of Object.entries(handlers)) element.addEventListener(type, handler as EventListener, { passive: true, signal: ending.signal });
    return () => ending.abort();
  }, []);

  return (
    <View ref={area} style={style}>
      {children}
      {(refreshing || pulled > 0) && (
        <View pointerEvents="none" style={[styles.sign, !refreshing && { opacity: pulled / PULL }]}>
          <ActivityIndicator color="#fff" animating={refreshing} hidesWhenStopped={false} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { position: 'absolute', top: 12, alignSelf: 'center', padding: 8, borderRadius: 18, backgroundColor: '#0009' },
});

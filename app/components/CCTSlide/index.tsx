import { useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { events } from '../../core/events';
import { AppSizes } from '../../core/size';
import { PlainView } from '../../platform/plain';
import { cct2color } from '../CIE1931/CIE1931Util';
import { Icon, type IconName } from '../Icon';
import { look } from '../look';
import { Text } from '../Text';
import { arrowKeys, useFinger } from '../TouchArea';
import { fractionToValue, KORRANT_CCT_TABLE, type Scale } from './scale';
import { SlideMotion, type SlideSettings } from './SlideMotion';

interface CCTSlideProps extends Scale, Partial<Omit<SlideSettings, keyof Scale>> {
  /** Label for assistive technology and tests. */
  name: string;
  height?: number;
  thumbImage?: IconName;
  /** Drawn over the whole track. Without it, the track is a bar of two colours. */
  backgroundImage?: IconName;
  processHeight?: number;
  borderRadius?: number;
  minimumTrackTintColor?: string;
  maximumTrackTintColor?: string;
  thumbTintColor?: string;
  textColor?: string;
  /** Shows the value above the thumb, enlarged while the finger holds it. */
  showProcessText?: boolean;
  needShowKAfterText?: boolean;
  unitAfterText?: string;
  /** Factor and number of decimals for the displayed value. */
  showNumScale?: number;
  fractionDigits?: number;
  /** Shows positions 1 to 61 as a partner lamp's kelvin. */
  needShowTextByKorrantTxt?: boolean;
  /** The thumb stays within the track instead of overhanging its ends. */
  thumbInside?: boolean;
}

/** The app's horizontal slider. Reports the value while the finger moves, and once more on release. */
export function CCTSlide(props: CCTSlideProps) {
  const {
    name, height = 60, thumbImage, backgroundImage, processHeight = 15, borderRadius = 0, minimumTrackTintColor = '#81affa',
    maximumTrackTintColor = '#999999', thumbTintColor = '#808080', thumbInside = false, showProcessText = false,
  } = props;
  const settings: SlideSettings = { ...props, defaultValue: props.defaultValue ?? 0, width: props.width ?? AppSizes.screen.width, thumbSize: props.thumbSize ?? 20 };
  const { width, thumbSize, min, max, step } = settings;
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [motion] = useState(() => new SlideMotion(settings, redraw));
  const passed = useRef(props);

  // The slider's own re-renders pass the same props; only the owner passes new ones.
  useLayoutEffect(() => {
    if (passed.current === props) return;
    passed.current = props;
    motion.takeIn(settings);
  });
  useEffect(() => events.on('changeProcess', value => motion.jumpTo(value)), [motion]);
  useEffect(() => () => motion.end(), [motion]);

  const handlers = useFinger({
    takesTouch({ x }, inside) {
      motion.fix_X = x - inside.x;
      return motion.isClickLocation;
    },
    // A mostly vertical movement scrolls the surrounding list. The first few pixels don't count, as a finger trembles.
    takesMove: ({ dx, dy }) => Math.abs(dx) > Math.max(4, 2 * Math.abs(dy)),
    grant: ({ x }) => motion.grant(x),
    move: ({ x }) => motion.move(x),
    release: ({ x }) => motion.release(x),
  });

  const { process, isMove } = motion;
  const processWidth = width - thumbSize;
  const value = fractionToValue({ min, max, step, needMirrorMode: props.needMirrorMode }, process);
  const left = thumbInside ? process * (processWidth - thumbSize) + thumbSize / 2 : process * processWidth;
  const thumbColor = showProcessText && !thumbImage ? cct2color(value) : thumbTintColor;

  const adjust = (steps: number) => {
    const next = Math.min(Math.max(value + steps * step, Math.min(min, max)), Math.max(min, max));
    if (next !== value) props.onAfterChange2?.(next);
  };
  // A screen reader needs one gesture per step: a hundred would be too many.
  const stride = Math.max(1, Math.round(Math.abs(max - min) / step / 10));

  return (
    <View
      {...handlers}
      {...arrowKeys((right, up) => adjust((props.needMirrorMode ? -right : right) + up))}
      // Touch coordinates are relative to the view that was hit: that must be the slider, not one of its children.
      pointerEvents="box-only"
      accessible
      role="slider"
      aria-label={name}
      aria-valuemin={Math.min(min, max)}
      aria-valuemax={Math.max(min, max)}
      aria-valuenow={value}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) => adjust(nativeEvent.actionName === 'increment' ? stride : -stride)}
      style={[styles.widget, { width, height }]}
    >
      <PlainView style={[styles.track, { width: processWidth, height: processHeight, borderRadius, marginHorizontal: thumbSize / 2 }, !backgroundImage && { backgroundColor: maximumTrackTintColor }]}>
        {backgroundImage
          ? <Icon name={backgroundImage} width={processWidth} height={processHeight} />
          : <PlainView style={{ width: process * processWidth, backgroundColor: minimumTrackTintColor }} />}
      </PlainView>
      <PlainView style={[styles.thumb, { left, width: thumbSize, height: thumbSize, top: (height - thumbSize) / 2 }]}>
        {showProcessText && <ValueText {...props} value={value} isMove={isMove && !!thumbImage} />}
        {thumbImage ? <Icon name={thumbImage} size={thumbSize} /> : (
          <PlainView style={{ width: thumbSize, height: thumbSize, borderRadius: thumbSize / 2, backgroundColor: thumbColor }} />
        )}
      </PlainView>
    </View>
  );
}

function valueText({ showNumScale = 1, fractionDigits = 0, needShowTextByKorrantTxt }: Partial<CCTSlideProps>, value: number): string {
  const shown = needShowTextByKorrantTxt ? (KORRANT_CCT_TABLE[value] ?? value) : Math.trunc(value) * showNumScale;
  return shown === 0 ? '0' : shown.toFixed(fractionDigits);
}

function ValueText({ value, isMove, ...props }: CCTSlideProps & { value: number; isMove: boolean }) {
  const { textColor, needShowKAfterText, thumbImage, unitAfterText = 'K', showNumScale = 1 } = props;
  const text = valueText(props, value);
  if (isMove) {
    return (
      <PlainView style={styles.bubble}>
        <Text style={[styles.held, showNumScale < 1 && styles.longHeld]}>{text}</Text>
      </PlainView>
    );
  }
  const unit = needShowKAfterText ? (thumbImage ? 'K' : unitAfterText) : '';
  return <Text style={[styles.value, !thumbImage && styles.smallValue, textColor && { color: textColor }]}>{text + unit}</Text>;
}

const styles = StyleSheet.create({
  widget: {
    alignSelf: 'center', justifyContent: 'center',
    // The browser handles vertical scrolling, the slider horizontal movement.
    ...(Platform.OS === 'web' ? ({ touchAction: 'pan-y', cursor: 'pointer', userSelect: 'none' } as object) : {}),
  },
  track: { flexDirection: 'row', overflow: 'hidden' },
  thumb: { position: 'absolute' },
  // Wider than the thumb and centred on it, whatever the number of digits.
  value: { position: 'absolute', bottom: '100%', left: -30, right: -30, textAlign: 'center', marginBottom: 1 },
  smallValue: { fontSize: 12 },
  bubble: {
    position: 'absolute', bottom: '100%', alignSelf: 'center', left: -18, width: 56, height: 36, marginBottom: 14, borderRadius: look.radius,
    alignItems: 'center', justifyContent: 'center', backgroundColor: '#FFFFFF', boxShadow: '0 4px 14px rgba(0, 0, 0, 0.4)',
  },
  held: { color: look.onAccent, fontSize: 19, fontWeight: '600' },
  longHeld: { fontSize: 16 },
});

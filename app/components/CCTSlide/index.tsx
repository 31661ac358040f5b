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
  /** What it sets, for assistive technology and tests. */
  name: string;
  height?: number;
  thumbImage?: IconName;
  /** Drawn over the whole track; without it the track is a bar of two colours. */
  backgroundImage?: IconName;
  processHeight?: number;
  borderRadius?: number;
  minimumTrackTintColor?: string;
  maximumTrackTintColor?: string;
  thumbTintColor?: string;
  textColor?: string;
  /** Shows the value above the thumb, and larger under the finger. */
  showProcessText?: boolean;
  needShowKAfterText?: boolean;
  unitAfterText?: string;
  /** Factor and decimals of the written value. */
  showNumScale?: number;
  fractionDigits?: number;
  /** Writes positions 1..61 as a partner lamp's kelvin. */
  needShowTextByKorrantTxt?: boolean;
  /** The thumb stays within the track instead of overhanging its ends. */
  thumbInside?: boolean;
}

/** The app's horizontal slider: reports the value while the finger moves, and once more when it lifts. */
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

  // Its own redraws bring the same props; only the owner brings new ones.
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
    // A movement that goes more up or down than along scrolls the list around the slider. The first points tell neither: a finger trembles.
    takesMove: ({ dx, dy }) => Math.abs(dx) > Math.max(4, 2 * Math.abs(dy)),
    grant: ({ x }) => motion.grant(x),
    move: ({ x }) => motion.move(x),
    release: ({ x }) => motion.release(x),
  });

  const { process, isMove, processWidth } = motion;
  const value = fractionToValue({ min, max, step, needMirrorMode: props.needMirrorMode }, process);
  const left = thumbInside ? process * (processWidth - thumbSize) + thumbSize / 2 : process * processWidth;
  const thumbColor = showProcessText && !thumbImage ? cct2color(value) : thumbTintColor;

  const adjust = (steps: number) => {
    const next = Math.min(Math.max(value + steps * step, Math.min(min, max)), Math.max(min, max));
    if (next !== value) props.onAfterChange2?.(next);
  };
  // A screen reader sends each of them by a gesture of its own: a hundred would be too many.
  const stride = Math.max(1, Math.round(Math.abs(max - min) / step / 10));

  return (
    <View
      {...handlers}
      {...arrowKeys((right, up) => adjust((props.needMirrorMode ? -right : right) + up))}
      // A touch counts from the corner of what it hits: that must be the slider, and nothing drawn on it.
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
    // The browser scrolls up and down, the slider takes what goes along.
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

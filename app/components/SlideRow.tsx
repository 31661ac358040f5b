import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { AMBER } from '../images/lamps';
import { CCTSlide } from './CCTSlide';
import { Icon, type IconName } from './Icon';
import { shine } from './light';
import { look } from './look';
import { Text } from './Text';
import { TextField } from './TextField';
import { Touchable } from './Touchable';
import { useSliderWidth } from './useSliderWidth';

const strips = { temperature: 'CONTROL_OTC_ICON_STRIP', hue: 'CONTROL_RGB_ICON_STRIP' } as const;

/** The thumb has the colour of the selected white, with its kelvin above. */
const inOwnColour = { showProcessText: true, needShowKAfterText: true };

interface SlideRowProps {
  name: string;
  value: number;
  min: number;
  max: number;
  step?: number;
  of?: keyof typeof strips | 'level' | 'distance';
  /** Colour of the filled part, if the track has no picture. */
  colour?: string;
  icon?: IconName;
  /** Called while the finger moves. Without it, only the row itself is updated. */
  onMove?: (value: number) => void;
  /** Called on release, and for every value that is typed or stepped to. */
  onRelease: (value: number) => void;
  /** Called by the arrows, if they have another effect than the slider. */
  onStep?: (value: number) => void;
  /** After the typed value: "%", or an empty string. Without it, the value can't be typed. */
  unit?: string;
  /** The valid input, shown while typing. */
  hint?: string;
  /** The value as text, if its number says little. A function if only the row itself follows the finger. */
  text?: string | ((value: number) => string);
  /** Limits for the arrows, if they differ from the slider's range. */
  limits?: { min: number; max: number };
  /** The largest value is at the left end, and the left arrow steps towards it. */
  isMirrored?: boolean;
}

/** A value to drag, step or type, in a `Section`. */
export function SlideRow({
  name, value: known, min, max, step = 1, of = 'level', colour, icon, onMove, onRelease, onStep = onRelease, unit, hint, text: words, limits = { min, max }, isMirrored = false,
}: SlideRowProps) {
  const [moved, setMoved] = useState<number>();
  const value = moved ?? known;
  const text = typeof words === 'function' ? words(value) : words;
  const release = (to: number) => {
    setMoved(undefined);
    onRelease(to);
  };
  const width = useSliderWidth();
  const arrow = (icon: IconName, by: -1 | 1) => {
    const next = value + by * step;
    // A lamp may be outside its range, so steps back towards it stay possible.
    const isPossible = by < 0 ? next >= limits.min : next <= limits.max;
    return (
      <Touchable role="button" name={`${name} ${by < 0 ? '−' : '+'}`} disabled={!isPossible} onPress={() => onStep(Math.min(Math.max(next, limits.min), limits.max))} style={[styles.arrow, !isPossible && styles.atEnd]}>
        <Icon name={icon} size={20} />
      </Touchable>
    );
  };
  const [less, more] = of === 'level' ? (['CONTROL_BRIGH_ICON_DARK', 'CONTROL_BRIGH_ICON_BRIGHT'] as const) : (['CONTROL_OTC_ICON_LEFT', 'CONTROL_OTC_ICON_RIGHT'] as const);
  const arrows = [arrow(less, -1), arrow(more, 1)];
  if (isMirrored) arrows.reverse();
  return (
    <View style={styles.row}>
      {unit === undefined
        ? <View style={styles.head}>{icon && <Icon name={icon} />}<Text numberOfLines={2} style={styles.name}>{name}</Text><Text numberOfLines={1} style={styles.text}>{text ?? value}</Text></View>
        : <TypedValue name={name} value={value} min={min} max={max} unit={unit} hint={hint} text={text} onEnter={onRelease} />}
      <View style={styles.line}>
        {arrows[0]}
        <View style={{ width }}>
          <CCTSlide
            name={name} min={min} max={max} step={step} defaultValue={value} needMirrorMode={isMirrored} isAnsweredAtOnce={!onMove}
            width={width} height={look.touch} thumbSize={AppGlobals.THUMB_SIZE} processHeight={AppGlobals.SLIDER_HEIGHT} borderRadius={AppGlobals.SLIDER_BORDER_RADIUS}
            {...(isMirrored && of === 'temperature' ? inOwnColour : { thumbImage: 'CONTROL_BRIGH_ICON_BUTTON', ...(of !== 'distance' && of !== 'level' && !colour && { backgroundImage: strips[of] }) })}
            minimumTrackTintColor={colour ?? (of === 'level' ? shine(AMBER) : undefined)} onChange={to => (onMove ?? setMoved)(Math.trunc(to))} onAfterChange2={to => release(Math.trunc(to))}
          />
        </View>
        {arrows[1]}
      </View>
    </View>
  );
}

type TypedValueProps = Pick<SlideRowProps, 'name' | 'value' | 'min' | 'max' | 'unit' | 'hint'> & { text?: string; onEnter: (value: number) => void };

/** Empties on focus. Invalid input changes nothing, and the current value is shown again. */
function TypedValue({ name, value, min, max, unit, hint, text, onEnter }: TypedValueProps) {
  const [typed, setTyped] = useState<string>();
  const enter = () => {
    const entered = parseInt(typed ?? '', 10);
    setTyped(undefined);
    if (entered >= min && entered <= max) onEnter(entered);
  };
  return (
    <>
      <View style={styles.head}>
        <Text numberOfLines={2} style={styles.name}>{name}</Text>
        {!!text && <Text numberOfLines={1} style={styles.text}>{text}</Text>}
        <TextField
          name={`${name}, ${unit || hint}`} value={typed ?? String(value)} onChangeText={setTyped} keyboardType="number-pad" isInRow
          onFocus={() => setTyped('')} onBlur={enter} right={!!unit && <Text style={styles.unit}>{unit}</Text>} style={styles.field}
        />
      </View>
      {typed !== undefined && !!hint && <Text style={styles.hint}>{hint}</Text>}
    </>
  );
}

const styles = StyleSheet.create({
  row: { paddingTop: 6, paddingBottom: 4 },
  head: { minHeight: look.touch, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flex: 1, minWidth: 0 },
  text: { color: look.faint },
  field: { width: 92, backgroundColor: look.field, borderRadius: look.radius, paddingRight: 10 },
  unit: { width: 16, color: look.faint },
  hint: { paddingHorizontal: look.inset, fontSize: look.small, color: look.faint, textAlign: 'right' },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  arrow: { width: look.touch, height: look.touch, alignItems: 'center', justifyContent: 'center' },
  atEnd: { opacity: 0.4 },
});

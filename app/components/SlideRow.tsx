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

const strips = { temperature: 'CONTROL_OTC_ICON_STRIP', hue: 'CONTROL_RGB_ICON_STRIP' } as const;

/** The thumb shows the white that it stands for, and its kelvin above. */
const inOwnColour = { showProcessText: true, needShowKAfterText: true };

interface SlideRowProps {
  name: string;
  value: number;
  min: number;
  max: number;
  step?: number;
  of?: keyof typeof strips | 'level' | 'distance';
  /** Of the part that is filled, in place of a strip. */
  colour?: string;
  icon?: IconName;
  /** While the finger moves. Without it only the row follows. */
  onMove?: (value: number) => void;
  /** Where it lifted, and every value that is typed or stepped to. */
  onRelease: (value: number) => void;
  /** Behind the typed value: "%", or nothing. Without it nothing can be typed. */
  unit?: string;
  /** What may be typed, shown meanwhile. */
  hint?: string;
  /** The value in words, where its number says little. A function, where only the row follows the finger. */
  text?: string | ((value: number) => string);
  /** Whether the arrows may leave the slider's range, and how far. */
  limits?: { min: number; max: number };
  /** The largest value stands at the left end, and the left arrow leads to it. */
  isMirrored?: boolean;
}

/** A value to slide, to step and to type, among the rows of a `Section`. */
export function SlideRow({
  name, value: known, min, max, step = 1, of = 'level', colour, icon, onMove, onRelease, unit, hint, text: words, limits = { min, max }, isMirrored = false,
}: SlideRowProps) {
  const [moved, setMoved] = useState<number>();
  const value = moved ?? known;
  const text = typeof words === 'function' ? words(value) : words;
  const release = (to: number) => {
    setMoved(undefined);
    onRelease(to);
  };
  const width = AppGlobals.SLIDER_WIDTH;
  const arrow = (icon: IconName, by: -1 | 1) => {
    const next = value + by * step;
    // A lamp may stand beyond its range: the way back is open.
    const isPossible = by < 0 ? next >= limits.min : next <= limits.max;
    return (
      <Touchable role="button" name={`${name} ${by < 0 ? '−' : '+'}`} disabled={!isPossible} onPress={() => onRelease(Math.min(Math.max(next, limits.min), limits.max))} style={[styles.arrow, !isPossible && styles.atEnd]}>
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

/** Empty while it is typed into. What is no value of the range changes nothing, and the present one stands there again. */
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

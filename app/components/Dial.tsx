import { useRef, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { angleOf, pointOn, valueAfter, valueAt, type DialScale } from './dialScale';
import { look, theme } from './look';
import { Text } from './Text';
import { TouchArea, type Point } from './TouchArea';

interface DialHandle {
  /** What the handle sets: "Heating". */
  name: string;
  value: number;
  /** The value as text, for assistive technology. */
  text: string;
  /** Replaces the round knob. */
  icon?: ReactNode;
  /** Clamps a requested value to the range of this handle. */
  keep?: (value: number) => number;
}

interface DialProps extends DialScale {
  handles: readonly DialHandle[];
  onMove: (value: number, handle: number) => void;
  onRelease: (value: number, handle: number) => void;
  /** Large text in the middle. */
  value?: string;
  /** Text below `value`. */
  note?: string;
  /** Replaces `value` and `note`. */
  centre?: ReactNode;
  /** Drawn once, under the arc: hours or marks. */
  face?: ReactNode;
  /** `face` already shows the arc. */
  isArcDrawn?: boolean;
  size?: number;
  /** Colour of the arc up to the handle. */
  colour?: string;
  disabled?: boolean;
}

const KNOB = 30;
const WIDTH = 14;
/** Touch radius of a handle. Touches elsewhere scroll the page, so that nothing is changed by accident. */
const REACH = 30;

/** Radius of the arc in a dial of this size. */
export const radiusOf = (size: number): number => size / 2 - KNOB / 2 - 2;

/** A circular slider with one or more handles around a large value. */
export function Dial({ handles, onMove, onRelease, value, note, centre, face, isArcDrawn = false, size = 280, colour = theme().button.specialBackground, disabled = false, ...scale }: DialProps) {
  const [held, setHeld] = useState<number>();
  /** The last value that the finger asked for. */
  const asked = useRef<number>(undefined);
  const middle = size / 2;
  const radius = radiusOf(size);
  const fromMiddle = ({ x, y }: Point): Point => ({ x: (x * size - middle) / radius, y: (y * size - middle) / radius });
  const placeOf = (angle: number): Point => {
    const { x, y } = pointOn(angle);
    return { x: middle + radius * x, y: middle + radius * y };
  };
  const gap = scale.gap ?? 0;

  const distances = (point: Point): number[] => handles.map(handle => {
    const { x, y } = pointOn(angleOf(scale, handle.value));
    return Math.hypot(point.x - x, point.y - y);
  });
  const nearest = (point: Point): number => {
    const all = distances(point);
    return all.indexOf(Math.min(...all));
  };
  const valueOf = (point: Point, handle: number): number => {
    const wanted = asked.current === undefined ? valueAt(scale, point) : valueAfter(scale, asked.current, point);
    asked.current = wanted;
    return handles[handle].keep?.(wanted) ?? wanted;
  };
  const move = (place: Point) => {
    const point = fromMiddle(place);
    const handle = held ?? nearest(point);
    if (held === undefined) setHeld(handle);
    onMove(valueOf(point, handle), handle);
  };
  const release = (place: Point) => {
    const point = fromMiddle(place);
    const handle = held ?? nearest(point);
    const last = valueOf(point, handle);
    setHeld(undefined);
    asked.current = undefined;
    onRelease(last, handle);
  };
  const step = (right: number, up: number) => {
    const { value: now, keep } = handles[0];
    const wanted = Math.min(Math.max(now + (right + up) * (scale.step ?? 1), scale.min), scale.max);
    onRelease(keep?.(wanted) ?? wanted, 0);
  };

  const angles = handles.map(handle => angleOf(scale, handle.value));
  const [from, to] = angles.length === 2 ? [Math.min(...angles), Math.max(...angles)] : [gap / 2, angles[0] ?? gap / 2];
  return (
    <TouchArea
      name={handles.map(({ name }) => name).join(', ')}
      value={handles.map(({ text }) => text).join(', ')}
      disabled={disabled}
      covers={place => {
        const point = fromMiddle(place);
        return Math.min(...distances(point)) * radius <= REACH;
      }}
      onMove={move}
      onRelease={release}
      onStep={step}
      style={{ width: size, height: size, alignSelf: 'center' }}
    >
      {face}
      {!isArcDrawn && <Svg width={size} height={size} style={StyleSheet.absoluteFill} aria-hidden>
        <Arc from={gap / 2} to={360 - gap / 2} radius={radius} placeOf={placeOf} colour={look.field} />
        {handles.length <= 2 && to > from && <Arc from={from} to={to} radius={radius} placeOf={placeOf} colour={colour} />}
      </Svg>}
      <View pointerEvents="none" style={styles.centre}>
        {centre ?? (
          <>
            {!!value && <Text style={styles.value}>{value}</Text>}
            {!!note && <Text style={styles.note}>{note}</Text>}
          </>
        )}
      </View>
      {handles.map(({ name, icon }, index) => {
        const { x, y } = placeOf(angles[index]);
        return (
          <View key={name} pointerEvents="none" style={[styles.knob, !icon && styles.round, { transform: [{ translateX: x - KNOB / 2 }, { translateY: y - KNOB / 2 }, { scale: held === index ? 1.15 : 1 }] }]}>
            {icon}
          </View>
        );
      })}
    </TouchArea>
  );
}

interface ArcProps {
  from: number;
  to: number;
  radius: number;
  placeOf: (angle: number) => Point;
  colour: string;
}

function Arc({ from, to, radius, placeOf, colour }: ArcProps) {
  if (to - from >= 360) {
    const { x, y } = placeOf(0);
    return <Circle cx={x} cy={y - radius} r={radius} stroke={colour} strokeWidth={WIDTH} fill="none" />;
  }
  const [start, end] = [placeOf(from), placeOf(to)];
  const isLong = to - from > 180 ? 1 : 0;
  return <Path d={`M ${start.x} ${start.y} A ${radius} ${radius} 0 ${isLong} 1 ${end.x} ${end.y}`} stroke={colour} strokeWidth={WIDTH} strokeLinecap="round" fill="none" />;
}

const styles = StyleSheet.create({
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 4 },
  value: { fontSize: 44, fontWeight: '300' },
  note: { color: look.faint },
  knob: { position: 'absolute', left: 0, top: 0, width: KNOB, height: KNOB, alignItems: 'center', justifyContent: 'center' },
  round: { borderRadius: KNOB / 2, backgroundColor: '#FFFFFF', boxShadow: '0 1px 4px rgba(0, 0, 0, 0.5)' },
});

import { memo, useState } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import Svg, { Line, Path, Rect } from 'react-native-svg';
import { look, theme } from './look';
import { Text } from './Text';
import { TouchArea, type Point } from './TouchArea';

const DAY = 24 * 60;
const HEIGHT = 220;
const FOOT = 24;
const HOURS = [0, 6, 12, 18, 24];
const KNOB = 22;
const REACH = 36;

export interface DayPoint {
  /** After midnight. */
  minute: number;
  /** From 0 to 1. */
  share: number;
}

interface DayChartProps {
  name: string;
  /** In words, for assistive technology; the page lists the same values below. */
  value: string;
  points: readonly DayPoint[];
  /** A value that changes all the time, or one for each stretch of it. */
  kind?: 'curve' | 'bars';
  /** Without these two the chart only shows. Times snap to `stepMinutes`, and a point never passes its neighbours. */
  onMove?: (point: DayPoint, place: number) => void;
  onRelease?: (point: DayPoint, place: number) => void;
  stepMinutes?: number;
}

/** The day from left to right, the value from bottom to top, as wide as the page. */
export function DayChart({ name, value, points, kind = 'curve', onMove, onRelease, stepMinutes = 10 }: DayChartProps) {
  const [width, setWidth] = useState(0);
  const [held, setHeld] = useState<number>();
  const plot = HEIGHT - FOOT;
  const placeOf = ({ minute, share }: DayPoint): Point => ({ x: (minute / DAY) * width, y: (1 - share) * plot });

  const nearest = ({ x, y }: Point): number => {
    const distances = points.map(point => {
      const at = placeOf(point);
      return Math.hypot(at.x - x * width, at.y - y * HEIGHT);
    });
    return distances.indexOf(Math.min(...distances));
  };
  const kept = ({ minute, share }: DayPoint, place: number): DayPoint => {
    const [after, before] = [points[place - 1]?.minute ?? -stepMinutes, points[place + 1]?.minute ?? DAY];
    return { minute: Math.min(Math.max(minute, after + stepMinutes), before - stepMinutes), share: Math.min(Math.max(share, 0), 1) };
  };
  const pointAt = ({ x, y }: Point, place: number): DayPoint =>
    kept({ minute: Math.round((x * DAY) / stepMinutes) * stepMinutes, share: 1 - (y * HEIGHT) / plot }, place);

  const drawing = width > 0 && (
    <>
      <Hours width={width} />
      <Svg width={width} height={plot} style={styles.plot} aria-hidden>
        {kind === 'bars'
          ? points.map((point, place) => {
            const { x, y } = placeOf(point);
            const end = ((points[place + 1]?.minute ?? DAY) / DAY) * width;
            return <Rect key={point.minute} x={x + 1} y={y} width={Math.max(end - x - 2, 1)} height={plot - y} rx={2} fill={theme().button.specialBackground} opacity={0.8} />;
          })
          : <Path d={curve(points.map(placeOf), width)} stroke={theme().button.specialBackground} strokeWidth={3} fill="none" strokeLinejoin="round" />}
      </Svg>
      {onRelease && points.map((point, place) => {
        const { x, y } = placeOf(point);
        return (
          <View
            key={place}
            pointerEvents="none"
            style={[styles.knob, { transform: [{ translateX: x - KNOB / 2 }, { translateY: y - KNOB / 2 }, { scale: held === place ? 1.2 : 1 }] }]}
          />
        );
      })}
    </>
  );
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => setWidth(layout.width);
  if (!onRelease) return <View accessible role="img" aria-label={`${name}, ${value}`} onLayout={onLayout} style={styles.chart}>{drawing}</View>;
  return (
    <View onLayout={onLayout} style={styles.chart}>
      <TouchArea
        name={name}
        value={value}
        covers={point => {
          const at = points[nearest(point)];
          if (!at) return false;
          const { x, y } = placeOf(at);
          return Math.hypot(x - point.x * width, y - point.y * HEIGHT) <= REACH;
        }}
        onMove={point => {
          const place = held ?? nearest(point);
          if (held === undefined) setHeld(place);
          onMove?.(pointAt(point, place), place);
        }}
        onRelease={point => {
          const place = held ?? nearest(point);
          setHeld(undefined);
          onRelease(pointAt(point, place), place);
        }}
        onStep={(right, up) => {
          const [first] = points;
          if (first) onRelease(kept({ minute: first.minute + right * stepMinutes, share: first.share + up / 100 }, 0), 0);
        }}
        style={styles.fill}
      >
        {drawing}
      </TouchArea>
    </View>
  );
}

/** The first and the last value hold to the ends of the day. */
function curve(places: readonly Point[], width: number): string {
  const [first] = places;
  const last = places.at(-1);
  if (!first || !last) return '';
  return [`M 0 ${first.y}`, ...places.map(({ x, y }) => `L ${x} ${y}`), `L ${width} ${last.y}`].join(' ');
}

/** Stays as it is while points move. */
const Hours = memo(function Hours({ width }: { width: number }) {
  const plot = HEIGHT - FOOT;
  return (
    <>
      <Svg width={width} height={plot} style={styles.plot} aria-hidden>
        {HOURS.slice(1, -1).map(hour => <Line key={hour} x1={(hour / 24) * width} x2={(hour / 24) * width} y1={0} y2={plot} stroke={look.line} strokeWidth={1} />)}
        <Line x1={0} x2={width} y1={plot - 0.5} y2={plot - 0.5} stroke={look.line} strokeWidth={1} />
      </Svg>
      {HOURS.map(hour => <Text key={hour} style={[styles.hour, { left: Math.min(Math.max((hour / 24) * width - 18, 0), width - 36) }]}>{`${String(hour).padStart(2, '0')}:00`}</Text>)}
    </>
  );
});

const styles = StyleSheet.create({
  chart: { height: HEIGHT, marginHorizontal: look.gap, marginTop: 20 },
  fill: { flex: 1 },
  plot: { position: 'absolute', left: 0, top: 0 },
  hour: { position: 'absolute', bottom: 0, width: 36, fontSize: 12, textAlign: 'center', color: look.faint },
  knob: { position: 'absolute', left: 0, top: 0, width: KNOB, height: KNOB, borderRadius: KNOB / 2, backgroundColor: '#FFFFFF', boxShadow: '0 1px 4px rgba(0, 0, 0, 0.5)' },
});

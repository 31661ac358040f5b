import { useId } from 'react';
import { Defs, G, LinearGradient, Rect, Stop, Text as SvgText, Line } from 'react-native-svg';
import { CIE1931_BOUNDS, xyz2RgbHex } from '../CIE1931/CIE1931Util';
import type { Point } from '../TouchArea';

const COLUMNS = 90;
const STOPS = 6;

/** A section of the CIE 1931 diagram, and its position on a drawing. */
interface ChartFrame {
  x: readonly [from: number, to: number];
  y: readonly [from: number, to: number];
  /** Position on the drawing, with y counted from the top. */
  placeOf(chromaticity: Point): Point;
}

/** All visible colours of the section. */
export function Chromaticities({ x: [left, right], y: [low, high], placeOf }: ChartFrame) {
  // Unique, as a browser takes the first gradient with an id, and finds none if that one is on a hidden page.
  const id = useId();
  const width = (right - left) / COLUMNS;
  const columns = Array.from({ length: COLUMNS }, (_, i) => {
    const x = left + (i + 0.5) * width;
    const [largest, smallest] = CIE1931_BOUNDS(x.toFixed(4)) ?? [0, 0];
    return { x, top: Math.min(largest, high), foot: Math.max(smallest ?? largest, low) };
  }).filter(({ top, foot }) => top > foot);
  return (
    <G>
      <Defs>
        {columns.map(({ x, top, foot }, i) => (
          <LinearGradient key={i} id={`${id}${i}`} x1="0" y1="0" x2="0" y2="1">
            {Array.from({ length: STOPS }, (_, stop) => (
              <Stop key={stop} offset={stop / (STOPS - 1)} stopColor={xyz2RgbHex(x, top + ((foot - top) * stop) / (STOPS - 1))} />
            ))}
          </LinearGradient>
        ))}
      </Defs>
      {columns.map(({ x, top, foot }, i) => {
        const [from, to] = [placeOf({ x: x - width / 2, y: top }), placeOf({ x: x + width / 2, y: foot })];
        // Each column overlaps the next one slightly, so that no line shows between them.
        return <Rect key={i} x={from.x} y={from.y} width={to.x - from.x + 0.5} height={to.y - from.y} fill={`url(#${id}${i})`} />;
      })}
    </G>
  );
}

interface AxesProps {
  colour: string;
  /** Where both axes begin. */
  origin: Point;
  /** End of the x axis at the right, and of the y axis at the top. */
  end: Point;
  /** Positions along each axis, with their labels. */
  ticksX: readonly [place: number, text: string][];
  ticksY: readonly [place: number, text: string][];
}

export function Axes({ colour, origin, end, ticksX, ticksY }: AxesProps) {
  const line = { stroke: colour, strokeWidth: 1 };
  const text = { fill: colour, fontSize: 8, textAnchor: 'middle' } as const;
  return (
    <G>
      <Line x1={origin.x} y1={origin.y} x2={end.x} y2={origin.y} {...line} />
      <Line x1={origin.x} y1={end.y} x2={origin.x} y2={origin.y} {...line} />
      {ticksX.map(([x, label]) => <G key={label}><Line x1={x} y1={origin.y - 2} x2={x} y2={origin.y + 1} {...line} /><SvgText {...text} x={x} y={origin.y + 10}>{label}</SvgText></G>)}
      {ticksY.map(([y, label]) => <G key={label}><Line x1={origin.x - 1} y1={y} x2={origin.x + 2} y2={y} {...line} /><SvgText {...text} x={origin.x - 10} y={y + 3}>{label}</SvgText></G>)}
      <SvgText {...text} fontSize={12} x={end.x + 12} y={origin.y + 4}>x</SvgText>
      <SvgText {...text} fontSize={12} x={origin.x} y={end.y - 6}>y</SvgText>
    </G>
  );
}

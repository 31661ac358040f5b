import { memo, useState } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Polyline } from 'react-native-svg';
import { blackBodyRow } from '../CIE1931/blackBody';
import {
  BLACK_BODY_ADJUST_X, BLACK_BODY_ADJUST_Y, BLACK_BODY_GET_X, BLACK_BODY_SCREEN_X, BLACK_BODY_SCREEN_Y, BLACK_BODY_STEP, BlackBody_XY_Line, cct2color, CCT_Match_Step,
  CCT_XY_TABLE,
} from '../CIE1931/CIE1931Util';
import { ColourChart } from '../ColourChart';
import { look } from '../look';
import { Text } from '../Text';
import type { Point } from '../TouchArea';
import { Axes, Chromaticities } from './Chromaticities';

const WIDTH = 280;
const HEIGHT = 210;
const LEFT = 20;
const TOP = 18;
const plot = { width: WIDTH - 50, height: HEIGHT - 33 };
const foot = TOP + plot.height;

const placeOf = ({ x, y }: Point): Point => ({
  x: LEFT + BLACK_BODY_SCREEN_X(x - BLACK_BODY_ADJUST_X, plot.width), y: foot - BLACK_BODY_SCREEN_Y(y - BLACK_BODY_ADJUST_Y, plot.height),
});

interface Range {
  min: number;
  max: number;
}

/** Colour temperature on the line above or below the finger, in steps of 10 K. Only x counts. */
function kelvinAt(x: number, { min, max }: Range): number {
  const { cct } = BlackBody_XY_Line(BLACK_BODY_GET_X(Math.min(Math.max(x - LEFT, 0), plot.width), plot.width));
  return Math.min(Math.max(cct, min), max);
}

interface BlackBodyChartProps extends Range {
  name: string;
  kelvin: number;
  /** Called once for each step of 50 K. */
  onMove: (kelvin: number) => void;
  onRelease: (kelvin: number) => void;
}

/** Picks a colour temperature on the black-body locus. */
export function BlackBodyChart({ name, kelvin, min, max, onMove, onRelease }: BlackBodyChartProps) {
  /** The value under the finger, finer than the reported steps. */
  const [held, setHeld] = useState<number>();
  const stepped = (value: number) => CCT_Match_Step(value, min, max);
  const now = held ?? stepped(kelvin);
  const { posX, posY } = blackBodyRow(now)!;
  return (
    <ColourChart
      name={name} value={`${now} K`} width={WIDTH} height={HEIGHT}
      marker={{ ...placeOf({ x: posX, y: posY }), colour: cct2color(now), size: 20 }}
      onMove={({ x }) => {
        const next = kelvinAt(x, { min, max });
        setHeld(next);
        if (held === undefined || stepped(next) !== stepped(held)) onMove(stepped(next));
      }}
      onRelease={({ x }) => {
        setHeld(undefined);
        onRelease(stepped(kelvinAt(x, { min, max })));
      }}
      onStep={(right, up) => onRelease(stepped(now + (up || -right) * BLACK_BODY_STEP))}
      drawing={<Locus />}
      label={<Text style={styles.label}>{`${now}K`}</Text>}
    />
  );
}

const share = (i: number) => (BLACK_BODY_ADJUST_X + 0.05 * i).toFixed(2);

/** Memoised, as only the marker moves during a drag. */
const Locus = memo(function Locus() {
  const line = CCT_XY_TABLE.filter((_, i) => i % 10 === 0).map(({ posX, posY }) => placeOf({ x: posX, y: posY })).map(({ x, y }) => `${x},${y}`).join(' ');
  return (
    <Svg width={WIDTH} height={HEIGHT} aria-hidden>
      <Chromaticities x={[BLACK_BODY_ADJUST_X, 0.6667]} y={[BLACK_BODY_ADJUST_Y, 0.5367]} placeOf={placeOf} />
      <Polyline points={line} fill="none" stroke="#FFFFFF" strokeWidth={2} />
      <Axes
        colour={look.faint} origin={{ x: LEFT, y: foot }} end={{ x: LEFT + plot.width, y: TOP }}
        ticksX={Array.from({ length: 9 }, (_, i): [number, string] => [LEFT + (i * plot.width) / 8, share(i)])}
        ticksY={Array.from({ length: 4 }, (_, i): [number, string] => [foot - ((i + 1) * plot.height) / 4, share(i + 1)])}
      />
    </Svg>
  );
});

const styles = StyleSheet.create({
  label: { position: 'absolute', left: -28, top: -32, width: 60, textAlign: 'center', fontSize: 12 },
});

import { memo, useState } from 'react';
import Svg, { Polygon } from 'react-native-svg';
import {
  BOUND_RIGHT_Y, CIE1931_B, CIE1931_BOUNDS, CIE1931_G, CIE1931_GET_X, CIE1931_GET_Y, CIE1931_R, hsl2rgb, isAtCIE1931, K_MAX_X, K_MAX_Y, K_MIN_X, K_MIN_Y, rgb2hsl,
  rgb2xyz, xyz2Rgb, xyz2RgbHex,
} from '../CIE1931/CIE1931Util';
import { ColourChart } from '../ColourChart';
import { look } from '../look';
import type { Point } from '../TouchArea';
import { Axes, Chromaticities } from './Chromaticities';

const WIDTH = 280;
const HEIGHT = 290;
const LEFT = 20;
const TOP = 18;
const plot = { width: Math.floor(((HEIGHT - 38) * 8) / 9), height: HEIGHT - 38 };
const foot = TOP + plot.height;

/** Shown until a colour is given. */
const D50 = { x: 0.34566918689481363, y: 0.3584961802231997 };

/** In mesh values. */
export type HslColour = ReturnType<typeof rgb2hsl>;

const placeOf = ({ x, y }: Point): Point => ({ x: LEFT + (x * plot.width) / 0.8, y: foot - (y * plot.height) / 0.9 });

const within = (value: number, least: number, most: number): number => Math.min(Math.max(value, least), most);

/** The visible colour nearest to a position. Outside the diagram, the one straight above or below. */
export function chromaticityAt(place: Point): Point {
  const x = within(CIE1931_GET_X(within(place.x - LEFT, 0, plot.width), plot.width), K_MIN_X, K_MAX_X);
  const y = within(CIE1931_GET_Y(within(foot - place.y, 0, plot.height), plot.height), K_MIN_Y, K_MAX_Y);
  if (isAtCIE1931(place.x, place.y, x, y)) return { x, y };
  const bounds = CIE1931_BOUNDS(x.toFixed(4)) ?? [];
  return { x, y: bounds.length === 2 ? bounds[y > BOUND_RIGHT_Y ? 0 : 1] : y };
}

/** Limits a colour to what a lamp can show: the triangle of its three primaries. */
function shown({ x, y }: Point): Point {
  const { r, g, b } = xyz2Rgb(x, y);
  return rgb2xyz(r, g, b);
}

interface CIE1931ChartProps {
  name: string;
  colour?: HslColour;
  onMove: (colour: HslColour) => void;
  onRelease: (colour: HslColour) => void;
}

const STEP = 0.01;

/** Picks a colour by its coordinates. */
export function CIE1931Chart({ name, colour, onMove, onRelease }: CIE1931ChartProps) {
  /** The position under the finger, until the owner passes the new colour. */
  const [held, setHeld] = useState<Point>();
  const rgb = colour && hsl2rgb(colour);
  const now = held ?? (rgb ? rgb2xyz(rgb.r, rgb.g, rgb.b) : D50);
  const colourAt = (place: Point): HslColour => {
    const { x, y } = chromaticityAt(place);
    return rgb2hsl(xyz2RgbHex(x, y));
  };
  return (
    <ColourChart
      name={name} value={`x ${now.x.toFixed(2)}, y ${now.y.toFixed(2)}`} width={WIDTH} height={HEIGHT}
      marker={{ ...placeOf(now), colour: xyz2RgbHex(now.x, now.y), size: 20 }}
      onMove={place => {
        setHeld(shown(chromaticityAt(place)));
        onMove(colourAt(place));
      }}
      onRelease={place => {
        setHeld(undefined);
        onRelease(colourAt(place));
      }}
      onStep={(right, up) => onRelease(colourAt(placeOf({ x: now.x + right * STEP, y: now.y + up * STEP })))}
      drawing={<Diagram />}
    />
  );
}

const tenths = (count: number, from: number, place: (tenth: number) => number) =>
  Array.from({ length: count }, (_, i): [number, string] => [place(from + i), ((from + i) / 10).toFixed(1)]);

/** Memoised, as only the marker moves during a drag. */
const Diagram = memo(function Diagram() {
  const corners = [CIE1931_R, CIE1931_G, CIE1931_B].map(placeOf).map(({ x, y }) => `${x},${y}`).join(' ');
  return (
    <Svg width={WIDTH} height={HEIGHT} aria-hidden>
      <Chromaticities x={[K_MIN_X, K_MAX_X]} y={[K_MIN_Y, K_MAX_Y]} placeOf={placeOf} />
      <Polygon points={corners} fill="none" stroke="#FFFFFF" strokeWidth={1} />
      <Axes
        colour={look.faint} origin={{ x: LEFT, y: foot }} end={{ x: LEFT + plot.width, y: TOP }}
        ticksX={tenths(9, 0, tenth => placeOf({ x: tenth / 10, y: 0 }).x)} ticksY={tenths(9, 1, tenth => placeOf({ x: 0, y: tenth / 10 }).y)}
      />
    </Svg>
  );
});

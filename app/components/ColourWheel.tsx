import { memo, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';
import { AppSizes } from '../core/size';
import { hsl2rgb, rgb2Hex } from './CIE1931/CIE1931Util';
import { Marker } from './Marker';
import { TouchArea, type Point } from './TouchArea';

/** Full hue and full saturation, as lamps count them. */
const FULL = 65535;
/** Small enough for a marker on the rim to stay within the panel on a narrow phone. */
const SIZE = Math.min(280, AppSizes.screen.width - 50);
const WEDGES = 120;
const STEP = FULL / 72;

interface HueAndSaturation {
  hue: number;
  saturation: number;
}

interface ColourWheelProps extends Partial<HueAndSaturation> {
  name: string;
  onChange: (colour: HueAndSaturation) => void;
  onRelease: (colour: HueAndSaturation) => void;
  size?: number;
  /** Without pale colours in its middle. */
  isHueOnly?: boolean;
}

/** The colour as the wheel shows it: paler towards the middle. */
export const hexOf = ({ hue, saturation }: HueAndSaturation): string => rgb2Hex(hsl2rgb({ h: hue, s: FULL, l: FULL - saturation / 2 }));

/** Hue runs around the wheel from its right end, saturation from the middle outwards. Beyond the rim, saturation stays full. */
export function colourAt({ x, y }: Point): HueAndSaturation {
  const [dx, dy] = [2 * x - 1, 1 - 2 * y];
  const turn = Math.atan2(dy, dx) / (2 * Math.PI);
  return { hue: Math.round((turn < 0 ? turn + 1 : turn) * FULL), saturation: Math.round(Math.min(Math.hypot(dx, dy), 1) * FULL) };
}

export function placeOf({ hue, saturation }: HueAndSaturation): Point {
  const [angle, reach] = [(hue / FULL) * 2 * Math.PI, saturation / FULL];
  return { x: (1 + reach * Math.cos(angle)) / 2, y: (1 - reach * Math.sin(angle)) / 2 };
}

/** Disabled until it has a colour. */
export function ColourWheel({ name, hue, saturation, onChange, onRelease, size = SIZE, isHueOnly = false }: ColourWheelProps) {
  const colour = hue === undefined || saturation === undefined ? undefined : { hue, saturation };
  const place = colour && placeOf(colour);
  const step = (right: number, up: number) => {
    if (!colour) return;
    onRelease({ hue: Math.round(colour.hue + right * STEP + FULL) % FULL, saturation: Math.round(Math.min(Math.max(colour.saturation + up * STEP, 0), FULL)) });
  };
  return (
    <View style={styles.place}>
      <TouchArea
        name={name}
        value={colour ? `${Math.round((colour.hue / FULL) * 360)}°, ${Math.round((colour.saturation / FULL) * 100)}%` : '–'}
        disabled={!colour}
        covers={({ x, y }) => Math.hypot(2 * x - 1, 2 * y - 1) <= 1.1}
        onMove={point => onChange(colourAt(point))}
        onRelease={point => onRelease(colourAt(point))}
        onStep={step}
        style={{ width: size, height: size }}
      >
        <Wheel size={size} isHueOnly={isHueOnly} />
        {place && <Marker x={place.x * size} y={place.y * size} colour={hexOf(colour!)} />}
      </TouchArea>
    </View>
  );
}

/** Memoised, as only the marker moves during a drag. */
const Wheel = memo(function Wheel({ size, isHueOnly }: { size: number; isHueOnly: boolean }) {
  // Unique, as a browser takes the first gradient with an id, and finds none if that one is on a hidden page.
  const pale = useId();
  const edge = (wedge: number) => {
    const angle = (wedge / WEDGES) * 2 * Math.PI;
    return `${100 + 100 * Math.cos(angle)} ${100 - 100 * Math.sin(angle)}`;
  };
  return (
    <Svg width={size} height={size} viewBox="0 0 200 200" aria-hidden>
      <Defs>
        <RadialGradient id={pale} cx="50%" cy="50%" r="50%">
          <Stop offset={0} stopColor="#FFFFFF" stopOpacity={1} />
          <Stop offset={1} stopColor="#FFFFFF" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      {Array.from({ length: WEDGES }, (_, wedge) => (
        // Each wedge overlaps the next one slightly, so that no line shows between them.
        <Path key={wedge} d={`M 100 100 L ${edge(wedge)} A 100 100 0 0 0 ${edge(wedge + 1.3)} Z`} fill={hexOf({ hue: ((wedge + 0.5) / WEDGES) * FULL, saturation: FULL })} />
      ))}
      {!isHueOnly && <Circle cx={100} cy={100} r={100} fill={`url(#${pale})`} />}
    </Svg>
  );
});

const styles = StyleSheet.create({
  place: { alignItems: 'center', paddingVertical: 20 },
});

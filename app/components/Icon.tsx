import { memo, useId } from 'react';
import Svg, { Defs, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import type { PictureName } from '../core/iconFiles';
import { setIcons } from '../images/icons.generated';
import type { Paint, Picture } from '../images/picture';
import { pictures } from '../images/pictures';
import { look, theme } from './look';

export type IconName = PictureName;

export interface IconProps {
  name: IconName;
  /** Height; the width follows the picture's proportions. */
  size?: number;
  /** For strips and grounds, which fill whatever room they are given. */
  width?: number;
  height?: number;
  /** In place of the theme's colours. Colours that belong to the picture stay, such as a lamp's light. */
  color?: string;
}

const GRID = [24, 24] as const;

/** A picture of the app by its name. It only accompanies a text or a named button, so assistive technology passes it over. */
export function Icon({ name, size = 24, height = size, width, color }: IconProps) {
  const picture = pictures[name];
  const [gridWidth, gridHeight] = picture.grid ?? GRID;
  const { text, button } = theme();
  return (
    <Drawing
      picture={picture}
      width={width ?? (height * gridWidth) / gridHeight}
      height={height}
      line={color ?? text.common}
      accent={color ?? button.specialBackground}
      warn={color ?? text.warn}
    />
  );
}

interface DrawingProps extends Record<'line' | 'accent' | 'warn', string> {
  picture: Picture;
  width: number;
  height: number;
}

/** Long lists redraw often and their pictures seldom change. */
const Drawing = memo(function Drawing({ picture, width, height, line, accent, warn }: DrawingProps) {
  if (picture.surface) return <Surface {...picture.surface} width={width} height={height} />;

  const [gridWidth, gridHeight] = picture.grid ?? GRID;
  // Lines grow slower than the picture: neither thread-like in a small one nor clumsy in a large one.
  const weight = (0.32 * Math.sqrt(height) * gridHeight) / height;
  const colour = (paint: Paint | undefined) => {
    if (!paint) return 'none';
    return paint === 'line' || paint === 'quiet' ? line : paint === 'accent' ? accent : paint === 'warn' ? warn : paint === 'ground' ? look.onAccent : paint;
  };
  return (
    <Svg width={width} height={height} viewBox={`0 0 ${gridWidth} ${gridHeight}`} aria-hidden>
      {picture.layers.map(({ icon, path, stroke, fill, weight: factor = 1, opacity, at }, index) => (
        <Path
          key={index}
          d={icon ? setIcons[icon] : path}
          stroke={colour(stroke)}
          fill={colour(fill)}
          strokeWidth={weight * factor}
          strokeLinecap="round"
          strokeLinejoin="round"
          opacity={opacity ?? (stroke === 'quiet' ? 0.6 : 1)}
          transform={at && `translate(${at.x} ${at.y}) scale(${at.scale})`}
        />
      ))}
    </Svg>
  );
});

function Surface({ colours, isRound, isDown, width, height }: NonNullable<Picture['surface']> & { width: number; height: number }) {
  const id = useId();
  return (
    <Svg width={width} height={height} aria-hidden>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2={isDown ? 0 : 1} y2={isDown ? 1 : 0}>
          {colours.map((colour, index) => <Stop key={index} offset={index / (colours.length - 1)} stopColor={colour} />)}
        </LinearGradient>
      </Defs>
      <Rect width={width} height={height} rx={isRound ? Math.min(width, height) / 2 : 0} fill={`url(#${id})`} />
    </Svg>
  );
}

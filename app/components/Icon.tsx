import { memo, useId, useState } from 'react';
import { Image } from 'react-native';
import type { PictureName } from '../core/iconFiles';
import { themeFile } from '../core/themeFile';
import { setIcons } from '../images/icons.generated';
import { AMBER } from '../images/lamps';
import type { Paint, Picture } from '../images/picture';
import { pictures } from '../images/pictures';
import { Defs, LinearGradient, Path, Rect, Stop, Svg } from '../platform/shapes';
import { shine } from './light';
import { look, theme } from './look';

export type IconName = PictureName;

interface IconProps {
  name: IconName;
  /** Height; the width follows the picture's proportions. */
  size?: number;
  /** For strips and grounds, which fill whatever room they are given. */
  width?: number;
  height?: number;
  /** In place of the theme's colours. Colours that belong to the picture stay, such as a lamp's light. */
  color?: string;
  /** Of a lit lamp. */
  light?: string;
}

const GRID = [24, 24] as const;

/** A picture of the app by its name. It only accompanies a text or a named button, so assistive technology passes it over. */
export function Icon({ name, size = 24, height = size, width, color, light = AMBER }: IconProps) {
  const picture = pictures[name];
  const [gridWidth, gridHeight] = picture.grid ?? GRID;
  const room = { width: width ?? (height * gridWidth) / gridHeight, height };

  const uri = themeFile(name);
  const [spoilt, setSpoilt] = useState<string>();
  if (uri && uri !== spoilt) {
    return <Image source={{ uri }} style={room} resizeMode={picture.layers.length ? 'contain' : 'stretch'} onError={() => setSpoilt(uri)} aria-hidden />;
  }

  const { text, button } = theme();
  return <Drawing picture={picture} {...room} line={color ?? text.common} accent={color ?? button.specialBackground} warn={color ?? text.warn} light={shine(light)} />;
}

type ThemePaints = Record<'line' | 'accent' | 'warn' | 'light', string>;

interface DrawingProps extends ThemePaints {
  picture: Picture;
  width: number;
  height: number;
}

/** Long lists redraw often and their pictures seldom change. */
const Drawing = memo(function Drawing({ picture, width, height, ...colours }: DrawingProps) {
  const { layers, surface } = picture;
  const [gridWidth, gridHeight] = layers.length ? (picture.grid ?? GRID) : [width, height];
  // Lines grow slower than the picture: neither thread-like in a small one nor clumsy in a large one.
  const weight = (0.32 * gridHeight) / Math.sqrt(height);
  return (
    <Svg width={width} height={height} viewBox={`0 0 ${gridWidth} ${gridHeight}`} strokeLinecap="round" strokeLinejoin="round" aria-hidden>
      {surface && <Surface {...surface} width={gridWidth} height={gridHeight} />}
      {layers.map(({ icon, path, stroke, fill, weight: factor = 1, opacity = stroke === 'quiet' ? 0.6 : undefined, at }, index) => (
        <Path
          key={index}
          d={icon ? setIcons[icon] : path}
          stroke={colourOf(stroke, colours)}
          fill={colourOf(fill, colours)}
          strokeWidth={stroke && (weight * factor) / (at?.scale ?? 1)}
          opacity={opacity}
          transform={at && `translate(${at.x} ${at.y}) scale(${at.scale})`}
        />
      ))}
    </Svg>
  );
});

function colourOf(paint: Paint | undefined, { line, accent, warn, light }: ThemePaints): string {
  switch (paint) {
    case undefined: return 'none';
    case 'line':
    case 'quiet': return line;
    case 'accent': return accent;
    case 'warn': return warn;
    case 'light': return light;
    case 'ground': return look.onAccent;
    default: return paint;
  }
}

function Surface({ colours, corner = 0, isDown, width, height }: NonNullable<Picture['surface']> & { width: number; height: number }) {
  const id = useId();
  return (
    <>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2={isDown ? 0 : 1} y2={isDown ? 1 : 0}>
          {colours.map((colour, index) => <Stop key={index} offset={index / (colours.length - 1)} stopColor={colour} />)}
        </LinearGradient>
      </Defs>
      <Rect width={width} height={height} rx={corner === 'round' ? Math.min(width, height) / 2 : corner} fill={`url(#${id})`} />
    </>
  );
}

import { memo, useContext, useId, useState } from 'react';
import { Image } from 'react-native';
import type { PictureName } from '../core/iconFiles';
import { themeFile } from '../core/themeFile';
import { setIcons } from '../images/icons.generated';
import { AMBER } from '../images/lamps';
import type { Paint, Picture } from '../images/picture';
import { pictures } from '../images/pictures';
import { placed } from '../images/placed';
import { Defs, LinearGradient, Path, Rect, Stop, Svg } from '../platform/shapes';
import { shine } from './light';
import { look, OnLight, theme } from './look';

export type IconName = PictureName;

interface IconProps {
  name: IconName;
  /** Height; the width follows the picture's proportions. */
  size?: number;
  /** For pictures that fill whatever size they are given, such as strips and backgrounds. */
  width?: number;
  height?: number;
  /** Replaces the theme's colours. Colours that belong to the picture stay, such as a lamp's light. */
  color?: string;
  /** Colour of a lamp that is on. */
  light?: string;
}

const GRID = [24, 24] as const;

/** Cached, as the same few pictures are drawn again and again. */
const paths = new Map<string, string>();

function placedOnce(path: string, scale: number, right: number, down: number): string {
  const key = `${scale} ${right} ${down} ${path}`;
  const known = paths.get(key) ?? placed(path, scale, right, down);
  paths.set(key, known);
  return known;
}

/** A picture of the app, by name. Hidden from assistive technology, as it always accompanies a text or a named button. */
export function Icon({ name, size = 24, height = size, width, color: own, light = AMBER }: IconProps) {
  const isOnLight = useContext(OnLight);
  const color = own ?? (isOnLight ? look.onAccent : undefined);
  const picture = pictures[name];
  const [gridWidth, gridHeight] = picture.grid ?? GRID;
  const room = { width: width ?? (height * gridWidth) / gridHeight, height };

  const uri = themeFile(name);
  const [spoilt, setSpoilt] = useState<string>();
  if (uri && uri !== spoilt) {
    return <Image source={{ uri }} style={room} resizeMode={picture.layers.length ? 'contain' : 'stretch'} onError={() => setSpoilt(uri)} aria-hidden />;
  }

  const { text, button } = theme();
  return <Drawing picture={picture} {...room} line={color ?? text.common} accent={color ?? button.specialBackground} warn={color ?? text.warn} light={isOnLight ? '#FFFFFF' : shine(light)} lamp={isOnLight ? look.onAccent : shine(light)} />;
}

type ThemePaints = Record<'line' | 'accent' | 'warn' | 'light' | 'lamp', string>;

interface DrawingProps extends ThemePaints {
  picture: Picture;
  width: number;
  height: number;
}

/** Browsers draw a picture faster if they needn't clip it. */
const UNCUT = { overflow: 'visible' } as const;

/** Memoised, as long lists re-render often but their pictures rarely change. */
const Drawing = memo(function Drawing({ picture, width, height, ...colours }: DrawingProps) {
  const { layers, surface } = picture;
  const [gridWidth, gridHeight] = layers.length ? (picture.grid ?? GRID) : [width, height];
  const size = Math.min(width / gridWidth, height / gridHeight);
  const [right, down] = [(width - size * gridWidth) / 2, (height - size * gridHeight) / 2];
  // The line width grows more slowly than the picture, so that lines are neither too thin in a small one nor too thick in a large one.
  const weight = (size * 0.32 * gridHeight) / Math.sqrt(height);
  return (
    <Svg width={width} height={height} style={UNCUT} strokeLinecap="round" strokeLinejoin="round" aria-hidden>
      {surface && <Surface {...surface} width={width} height={height} size={size} />}
      {layers.map(({ icon, path = '', stroke, fill, weight: factor = 1, opacity = stroke === 'quiet' ? 0.6 : undefined, at }, index) => (
        <Path
          key={index}
          d={placedOnce(icon ? setIcons[icon] : path, size * (at?.scale ?? 1), right + size * (at?.x ?? 0), down + size * (at?.y ?? 0))}
          stroke={colourOf(stroke, colours)}
          fill={colourOf(fill, colours)}
          strokeWidth={stroke && weight * factor}
          {...(stroke && fill ? { opacity } : { strokeOpacity: stroke && opacity, fillOpacity: fill && opacity })}
        />
      ))}
    </Svg>
  );
});

function colourOf(paint: Paint | undefined, { line, accent, warn, light, lamp }: ThemePaints): string {
  switch (paint) {
    case undefined: return 'none';
    case 'line':
    case 'quiet': return line;
    case 'accent': return accent;
    case 'warn': return warn;
    case 'light': return light;
    case 'lamp': return lamp;
    case 'ground': return look.onAccent;
    default: return paint;
  }
}

function Surface({ colours, corner = 0, isDown, width, height, size }: NonNullable<Picture['surface']> & { width: number; height: number; size: number }) {
  const id = useId();
  return (
    <>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2={isDown ? 0 : 1} y2={isDown ? 1 : 0}>
          {colours.map((colour, index) => <Stop key={index} offset={index / (colours.length - 1)} stopColor={colour} />)}
        </LinearGradient>
      </Defs>
      <Rect width={width} height={height} rx={corner === 'round' ? Math.min(width, height) / 2 : corner * size} fill={`url(#${id})`} />
    </>
  );
}

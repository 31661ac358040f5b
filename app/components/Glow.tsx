import { memo, useState, type ReactNode } from 'react';
import { Platform, StyleSheet, type ViewStyle } from 'react-native';
import { lightFadeMs } from '../core/animation';
import { Fade } from '../platform/fade';
import { shades, type Light } from './light';
import { look, OnLight } from './look';

/** The light of a lamp as the background of its tile. A new colour fades in over the old one. */
export function Glow({ children, ...light }: Light & { children: ReactNode }) {
  const now = shades(light).join(';');
  const [shown, setShown] = useState<{ now: string; turn: number; before?: string }>({ now, turn: 0 });
  const { turn, before } = shown;
  if (shown.now !== now) setShown({ now, turn: turn + 1, before: shown.now });
  // Two backgrounds alternate, so that a tap neither mounts nor unmounts one.
  return (
    <>
      {!!before && <Shade key={(turn - 1) % 2} colours={before} isFadingOut isCovered={!!now} />}
      {/* No fade for a tile that scrolls into view. */}
      {!!now && <Shade key={turn % 2} colours={now} isFadingIn={turn > 0} />}
      <OnLight value={light.isLit}>{children}</OnLight>
    </>
  );
}

/** Where the tile's text starts, in percent of its width. */
const NAME = 13;

/** A single view with a gradient from the lamp to the right. */
const Shade = memo(function Shade({ colours, ...fade }: { colours: string; isFadingIn?: boolean; isFadingOut?: boolean; isCovered?: boolean }) {
  const [atLamp, first, ...more] = colours.split(';');
  const borderColor = more.pop();
  const stops = more.map((colour, i) => `${colour} ${NAME + ((i + 1) * (100 - NAME)) / more.length}%`);
  return <Fade {...fade} ms={lightFadeMs()} style={[styles.shade, ground(`linear-gradient(90deg, ${[`${atLamp} 0%`, `${first} ${NAME}%`, ...stops].join(', ')})`), { borderColor }]} />;
});

const ground = (gradient: string): ViewStyle => Platform.select({
  web: { backgroundImage: gradient, backgroundClip: 'padding-box' } as object,
  default: { experimental_backgroundImage: gradient },
});

const styles = StyleSheet.create({
  // Covers the tile's border.
  shade: { position: 'absolute', top: -1, bottom: -1, left: -1, right: -1, borderWidth: 1, borderRadius: look.radius },
});

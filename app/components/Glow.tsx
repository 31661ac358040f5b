import { memo, useState, type ReactNode } from 'react';
import { Platform, StyleSheet, type ViewStyle } from 'react-native';
import { lightFadeMs } from '../core/animation';
import { Fade } from '../platform/fade';
import { shades, type Light } from './light';
import { look, OnLight } from './look';

/** The light of a lamp on its tile, below what stands there. Another light fades in over the one before. */
export function Glow({ children, ...light }: Light & { children: ReactNode }) {
  const now = shades(light).join(';');
  const [shown, setShown] = useState<{ now: string; turn: number; before?: string }>({ now, turn: 0 });
  const { turn, before } = shown;
  if (shown.now !== now) setShown({ now, turn: turn + 1, before: shown.now });
  // Two grounds take turns, so that a touch neither makes nor removes one.
  return (
    <>
      {!!before && <Shade key={(turn - 1) % 2} colours={before} isOver isCovered={!!now} />}
      {/* A tile that scrolls into view has its light already. */}
      {!!now && <Shade key={turn % 2} colours={now} isNew={turn > 0} />}
      <OnLight value={light.isLit}>{children}</OnLight>
    </>
  );
}

/** Letters begin right of it. */
const NAME = 13;

/** One view each: the ground runs from the lamp to the right. */
const Shade = memo(function Shade({ colours, ...fade }: { colours: string; isNew?: boolean; isOver?: boolean; isCovered?: boolean }) {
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
  // Over the tile's border.
  shade: { position: 'absolute', top: -1, bottom: -1, left: -1, right: -1, borderWidth: 1, borderRadius: look.radius },
});

import { picture, type Layer, type Picture } from './picture';

const GLASS = 'M9 14c-.2-1-.8-1.8-1.5-2.5C6.2 10.2 6 9 6 8a6 6 0 0 1 12 0c0 1.3-.5 2.5-1.5 3.5-.8.7-1.3 1.5-1.5 2.5z';
const FOOT = 'M9 17h6M10 20h4';

/** The light of a lamp whose colour nobody knows. */
export const AMBER = '#FFB44F';

/** What a lamp can do shows as the partition of its glass. */
const kinds = {
  plain: undefined,
  dimmable: 'M6.5 9.5h11',
  temperature: 'M12 2.5V14',
  colour: 'M12 2.5V8M7.6 11.4 12 8l4.4 3.4',
  rhythm: 'M6.5 8c1.8-2.5 3.7-2.5 5.5 0s3.7 2.5 5.5 0',
} satisfies Record<string, string | undefined>;

type LampKind = keyof typeof kinds;

/** Light around a lit lamp. */
const GLOW: Layer = { path: GLASS, stroke: 'light', weight: 2.8, opacity: 0.28 };

export const lamp = (kind: LampKind, isOn: boolean): Picture => picture(...placed({ x: -1.44, y: -0.2, scale: 1.12 }, lampLayers(kind, isOn)));

function lampLayers(kind: LampKind, isOn: boolean): Layer[] {
  const mark = kinds[kind];
  if (isOn) return [GLOW, { path: GLASS, fill: 'light', stroke: 'lamp', weight: 0.7 }, ...(mark ? [{ path: mark, stroke: 'ground', weight: 0.7, opacity: 0.55 } as const] : []), { path: FOOT, stroke: 'lamp' }];
  return [{ path: GLASS + FOOT, stroke: 'quiet' }, ...(mark ? [{ path: mark, stroke: 'quiet', weight: 0.7 } as const] : [])];
}

const placed = (at: Layer['at'], layers: Layer[]) => layers.map(layer => ({ ...layer, at }));

/** Several lamps that act as one: a second lamp shows behind the first. */
export function lampGroup(kind: LampKind, isOn: boolean): Picture {
  const glassBehind = 'M13.7 4.7a5.1 5.1 0 0 1 7.2 4.6c0 1.1-.4 2.1-1.3 3-.7.6-1.1 1.3-1.3 2.1h-4.1';
  const footBehind = 'M13.3 17h5M14.1 19.5h3.4';
  return picture(
    ...placed({ x: -2.2, y: 2.5, scale: 0.85 }, lampLayers(kind, isOn)),
    ...(isOn
      ? [{ path: `${glassBehind}v-1.1A7.4 7.4 0 0 0 13.7 4.7z`, fill: 'light', stroke: 'lamp', weight: 0.7, opacity: 0.65 } as const, { path: footBehind, stroke: 'lamp', opacity: 0.65 } as const]
      : [{ path: glassBehind + footBehind, stroke: 'quiet' } as const]),
  );
}

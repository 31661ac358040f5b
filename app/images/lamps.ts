import { picture, type Layer, type Picture } from './picture';

const GLASS = 'M9 14c-.2-1-.8-1.8-1.5-2.5C6.2 10.2 6 9 6 8a6 6 0 0 1 12 0c0 1.3-.5 2.5-1.5 3.5-.8.7-1.3 1.5-1.5 2.5z';
const FOOT = 'M9 17h6M10 20h4';

const WARM = '#FFC14D';
const PALE = '#FFE7B0';

/** What a lamp can do shows as the partition of its glass: lit in colours, dark in lines. */
const kinds = {
  plain: { lit: [{ path: GLASS, fill: WARM }], mark: undefined },
  dimmable: {
    lit: [{ path: GLASS, fill: PALE }, { path: 'M6.2 9.5h11.6c-.2.8-.7 1.5-1.3 2-.8.7-1.3 1.5-1.5 2.5H9c-.2-1-.8-1.8-1.5-2.5-.7-.6-1.1-1.3-1.3-2z', fill: '#FFAE2B' }],
    mark: 'M6.5 9.5h11',
  },
  temperature: {
    lit: [{ path: GLASS, fill: WARM }, { path: 'M12 2a6 6 0 0 1 6 6c0 1.3-.5 2.5-1.5 3.5-.8.7-1.3 1.5-1.5 2.5h-3z', fill: '#CFE4FF' }],
    mark: 'M12 2.5V14',
  },
  colour: {
    lit: [
      { path: GLASS, fill: '#4FC3F7' },
      { path: 'M12 8V2a6 6 0 0 0-6 6c0 1 .2 2.2 1.5 3.5z', fill: '#FF6B6B' },
      { path: 'M12 8V2a6 6 0 0 1 6 6c0 1.3-.5 2.5-1.5 3.5z', fill: '#7BD88F' },
    ],
    mark: 'M12 2.5V8M7.6 11.4 12 8l4.4 3.4',
  },
  rhythm: {
    lit: [{ path: GLASS, fill: PALE }, { path: 'M6 8c2-2.7 4-2.7 6 0s4 2.7 6 0c0 1.3-.5 2.5-1.5 3.5-.8.7-1.3 1.5-1.5 2.5H9c-.2-1-.8-1.8-1.5-2.5C6.2 10.2 6 9 6 8z', fill: '#FF9D5C' }],
    mark: 'M6.5 8c1.8-2.5 3.7-2.5 5.5 0s3.7 2.5 5.5 0',
  },
} satisfies Record<string, { lit: Layer[]; mark?: string }>;

type LampKind = keyof typeof kinds;

/** Light around a lit lamp. */
const GLOW: Layer = { path: GLASS, stroke: '#FFC14D', weight: 2.8, opacity: 0.28 };

export const lamp = (kind: LampKind, isOn: boolean): Picture => picture(...placed({ x: -1.44, y: -0.2, scale: 1.12 }, lampLayers(kind, isOn)));

function lampLayers(kind: LampKind, isOn: boolean): Layer[] {
  const { lit, mark } = kinds[kind];
  if (isOn) return [GLOW, ...lit, { path: FOOT, stroke: WARM }];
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
      ? [{ path: `${glassBehind}v-1.1A7.4 7.4 0 0 0 13.7 4.7z`, fill: WARM, opacity: 0.65 } as const, { path: footBehind, stroke: WARM, opacity: 0.65 } as const]
      : [{ path: glassBehind + footBehind, stroke: 'quiet' } as const]),
  );
}

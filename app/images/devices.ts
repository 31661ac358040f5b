import { picture, type Layer, type Paint, type Picture } from './picture';

const circle = (x: number, y: number, radius: number) => `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0z`;

const box = (x: number, y: number, width: number, height: number, corner: number) => {
  const turn = (dx: number, dy: number) => `a${corner} ${corner} 0 0 1 ${dx} ${dy}`;
  return `M${x + corner} ${y}h${width - 2 * corner}${turn(corner, corner)}v${height - 2 * corner}${turn(-corner, corner)}`
    + `h${2 * corner - width}${turn(-corner, -corner)}v${2 * corner - height}${turn(corner, -corner)}z`;
};

const line = (path: string, stroke: Paint = 'line'): Layer => ({ path, stroke });

/** A wall panel, its keys in rows from the top. */
export function wallPanel(...keysOfRows: number[]): Picture {
  const height = 16 / keysOfRows.length;
  const keys = keysOfRows.flatMap((count, row) => Array.from({ length: count }, (_, column) => {
    const width = 16 / count;
    return `M${4 + width * (column + 0.5) - 1.5} ${4 + height * (row + 0.5)}h3`;
  }));
  return picture(line(box(3, 3, 18, 18, 3)), { path: keys.join(''), stroke: 'accent', weight: 1.15 });
}

/** Remote-style panels. */
export const remotes = {
  fourKeys: picture(line(box(6.5, 2, 11, 20, 3.5)), line('M6.5 8h11M6.5 16h11M14.5 8l-5 8')),
  sixKeys: picture(line(box(6.5, 2, 11, 20, 3.5)), line('M6.5 9h11'), { path: circle(12, 15.5, 2.2) + 'M12 9v4.3M12 17.7V22', stroke: 'line' }),
  round: picture(line(circle(12, 12, 9.5)), line(circle(12, 12, 3)), { path: 'M10.5 6.5 12 5l1.5 1.5M10.5 17.5 12 19l1.5-1.5M6.5 10.5 5 12l1.5 1.5M17.5 10.5 19 12l-1.5 1.5', stroke: 'accent' }),
};

/** The same remotes as large faces, whose zones a finger meets. */
export const remoteFaces = {
  tall: {
    grid: [120, 240],
    layers: [
      { path: box(2, 2, 116, 236, 30), stroke: 'line', fill: '#FFFFFF0F' },
      { path: 'M2 80h116M2 160h116M60 80v94M60 226v12', stroke: 'quiet' },
      { path: circle(60, 200, 26), stroke: 'line', fill: '#FFFFFF14' },
    ],
  },
  round: {
    grid: [200, 200],
    layers: [
      { path: circle(100, 100, 96), stroke: 'line', fill: '#FFFFFF0F' },
      { path: circle(100, 100, 34), stroke: 'quiet', fill: '#FFFFFF14' },
      { path: 'm88 36 12-12 12 12M88 164l12 12 12-12M36 88l-12 12 12 12M164 88l12 12-12 12', stroke: 'accent' },
    ],
  },
} satisfies Record<string, Picture>;

const cloth: Paint = '#9CC2FF';

/** Curtains that part to the sides, and blinds that roll up. */
export const curtains = {
  sideOpen: picture(
    { path: 'M4 4h4c0 6-1 11-4 13zM20 4h-4c0 6 1 11 4 13z', fill: cloth, opacity: 0.7 },
    line('M2 4h20M4 4v16h1.5M20 4v16h-1.5M8 4c0 6-1 11-4 13M16 4c0 6 1 11 4 13'),
  ),
  sideClosed: picture(line('M2 4h20M4 4v16h16V4M12 4v16', 'quiet'), { path: 'M8 7v10M16 7v10', stroke: 'quiet', weight: 0.8 }),
  rollerOpen: picture(
    { path: 'M5 4h14v5H5z', fill: cloth, opacity: 0.7 },
    line('M3 4h18M5 4v5h14V4M12 9v3'),
    { path: 'M5 12v8h14v-8', stroke: 'quiet', weight: 0.8 },
  ),
  rollerClosed: picture(line('M3 4h18M5 4v15h14V4M12 19v2.5', 'quiet'), { path: 'M5 9h14M5 14h14', stroke: 'quiet', weight: 0.8 }),
};

/** Slats of a blind: with a pointer to their angle, and turned to either end of its range. */
export const slats = {
  angle: picture(line('M3 4h18M5 12.5 12 9.5M5 18l7-3'), { path: 'M16 19.5a8 8 0 0 0 2.5-8.5M15.7 12.8 18.5 11l1.7 2.8', stroke: 'accent' }),
  low: picture(line('M4 4h16M7 7.5l10 3.5M7 12.5l10 3.5M7 17.5l10 3.5')),
  high: picture(line('M4 4h16M7 11l10-3.5M7 16l10-3.5M7 21l10-3.5')),
};

export const devices = {
  motionSensor: picture(line('M8 5.5a4 4 0 0 1 8 0zM12 9v.01'), { path: 'M8 12.5a5.5 5.5 0 0 0 8 0M5.5 15.5a9.5 9.5 0 0 0 13 0M3 18.5a13.5 13.5 0 0 0 18 0', stroke: 'accent' }),
  gateway: (isOnline: boolean): Picture => picture(
    line(`${box(3, 13, 18, 7, 2)}M7 16.5h.01M11 16.5h.01M17 13v-3`, isOnline ? 'line' : 'quiet'),
    { path: isOnline ? 'M13.5 7.5a5 5 0 0 1 7 0M11 4.5a8.5 8.5 0 0 1 12 0' : 'M14.5 4l5 5M19.5 4l-5 5', stroke: isOnline ? 'accent' : 'quiet' },
  ),
  climatePanel: picture(line(box(3, 3, 18, 18, 3)), { path: 'M7.5 16.5h9', stroke: 'quiet' }, { path: 'M12 6.5v6.5M9.2 8.1l5.6 3.3M14.8 8.1l-5.6 3.3', stroke: 'accent' }),
  /** A switch product that has no keys of its own. */
  module: picture(line(`${box(4, 6, 16, 12, 2.5)}M8 6V3M12 6V3M16 6V3M8 21v-3M16 21v-3`), { path: 'M8 12h2.5l3-2M13.5 12H16', stroke: 'accent' }),
};

/** What the finger moves along a slider; the edge keeps it visible at the strip's light end. */
export const thumb = picture({ path: circle(12, 12, 11.5), fill: '#00000059' }, { path: circle(12, 12, 10.5), fill: '#FFFFFF' });

export const toggle = (isOn: boolean): Picture => ({
  grid: [40, 24],
  layers: [{ path: box(1, 1, 38, 22, 11), fill: isOn ? 'accent' : '#5A5F66' }, { path: circle(isOn ? 28 : 12, 12, 9), fill: '#FFFFFF' }],
});

export const checkMark: Picture = picture({ path: circle(12, 12, 10), fill: 'accent' }, { path: 'm7.5 12.3 3 3 6-6.3', stroke: 'ground', weight: 1.15 });
export const noCheckMark: Picture = picture({ path: circle(12, 12, 9.5), stroke: 'quiet' });

/** Three dots that lead to the colours of a lamp. Its light may be as bright as they are, and of the same colour. */
export const colourDots: Picture = {
  grid: [32, 24],
  layers: [
    { path: box(0, 1, 32, 22, 11), fill: '#101418', opacity: 0.75 },
    { path: circle(8.5, 12, 2.5), fill: '#FF6B6B' }, { path: circle(16, 12, 2.5), fill: '#7BD88F' }, { path: circle(23.5, 12, 2.5), fill: '#5AA9FF' },
  ],
};

/** One of the two segments of a music lamp, told from the other by its light. */
export const segment = (index: 0 | 1, isChosen: boolean): Picture => picture(
  { path: box(5, 2, 14, 20, 3), stroke: isChosen ? 'accent' : 'quiet' },
  { path: box(7.5, index ? 13.3 : 4.5, 9, 6.2, 1.5), fill: isChosen ? 'accent' : 'line', opacity: isChosen ? 1 : 0.6 },
);

/** A point on a picture that says: there is something new. */
export const news: Layer = { path: circle(19, 5, 3.5), fill: 'warn' };

const hue = (turn: number) => {
  const channel = (offset: number) => {
    const part = (turn * 6 + offset) % 6;
    return Math.round(255 * Math.max(0, Math.min(1, Math.min(part, 4 - part)))).toString(16).padStart(2, '0');
  };
  return `#${channel(5)}${channel(3)}${channel(1)}` as const;
};

const SECTORS = 36;

/** Every hue around a pale middle. */
export const colourWheel: Picture = {
  grid: [200, 200],
  layers: [
    ...Array.from({ length: SECTORS }, (_, index): Layer => {
      const point = (step: number) => {
        const angle = (2 * Math.PI * step) / SECTORS;
        return `${(100 + 98 * Math.cos(angle)).toFixed(1)} ${(100 - 98 * Math.sin(angle)).toFixed(1)}`;
      };
      return { path: `M100 100 ${point(index - 0.55)}A98 98 0 0 0 ${point(index + 0.55)}z`, fill: hue(index / SECTORS) };
    }),
    ...[80, 65, 50, 36, 22].map((radius): Layer => ({ path: circle(100, 100, radius), fill: '#FFFFFF', opacity: 0.28 })),
  ],
};

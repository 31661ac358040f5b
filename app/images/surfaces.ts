import type { SetIcon } from './icons.generated';
import type { Picture } from './picture';

const strip = (...colours: string[]): Picture => ({ layers: [], grid: [240, 8], surface: { colours, corner: 'round' } });
const dim = strip('#B8935A', '#FFF3D6');
const warmToCool = strip('#FF9D45', '#FFD9A3', '#FFFFFF', '#BFD9FF');

/** Colours along a slider, from its low to its high end. */
export const strips = {
  CONTROL_BRIGH_ICON_STRIP: dim, JL_STRIP_LD: dim,
  CONTROL_OTC_ICON_STRIP: warmToCool, JL_STRIP_SW: warmToCool,
  CONTROL_RGB_ICON_STRIP: strip('#FF3B30', '#FFE03B', '#3BE05A', '#3BE0E0', '#3B5BFF', '#E03BE0', '#FF3B30'),
};

export const background: Picture = { layers: [], grid: [390, 844], surface: { colours: ['#364254', '#2D3746', '#252D39'], isDown: true } };
/** Behind a menu that drops down, and behind a tile. */
export const menu: Picture = { layers: [], grid: [150, 290], surface: { colours: ['#2B3037', '#22262C'], corner: 10, isDown: true } };
export const card: Picture = { layers: [], grid: [170, 100], surface: { colours: ['#3B4048', '#2A2E34'], corner: 10, isDown: true } };

const bar = (...colours: string[]): Picture => ({ layers: [], grid: [300, 60], surface: { colours, corner: 'round' } });

/** Behind an air unit's controls, by its `mode`. */
export const modeBars: (Picture | undefined)[] = [
  bar('#3E7F7A', '#6FB9B2'), bar('#E66F2D', '#F3A979'), bar('#0271C5', '#86CCFD'), bar('#4F8A5B', '#86C795'), undefined, undefined, undefined,
  bar('#6A6FB8', '#9DA2E0'), bar('#4A4F57', '#3A3F47'),
];

/** A small scene painted in its colours. */
export const painting = (icon: SetIcon, ...colours: string[]): Picture => ({
  surface: { colours, corner: 6, isDown: true },
  layers: [{ icon, stroke: '#FFFFFF', at: { x: 5.4, y: 5.4, scale: 0.55 } }],
});

/** The house with its lamp. */
export const brand: Picture = {
  grid: [300, 280],
  layers: [
    { path: 'M10 142 150 20l140 122v118a14 14 0 0 1-14 14H24a14 14 0 0 1-14-14zM150 20v70', stroke: '#FFC466', weight: 1.5 },
    { path: 'M100 172a50 50 0 0 1 100 0z', fill: '#FFB84D' },
    { path: 'M108 196h84M120 226h60', stroke: '#FFD27A', weight: 0.8 },
  ],
};

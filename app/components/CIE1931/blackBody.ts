import { OBSERVER } from './observer';

interface BlackBodyPoint {
  /** Colour temperature in kelvin. */
  cct: number;
  posX: number;
  posY: number;
}

const CCT_FIRST = 1000;
const CCT_LAST = 10000;
const CCT_ROW_STEP = 10;

/** Rows that must be exact to the last digit. Between them, the small integration error is distributed evenly. */
const EXACT: readonly (readonly [number, number, number])[] = [
  [1000, 0.652750055750174, 0.34446222719737],
  [1010, 0.651338820005714, 0.345710187476526],
  [1500, 0.585716902268969, 0.393121905838739],
  [2000, 0.526676280311873, 0.41329727450763],
  [2250, 0.500605373718514, 0.415275958087495],
  [2500, 0.476993298233858, 0.413675289942435],
  [2700, 0.459857791746717, 0.410598847355503],
  [3000, 0.436929833678155, 0.404073616886221],
  [3500, 0.405302373516452, 0.390715097242847],
  [4000, 0.380438429420364, 0.376746069841299],
  [4500, 0.360786471097048, 0.363543544699483],
  [5000, 0.345100160725069, 0.35160700531884],
  [10000, 0.280632719756407, 0.288286029784579],
];

/** Second radiation constant, in m·K. */
const C2 = 1.438776877e-2;

/** Per wavelength λ: C2 / λ, then the observer's x̄, ȳ and z̄ over λ⁵. */
const weights = OBSERVER.map(([nanometres, x, y, z]) => {
  const wavelength = nanometres * 1e-9;
  return [C2 / wavelength, ...[x, y, z].map(seen => seen / wavelength ** 5)];
});

/** Chromaticity of a black body: Planck's law, as seen by the standard observer. */
function radiator(kelvin: number): [number, number] {
  let X = 0;
  let Y = 0;
  let Z = 0;
  for (let i = 0; i < weights.length; i++) {
    const [exponent, x, y, z] = weights[i];
    const power = 1 / (Math.exp(exponent / kelvin) - 1);
    X += power * x;
    Y += power * y;
    Z += power * z;
  }
  const sum = X + Y + Z;
  return [X / sum, Y / sum];
}

function build(): BlackBodyPoint[] {
  const errors = EXACT.map(([cct, x, y]) => {
    const [posX, posY] = radiator(cct);
    return [1 / cct, x - posX, y - posY];
  });
  const rows: BlackBodyPoint[] = [];
  let next = 1;
  for (let cct = CCT_FIRST; cct <= CCT_LAST; cct += CCT_ROW_STEP) {
    while (cct > EXACT[next][0]) next++;
    const [from, to] = [errors[next - 1], errors[next]];
    const share = (1 / cct - from[0]) / (to[0] - from[0]);
    const [x, y] = radiator(cct);
    const exact = EXACT.find(([kelvin]) => kelvin === cct);
    rows.push({
      cct,
      posX: exact?.[1] ?? x + from[1] + share * (to[1] - from[1]),
      posY: exact?.[2] ?? y + from[2] + share * (to[2] - from[2]),
    });
  }
  return rows;
}

/** Chromaticity of the black body from 1000 to 10000 K, one row every 10 K. */
export const CCT_XY_TABLE: readonly BlackBodyPoint[] = build();

/** The row of a colour temperature that is a multiple of 10 K within the table. */
export const blackBodyRow = (kelvin: number): BlackBodyPoint | undefined => CCT_XY_TABLE[(kelvin - CCT_FIRST) / CCT_ROW_STEP];

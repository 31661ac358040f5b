/** Factory colour points of lamps that take colour coordinates, by kelvin: x and y of point 1 and on. */
const PELLARD_POINTS: Readonly<Record<number, readonly (readonly [x: number, y: number])[]>> = {
  1800: [[0.5, 0.35]],
  2200: [[0.5014, 0.4153]],
  2400: [[0.481, 0.414]],
  2700: [[0.4578, 0.4101], [0.4505, 0.3965]],
  3000: [[0.4338, 0.403], [0.4291, 0.3972], [0.4366, 0.4046], [0.4281, 0.3902], [0.4252, 0.3877], [0.421, 0.372], [0.395, 0.325]],
  3100: [[0.42158, 0.38779]],
  3150: [[0.4263, 0.4003]],
  3200: [[0.42318, 0.39908], [0.4168, 0.3847]],
  3300: [[0.4138, 0.3837]],
  3500: [[0.4073, 0.3917], [0.4067, 0.3845], [0.398, 0.366]],
  3600: [[0.398, 0.376]],
  4000: [[0.3818, 0.3797], [0.3753, 0.3714], [0.3827, 0.3828], [0.374, 0.364]],
  4800: [[0.3495, 0.355]],
  5000: [[0.3447, 0.3553]],
  5600: [[0.3287, 0.3417], [0.333, 0.339]],
  6000: [[0.3325, 0.34], [0.321, 0.3245], [0.3243, 0.3265]],
  6500: [[0.3123, 0.3282], [0.3149, 0.3377]],
  8000: [[0.2966, 0.3126]],
};

const FIRST_CODE = 10_000;

/** In frames, the code of a colour point replaces the Duv. */
const codeOfPoint = (number: number): number => 2 * (FIRST_CODE + number);

export const pointsAt = (kelvin: number) => (PELLARD_POINTS[kelvin] ?? []).map(([x, y], index) => ({ number: index + 1, x, y, code: codeOfPoint(index + 1) }));

/** True if a raw Duv is the code of a colour point, and not a distance from the black-body line. */
export const isPoint = (deltaUv: number): boolean => deltaUv > codeOfPoint(0) && deltaUv < codeOfPoint(0) + 100;

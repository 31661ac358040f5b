import {
  BlackBody_XY_Line, BlackBodyRange, CCT_Match_Step, CCT_XY_TABLE, cct2color, CIE1931_BOUNDS, CIE1931_R, hsl2rgb,
  isAtCIE1931, rgb2hsl, rgb2xyz, xyz2Rgb, xyz2RgbHex,
} from './CIE1931Util';

test('the black-body table falls in x and peaks in y at 2250 K', () => {
  expect(CCT_XY_TABLE).toHaveLength(901);
  CCT_XY_TABLE.forEach(({ posX, posY }, i) => {
    if (i > 0) expect(posX).toBeLessThan(CCT_XY_TABLE[i - 1].posX);
    if (i !== 125) expect(posY).toBeLessThan(0.415275958087495);
  });
  // Rows between the exact ones lie on a smooth curve, so second differences stay tiny.
  for (let i = 2; i < CCT_XY_TABLE.length; i++) {
    const [a, b, c] = [CCT_XY_TABLE[i - 2], CCT_XY_TABLE[i - 1], CCT_XY_TABLE[i]];
    expect(Math.abs(a.posX - 2 * b.posX + c.posX)).toBeLessThan(2e-5);
  }
});

test.each([
  [2724, 2700], [2725, 2700], [2725.5, 2750], [2775, 2750], [2776, 2800], [2799.9, 2800], [NaN, 6500], [10049, 10050],
])('%d K snaps to %d K', (cct, snapped) => expect(CCT_Match_Step(cct)).toBe(snapped));

test('known colours convert between kelvin, xy, RGB and HSL', () => {
  expect(CCT_Match_Step(999, 1000, 10000)).toBe(1000);
  expect(CCT_Match_Step(10049, 1000, 10000)).toBe(10000);
  expect([1000, 2700, 2710, 4000, 5000].map(cct2color)).toEqual(['#ff2d00', '#ffa541', '#ffa541', '#ffdcb0', '#f7f2ff']);
  expect(xyz2RgbHex(0.34566918689481363, 0.3584961802231997)).toBe('#ffffff');
  expect(xyz2Rgb(0.1, 0.8)).toEqual({ r: 0, g: 255, b: 13 });
  expect(xyz2Rgb(0.3, 0)).toEqual({ r: 209, g: 206, b: 255 });
  expect(rgb2xyz(255, 0, 0)).toEqual(CIE1931_R);
  expect(rgb2xyz(0, 0, 0)).toEqual({ x: 1 / 3, y: 1 / 3, Y: 1 });
  expect(['#ff0000', '#00ff00', '#FFFFFF'].map(rgb2hsl)).toEqual([
    { h: 0, s: 65535, l: 32767 }, { h: 21845, s: 65535, l: 32767 }, { h: 0, s: 0, l: 65535 },
  ]);
  expect(hsl2rgb({ h: 65535, s: 65535, l: 32768 })).toEqual({ r: 255, g: 0, b: 0 });
});

test('a point of the black-body curve is found by x, within the offered range', () => {
  expect([0.7, 0.2, 0.5, 0.45, 0.436929833678155].map(x => BlackBody_XY_Line(x).cct)).toEqual([1000, 10000, 2250, 2820, 3000]);
  const before = { ...BlackBodyRange };
  Object.assign(BlackBodyRange, { BLACK_BODY_MAX_X: 0.459857791746717, BLACK_BODY_CCT_MIN: 2700 });
  expect(BlackBody_XY_Line(0.6).cct).toBe(2700);
  Object.assign(BlackBodyRange, before);
});

test('the colour diagram contains white and the black-body curve, but no point outside its outline', () => {
  const inside = [[0.3127, 0.329], [0.08, 0.8], [0.17, 0.01], [0.7, 0.28], ...CCT_XY_TABLE.map(row => [row.posX, row.posY])];
  const outside = [[0.05, 0.05], [0.5, 0.1], [0.6, 0.5], [0.8, 0.2], [0.0037, 0.2]];
  expect(inside.filter(([x, y]) => !isAtCIE1931(0, 0, x, y))).toEqual([]);
  expect(outside.filter(([x, y]) => isAtCIE1931(0, 0, x, y))).toEqual([]);
  expect(CIE1931_BOUNDS('0.0036')).toBeDefined();
  expect(Math.max(...Array.from({ length: 300 }, (_, i) => CIE1931_BOUNDS((0.05 + i / 10000).toFixed(4))![0]))).toBeCloseTo(0.834, 3);
});

const load = (window: { width: number; height: number }, isIos = false): typeof import('./size') => {
  jest.resetModules();
  jest.doMock('../platform/os', () => ({ isIos }));
  jest.doMock('react-native', () => ({ Dimensions: { get: () => window }, PixelRatio: { get: () => 1, getFontScale: () => 1 } }));
  return require('./size');
};

test('a phone that is held sideways at the start counts as upright', () => {
  expect(load({ width: 800, height: 400 }).AppSizes.screen).toMatchObject({ width: 400, height: 800 });
});

test('sizes scale with the window, and rounding up adds one even to whole numbers', () => {
  const size = load({ width: 375, height: 667 });
  expect([size.scaleSizeW(375), size.scaleSizeH(667), size.setSpText2(3), size.scaleSize(20), size.scaleHeight(20)]).toEqual([376, 668, 3.5, 20, 20]);
});

test.each([
  [{ width: 812, height: 375 }, true, 'x'], [{ width: 390, height: 844 }, true, 'iphone'], [{ width: 375, height: 812 }, false, 'other'],
])('a window of %p (iOS: %p) gets the styles for "%s"', (window, isIos, style) => {
  expect(load(window, isIos).ifIphoneX('x', 'iphone', 'other')).toBe(style);
});

import { builtInCatalogue } from '.';

test('the built-in catalogue contains every product exactly once', () => {
  const rows = builtInCatalogue();
  const kinds: Record<string, number> = {};
  for (const { deviceType } of rows) kinds[deviceType] = (kinds[deviceType] ?? 0) + 1;
  expect(kinds).toEqual({ 1984: 87, 1218: 59, 1344: 18, 1860: 6, 1280: 6, 1536: 3 });
  expect(new Set(rows.map(({ productId, companyId }) => `${productId}${companyId}`)).size).toBe(179);
  expect(rows.at(-1)).toMatchObject({ companyId: 32771, productId: 4100 });
  const demos = rows.flatMap(({ productId, attributes }) => (attributes.light?.autoColorTemperatureDemo ? [[productId, attributes.light.autoColorTemperatureDemo.length / 6]] : []));
  expect(demos).toEqual([[120, 14], [137, 17], [149, 15], [150, 19], [178, 10]]);
});

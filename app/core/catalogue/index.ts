import type { ProductInfo } from '../types/cloud';

const LIGHT = '1984';
const SWITCH = '1218';
const SENSOR = '1344';
const CURTAIN = '1860';
const NETWORK = '1280';
const HVAC = '1536';

const ALL_LOOPS = ['RGB', 'ColorTemperature', 'RGBAndColorTemperature'];

const POWERS_300 = [[50, 45], [100, 62], [150, 74], [200, 83], [250, 92]].map(([power, percent]) => ({ power, percent }));

/** A walk through the colour temperatures: function, brightness, temperature, 0, transition and waiting time. */
const walk = (wait: number, temperatures: number[]) => temperatures.flatMap(temperature => [4, 100, temperature, 0, 10, wait]);

const DEMO_1 = walk(100, [0, 6, 11, 17, 22, 28, 33, 100, 33, 28, 22, 17, 11, 0]);
const DEMO_2 = walk(100, [0, 7, 21, 34, 47, 60, 73, 86, 100, 86, 73, 60, 47, 34, 21, 7, 0]);
const DEMO_3 = walk(100, [0, 9, 24, 39, 54, 69, 84, 100, 84, 69, 54, 39, 24, 9, 0]);
const DEMO_4 = walk(100, [0, 5, 11, 16, 22, 27, 33, 38, 44, 100, 44, 38, 33, 27, 22, 16, 11, 5, 0]);
const DEMO_5 = [...walk(200, [0, 5, 32, 59, 86, 100, 86, 59]), 4, 100, 0, 32, 10, 200, ...walk(200, [5])];

type Attributes = ProductInfo['attributes'];

/** Products that differ in nothing but their id. Every attribute is spelled out, as in the server's list. */
function products(companyId: number, productIds: number[], deviceType: string, functions: number[], own: Attributes = {}): ProductInfo[] {
  return productIds.map(productId => ({
    companyId, productId, deviceType, functions: [...functions],
    attributes: {
      lowPower: false, switches: 0, timeSet: false, backgroundBrightness: false, gatewayType: 'notGateway', curtainType: 'notCurtain',
      units: 0, convertibleProductIds: [], sensor: { notConfig: false }, maxPower: 0, panel: { layout: '' },
      ...own,
      light: {
        loops: [], notFadeDuration: false, layout: '', powers: null, pwmFreqs: null, autoColorTemperatureDemo: null, colorTemperatureMode: null,
        ...own.light,
      },
    },
  }));
}

/** The catalogue that the app works with until the server's own list arrives. */
export const builtInCatalogue = (): ProductInfo[] => [
  // company 2
  ...products(2, [2], LIGHT, [2, 3]),

  // company 1465
  ...products(1465, [0, 256, 61697], LIGHT, [2, 3, 4]),
  ...products(1465, [3], SWITCH, [], { lowPower: true, switches: 4, timeSet: true, panel: { layout: 'layout1Switch4' } }),
  ...products(1465, [5, 7], LIGHT, [2, 3, 11]),
  ...products(1465, [9], LIGHT, [2, 11]),
  ...products(1465, [10], SWITCH, [2], { lowPower: true }),
  ...products(1465, [12], LIGHT, [2]),
  ...products(1465, [200], LIGHT, [2, 11], { convertibleProductIds: [200, 201, 202, 203, 204] }),
  ...products(1465, [201], LIGHT, [2, 3, 11], { convertibleProductIds: [200, 201, 202, 203, 204] }),
  ...products(1465, [202], LIGHT, [2, 3, 4, 11], { convertibleProductIds: [200, 201, 202, 203, 204] }),
  ...products(1465, [203], LIGHT, [2, 3, 5, 11], { convertibleProductIds: [200, 201, 202, 203, 204] }),
  ...products(1465, [204], LIGHT, [2, 3, 4, 5, 11], { convertibleProductIds: [200, 201, 202, 203, 204] }),
  ...products(1465, [4370], LIGHT, [2, 3, 4, 5]),
  ...products(1465, [61698], LIGHT, [2, 3, 4, 5, 11], { light: { loops: ['RGB'], notFadeDuration: true } }),
  ...products(1465, [61699], SWITCH, [2], { switches: 4 }),
  ...products(1465, [61700], CURTAIN, [2, 3], { curtainType: 'openingAndClosing' }),

  // company 32769
  ...products(32769, [0, 1], LIGHT, [2, 3]),
  ...products(32769, [2, 3, 8], LIGHT, [2, 3, 4]),
  ...products(32769, [6, 136], SENSOR, [], { timeSet: true, sensor: { notConfig: true } }),
  ...products(32769, [7], LIGHT, [2, 3, 11]),

  // company 32770
  ...products(32770, [256], LIGHT, [2, 3, 4, 11], { maxPower: 1000 }),

  // company 32771
  ...products(32771, [0, 1], SWITCH, [2, 11]),
  ...products(32771, [2, 117], CURTAIN, [2, 3], { curtainType: 'rollerShutter' }),
  ...products(32771, [3], SWITCH, [], { switches: 8, backgroundBrightness: true }),
  ...products(32771, [4, 5, 9, 12, 78, 79, 84], LIGHT, [2, 3, 4, 11]),
  ...products(32771, [6, 61, 138, 163, 164], SENSOR, []),
  ...products(32771, [7, 160, 161], LIGHT, [2, 11]),
  ...products(32771, [8, 46], LIGHT, [2, 3, 11]),
  ...products(32771, [10], LIGHT, [2, 3, 4, 5, 11]),
  ...products(32771, [11, 67, 85], SWITCH, [], { lowPower: true, switches: 4 }),
  ...products(32771, [13], SWITCH, [2, 11], { switches: 8, backgroundBrightness: true }),
  ...products(32771, [14, 15, 58, 99, 111, 142, 165, 4099, 4100], SENSOR, [], { lowPower: true }),
  ...products(32771, [16, 18], SWITCH, [2, 11], { switches: 4, timeSet: true, backgroundBrightness: true }),
  ...products(32771, [17, 19, 50], SWITCH, [2, 11], { switches: 6, timeSet: true, backgroundBrightness: true }),
  ...products(32771, [22], SWITCH, [2, 11], { switches: 2 }),
  ...products(32771, [23, 96, 107], SWITCH, [2, 11], { switches: 2, timeSet: true }),
  ...products(32771, [24], SWITCH, [2, 11], { switches: 3 }),
  ...products(32771, [25, 108], SWITCH, [2, 11], { switches: 3, timeSet: true }),
  ...products(32771, [26], SWITCH, [2, 11], { switches: 2, convertibleProductIds: [26, 68] }),
  ...products(32771, [27], SWITCH, [2, 11], { switches: 4, timeSet: true, backgroundBrightness: true, convertibleProductIds: [27, 66] }),
  ...products(32771, [28, 116], SWITCH, [], { lowPower: true, switches: 3 }),
  ...products(32771, [36], NETWORK, [], { gatewayType: 'lan' }),
  ...products(32771, [37, 131, 148], LIGHT, [2, 3, 4]),
  ...products(32771, [44, 115], SWITCH, [], { lowPower: true, switches: 2 }),
  ...products(32771, [45], LIGHT, [2, 3, 4, 5, 11, 15], { convertibleProductIds: [45, 63, 64, 65, 71, 81], light: { loops: ALL_LOOPS, pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [47], LIGHT, [2, 3, 4, 11], { light: { pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [48], NETWORK, [], { gatewayType: 'homekit' }),
  ...products(32771, [62], LIGHT, [2, 3], { units: 4 }),
  ...products(32771, [63], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [45, 63, 64, 65, 71, 81], light: { loops: ['ColorTemperature'], pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [64], LIGHT, [2, 3, 5, 11, 15], { convertibleProductIds: [45, 63, 64, 65, 71, 81], light: { loops: ['RGB'], pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [65], LIGHT, [2, 3, 11], { convertibleProductIds: [45, 63, 64, 65, 71, 81], light: { pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [66], SWITCH, [2, 11], { switches: 8, timeSet: true, backgroundBrightness: true, convertibleProductIds: [27, 66] }),
  ...products(32771, [68], SENSOR, [2, 11], { switches: 2, convertibleProductIds: [26, 68] }),
  ...products(32771, [69], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [69, 70], maxPower: 300, light: { powers: POWERS_300 } }),
  ...products(32771, [70], LIGHT, [2, 3, 11], { convertibleProductIds: [69, 70], maxPower: 300, light: { powers: POWERS_300 } }),
  ...products(32771, [71], LIGHT, [2, 3, 11, 14, 15], { convertibleProductIds: [45, 63, 64, 65, 71, 81], light: { loops: ['RGB'], pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [72], SWITCH, [], { lowPower: true, switches: 10 }),
  ...products(32771, [73, 74, 77], LIGHT, [2, 3, 10, 11]),
  ...products(32771, [75, 76], LIGHT, [2, 3, 4, 10, 11]),
  ...products(32771, [80], LIGHT, [2, 3, 4, 11, 15], { light: { notFadeDuration: true } }),
  ...products(32771, [81], LIGHT, [2, 3, 4, 11], { convertibleProductIds: [45, 63, 64, 65, 71, 81], light: { loops: ['ColorTemperature'], pwmFreqs: [4000, 8000, 16000] } }),
  ...products(32771, [82], SWITCH, [], { switches: 8, timeSet: true, backgroundBrightness: true }),
  ...products(32771, [86], SWITCH, [], { lowPower: true, switches: 4, timeSet: true, panel: { layout: 'layout1Switch4' } }),
  ...products(32771, [87], LIGHT, [2, 3, 4, 11], { convertibleProductIds: [87, 88], maxPower: 1000 }),
  ...products(32771, [88], LIGHT, [2, 3, 11], { convertibleProductIds: [87, 88], maxPower: 1000 }),
  ...products(32771, [89], LIGHT, [2, 3, 4, 11], { convertibleProductIds: [89, 90] }),
  ...products(32771, [90], LIGHT, [2, 3, 11], { convertibleProductIds: [89, 90] }),
  ...products(32771, [91], LIGHT, [2, 3, 4, 11], { convertibleProductIds: [91, 92] }),
  ...products(32771, [92], LIGHT, [2, 3, 11], { convertibleProductIds: [91, 92] }),
  ...products(32771, [93], LIGHT, [2, 3, 4, 5, 11], { light: { loops: ALL_LOOPS } }),
  ...products(32771, [94], LIGHT, [2, 3, 4, 5, 11, 15], { convertibleProductIds: [94, 95], light: { loops: ALL_LOOPS, layout: 'ctlUseXY1' } }),
  ...products(32771, [95], LIGHT, [2, 3, 11], { convertibleProductIds: [94, 95] }),
  ...products(32771, [97, 126], SWITCH, [2, 11], { switches: 4, timeSet: true }),
  ...products(32771, [98], SWITCH, [2, 11], { switches: 6, timeSet: true }),
  ...products(32771, [100], NETWORK, [], { gatewayType: 'wifi' }),
  ...products(32771, [101], SWITCH, [], { lowPower: true, switches: 6, timeSet: true }),
  ...products(32771, [102], SWITCH, [], { lowPower: true, switches: 4, timeSet: true }),
  ...products(32771, [103], SWITCH, [], { lowPower: true, switches: 2, timeSet: true }),
  ...products(32771, [106], SWITCH, [2, 11], { switches: 1, timeSet: true }),
  ...products(32771, [109], LIGHT, [2, 3, 4, 11], { convertibleProductIds: [109, 110], maxPower: 300 }),
  ...products(32771, [110], LIGHT, [2, 3, 11], { convertibleProductIds: [109, 110], maxPower: 300 }),
  ...products(32771, [114], SWITCH, [], { lowPower: true, switches: 1 }),
  ...products(32771, [118, 140], CURTAIN, [2, 3], { curtainType: 'openingAndClosing' }),
  ...products(32771, [119], SWITCH, [], { panel: { layout: 'fnpk' } }),
  ...products(32771, [120], LIGHT, [2, 3, 4, 5, 11, 15], { convertibleProductIds: [120, 137, 149, 150, 151], light: { loops: ALL_LOOPS, layout: 'ctlUseXY1', autoColorTemperatureDemo: DEMO_1, colorTemperatureMode: [1000, 8000, 50] } }),
  ...products(32771, [121], CURTAIN, [2, 3], { curtainType: 'openingAndClosingWithAngle' }),
  ...products(32771, [122, 156, 157], HVAC, [16]),
  ...products(32771, [123], SWITCH, [], { lowPower: true, switches: 5, timeSet: true }),
  ...products(32771, [124, 139], LIGHT, [2, 11], { backgroundBrightness: true, light: { notFadeDuration: true } }),
  ...products(32771, [125], NETWORK, [], { gatewayType: 'bridge' }),
  ...products(32771, [127, 179], SWITCH, [], { lowPower: true, switches: 6, timeSet: true, panel: { layout: 'layout1Switch6' } }),
  ...products(32771, [128, 145, 152, 4096], LIGHT, [2, 3]),
  ...products(32771, [129], LIGHT, [2, 3, 4, 15]),
  ...products(32771, [130], LIGHT, [2, 3, 4], { convertibleProductIds: [130, 173] }),
  ...products(32771, [132], SWITCH, [2, 11], { switches: 4, timeSet: true, backgroundBrightness: true, convertibleProductIds: [132, 133, 134], panel: { layout: 'pg4key' } }),
  ...products(32771, [133], SWITCH, [2, 11], { switches: 6, timeSet: true, backgroundBrightness: true, convertibleProductIds: [132, 133, 134], panel: { layout: 'pg6key' } }),
  ...products(32771, [134], SWITCH, [2, 11], { switches: 8, timeSet: true, backgroundBrightness: true, convertibleProductIds: [132, 133, 134] }),
  ...products(32771, [135], SWITCH, [], { lowPower: true, switches: 6, timeSet: true, panel: { layout: 'layout2Switch6' } }),
  ...products(32771, [136], SENSOR, [], { timeSet: true, sensor: { notConfig: true } }),
  ...products(32771, [137], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [120, 137, 149, 150, 151], light: { loops: ['ColorTemperature'], autoColorTemperatureDemo: DEMO_2, colorTemperatureMode: [2700, 6500, 50] } }),
  ...products(32771, [141], SWITCH, [], { lowPower: true, switches: 4, timeSet: true, panel: { layout: 'layout3Switch4' } }),
  ...products(32771, [143], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [143, 144] }),
  ...products(32771, [144], LIGHT, [2, 3, 11, 15], { convertibleProductIds: [143, 144] }),
  ...products(32771, [146], SWITCH, [2, 11], { switches: 12, timeSet: true }),
  ...products(32771, [149], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [120, 137, 149, 150, 151], light: { loops: ['ColorTemperature'], autoColorTemperatureDemo: DEMO_3, colorTemperatureMode: [2700, 6000, 50] } }),
  ...products(32771, [150], LIGHT, [2, 3, 4, 5, 11, 15], { convertibleProductIds: [120, 137, 149, 150, 151], light: { loops: ALL_LOOPS, layout: 'ctlUseXY1', autoColorTemperatureDemo: DEMO_4, colorTemperatureMode: [1000, 10000, 100] } }),
  ...products(32771, [151], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [120, 137, 149, 150, 151], light: { loops: ['ColorTemperature'] } }),
  ...products(32771, [153, 154], SWITCH, [2, 11], { switches: 8, timeSet: true, backgroundBrightness: true }),
  ...products(32771, [155], SWITCH, [], { lowPower: true, switches: 16 }),
  ...products(32771, [158], NETWORK, [], { gatewayType: 'GWwithWIFIandEthernet' }),
  ...products(32771, [159], LIGHT, [2, 3, 4, 11, 15]),
  ...products(32771, [162], SWITCH, [2, 11], { switches: 8 }),
  ...products(32771, [166], SWITCH, [2, 11], { switches: 6, timeSet: true, backgroundBrightness: true, convertibleProductIds: [166, 167, 168, 169], panel: { layout: 'left3right3' } }),
  ...products(32771, [167], SWITCH, [2, 11], { switches: 5, timeSet: true, backgroundBrightness: true, convertibleProductIds: [166, 167, 168, 169], panel: { layout: 'left3right2' } }),
  ...products(32771, [168], SWITCH, [2, 11], { switches: 5, timeSet: true, backgroundBrightness: true, convertibleProductIds: [166, 167, 168, 169], panel: { layout: 'left2right3' } }),
  ...products(32771, [169], SWITCH, [2, 11], { switches: 4, timeSet: true, backgroundBrightness: true, convertibleProductIds: [166, 167, 168, 169], panel: { layout: 'left2right2' } }),
  ...products(32771, [170], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [170, 171], light: { pwmFreqs: [1000, 4000, 8000, 16000] } }),
  ...products(32771, [171], LIGHT, [2, 3, 11, 15], { convertibleProductIds: [170, 171], light: { pwmFreqs: [1000, 16000] } }),
  ...products(32771, [172], NETWORK, [], { gatewayType: 'bridgeWithWIFIAndEthernet' }),
  ...products(32771, [173], LIGHT, [2, 3], { convertibleProductIds: [130, 173] }),
  ...products(32771, [174], SWITCH, [], { lowPower: true, switches: 4, timeSet: true, panel: { layout: 'layout3Switch4V2' } }),
  ...products(32771, [178], LIGHT, [2, 3, 4, 11, 15], { light: { autoColorTemperatureDemo: DEMO_5, colorTemperatureMode: [1800, 5500, 50] } }),
  ...products(32771, [4097, 4098], LIGHT, [2, 3, 4, 11, 15], { convertibleProductIds: [4097, 4098], light: { loops: ['ColorTemperature'], layout: 'ctlUseXY1' } }),
].sort((a, b) => a.companyId - b.companyId || a.productId - b.productId);

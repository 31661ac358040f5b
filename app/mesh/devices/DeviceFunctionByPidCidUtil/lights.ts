import type { ProductInfo, ProductLight } from '../../../core/types/cloud';
import { findProduct } from '../PidCidCache';
import { catalogueTest, type ProductTest } from './catalogueTest';

/** The light attributes of a product's catalogue entry. */

export const LIGHT_LAYOUT_DRUMMEL = 'ctlUseXY1';
export const LIGHT_LAYOUT_UNIT_FUNCTION = 'unitsFuncs';

const lightOf = (product: ProductInfo | undefined): Partial<ProductLight> => product?.attributes?.light ?? {};
const light = (pid: number, cid: number) => lightOf(findProduct(pid, cid));

// colour loops

const onlyLoop = (loop: string): ProductTest => catalogueTest(product => {
  const { loops } = lightOf(product);
  return loops?.length === 1 && loops[0] === loop;
});

export const isRGB = onlyLoop('RGB');
export const isRGB2 = onlyLoop('RGB2');
export const isCTL = onlyLoop('ColorTemperature');
export const isHslCtl = catalogueTest(product =>
  ['RGB', 'ColorTemperature', 'RGBAndColorTemperature'].every(loop => lightOf(product).loops?.includes(loop)));

/** Despite its name, true if the product has no fade time; screens then hide that setting. */
export const isFadeDuration = catalogueTest(product => lightOf(product).notFadeDuration);
/** Its colour temperature is set through colour coordinates. */
export const isPellard = catalogueTest(product => lightOf(product).layout === LIGHT_LAYOUT_DRUMMEL);

// colour temperature in kelvin

export const isTemK = catalogueTest(product => lightOf(product).colorTemperatureMode?.length);

export function getMinTem(pid: number, cid: number): number {
  return light(pid, cid).colorTemperatureMode?.[0] ?? 0;
}

export function getMaxTem(pid: number, cid: number): number {
  return light(pid, cid).colorTemperatureMode?.[1] ?? 100;
}

export function getTemStep(pid: number, cid: number): number {
  return light(pid, cid).colorTemperatureMode?.[2] ?? 1;
}

export const isTempDemo = catalogueTest(product => lightOf(product).autoColorTemperatureDemo?.length);

export function getAutoColorTemperatureDemo(pid: number, cid: number): number[] {
  return light(pid, cid).autoColorTemperatureDemo ?? [];
}

// drivers

/** Drivers whose output current can be set. */
export const isCurrent = catalogueTest(product => (product.attributes?.maxPower ?? 0) > 0);

export function getMaxPower(pid: number, cid: number): number {
  return Math.max(0, findProduct(pid, cid)?.attributes?.maxPower ?? 0);
}

/** The level in percent that yields this output power; -1 if the driver has no such step. */
export function getCurrentPercent(pid: number, cid: number, power: number): number {
  return light(pid, cid).powers?.find(step => step.power === power)?.percent ?? -1;
}

/** In hertz. */
export function getPwmFreqs(pid: number, cid: number): number[] {
  return light(pid, cid).pwmFreqs ?? [];
}

/** Function ids for each unit after the first: entry 0 belongs to unit 1. */
export function getLightLayoutUnit(pid: number, cid: number): number[][] {
  const { layout } = light(pid, cid);
  if (!layout?.includes(LIGHT_LAYOUT_UNIT_FUNCTION)) return [];
  return (layout.split('=')[1] ?? '').split('][').map(unit => unit.split(',').map(item => Number(item.replace(/\D/g, ''))));
}

import type { ProductInfo } from '../../core/types/cloud';
import { loadProducts } from './PidCidCache';

/** For tests: catalogue entries of one company. A test only names what differs from a plain product. */

export const COMPANY = 32771;

type Attributes = ProductInfo['attributes'];

export function product(productId: number, deviceType: number, functions: number[] = [], { light, ...attributes }: Attributes = {}): ProductInfo {
  return {
    companyId: COMPANY, productId, deviceType: String(deviceType), functions,
    attributes: {
      lowPower: false, switches: 0, timeSet: false, backgroundBrightness: false, gatewayType: 'notGateway', curtainType: 'notCurtain',
      units: 0, convertibleProductIds: [], maxPower: 0, panel: { layout: '' }, ...attributes,
      light: { loops: [], notFadeDuration: false, layout: '', powers: null, pwmFreqs: null, autoColorTemperatureDemo: null, colorTemperatureMode: null, ...light },
    },
  };
}

/** Replaces the whole catalogue. */
export function useProducts(...products: ProductInfo[]): void {
  loadProducts(products);
}

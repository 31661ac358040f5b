import type { ProductInfo } from '../../core/types/cloud';

/** The product catalogue, by product and company id. */
export const PidCidCache = {
  /** Always replaced as a whole, never modified. Empty until the first catalogue is loaded. */
  ALL_PID_CID: {} as Readonly<Record<string, ProductInfo>>,

  // Products without a catalogue test, as lists of company and product ids.
  TESMIRE_TEMP_CID: [32771],
  TESMIRE_TEMP_PID: [81],
  VERROW_CID: [32771],
  VERROW_PID: [69, 70],
  TEMP_POINT_CID: [32771],
  TEMP_POINT_PID: [137],
};

/** Devices report both ids in 16 bits. */
export const productKey = (pid: number, cid: number): string => `${pid & 0xffff}${cid & 0xffff}`;

export function findProduct(pid: number, cid: number): ProductInfo | undefined {
  return PidCidCache.ALL_PID_CID[productKey(pid, cid)];
}

/** Replaces the catalogue. If a product is listed twice, the later entry wins. */
export function loadProducts(products: readonly ProductInfo[]): void {
  PidCidCache.ALL_PID_CID = Object.fromEntries(products.map(product => [`${product.productId}${product.companyId}`, product]));
}

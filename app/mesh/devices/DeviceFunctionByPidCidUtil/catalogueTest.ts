import type { ProductInfo } from '../../../core/types/cloud';
import { findProduct } from '../PidCidCache';

export type ProductTest = (pid: number, cid: number) => boolean;

/** Tests the product's catalogue entry; false for an unlisted product. */
export const catalogueTest = (holds: (product: ProductInfo) => unknown): ProductTest => (pid, cid) => {
  const product = findProduct(pid, cid);
  return !!product && !!holds(product);
};

/** Appearance number; 0 for an unlisted product. */
export const kindOf = (product: ProductInfo | undefined): number => Number(product?.deviceType ?? 0);

export const can = (product: ProductInfo, functionId: number): boolean => !!product.functions?.includes(functionId);

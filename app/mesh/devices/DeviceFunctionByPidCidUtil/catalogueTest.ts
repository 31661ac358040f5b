import type { ProductInfo } from '../../../core/types/cloud';
import { findProduct } from '../PidCidCache';

export type ProductTest = (pid: number, cid: number) => boolean;

/** A test of the product's catalogue entry; false for a product that is not listed. */
export const catalogueTest = (holds: (product: ProductInfo) => unknown): ProductTest => (pid, cid) => {
  const product = findProduct(pid, cid);
  return !!product && !!holds(product);
};

/** The appearance number; 0 for a product that is not listed. */
export const kindOf = (product: ProductInfo | undefined): number => Number(product?.deviceType ?? 0);

export const can = (product: ProductInfo, functionId: number): boolean => !!product.functions?.includes(functionId);

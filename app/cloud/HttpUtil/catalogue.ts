import { AppGlobals } from '../../core/AppGlobals';
import { writeJson } from '../../core/ConfigStore';
import type { ProductInfo } from '../../core/types/cloud';
import { loadProducts } from '../../mesh/PidCidCache';
import { newGet } from './retrying';
import { getPid } from '../../mesh/MeshUtil/productLists';

let underWay: Promise<boolean> | undefined;

async function download(): Promise<boolean> {
  const outcome = await newGet<{ productInfoS?: ProductInfo[] }>(AppGlobals.PID_CID_URL);
  const products = outcome.ok ? outcome.reply.productInfoS : undefined;
  if (!Array.isArray(products)) return false;
  writeJson('apperance', products);
  loadProducts(products);
  getPid();
  return true;
}

/**
 * Fetches the product catalogue, and answers whether it came; without a list in the reply the present
 * one stays. Whoever asks during a download gets the outcome of that one.
 */
export function getCidPidInfo(): Promise<boolean> {
  underWay ??= download().finally(() => {
    underWay = undefined;
  });
  return underWay;
}

import { AppGlobals } from '../../core/AppGlobals';
import { writeJson } from '../../core/ConfigStore';
import type { ProductInfo } from '../../core/types/cloud';
import { DeviceFunctionTable, type FeatureRow } from '../../mesh/devices/DeviceFunctionTable';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { getPid } from '../../mesh/devices/productLists';
import { newGet } from './retrying';

let underWay: Promise<boolean> | undefined;

async function download(): Promise<boolean> {
  const outcome = await newGet<{ productInfoS?: ProductInfo[] }>(AppGlobals.PID_CID_URL);
  const products = outcome.ok ? outcome.reply.productInfoS : undefined;
  if (!Array.isArray(products) || !products.length) return false;
  writeJson('apperance', products);
  loadProducts(products);
  getPid();
  return true;
}

/**
 * Fetches the product catalogue, and answers whether it came; without products in the reply the
 * present ones stay. Whoever asks during a download gets the outcome of that one.
 */
export function getCidPidInfo(): Promise<boolean> {
  underWay ??= download().finally(() => {
    underWay = undefined;
  });
  return underWay;
}

/** Fetches which firmware can do what; without a table in the reply the present one stays. */
export async function initDevicesFunction(): Promise<void> {
  const outcome = await newGet<{ deviceFunctionS?: FeatureRow[] }>(AppGlobals.DEVICE_FUNCTION_URL);
  const table = outcome.ok ? outcome.reply.deviceFunctionS : undefined;
  if (Array.isArray(table)) DeviceFunctionTable.load(table);
}

import { AppGlobals } from '../../core/AppGlobals';
import { writeJson } from '../../core/ConfigStore';
import { list, maybe, number, numberKey, numbers, record, text } from '../../core/shape';
import type { ProductInfo } from '../../core/types/cloud';
import { DeviceFunctionTable, type FeatureRow } from '../../mesh/devices/DeviceFunctionTable';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { getPid } from '../../mesh/devices/productLists';
import { reply } from '../replies';
import { newGet } from './retrying';

/** Attributes are optional, as the app checks which ones a product has. */
const catalogue = reply({
  productInfoS: list(record<ProductInfo>({
    companyId: number,
    productId: numberKey,
    deviceType: text,
    functions: list(number),
    attributes: maybe(record<ProductInfo['attributes']>({
      switches: number,
      gatewayType: maybe(text),
      curtainType: maybe(text),
      units: number,
      convertibleProductIds: maybe(list(number)),
      sensor: maybe(record({})),
      maxPower: number,
      panel: maybe(record({ layout: maybe(text) })),
      light: maybe(record({
        loops: maybe(list(text)), layout: maybe(text), powers: maybe(list(record({ power: number, percent: number }))),
        pwmFreqs: maybe(list(number)), autoColorTemperatureDemo: maybe(numbers), colorTemperatureMode: maybe(numbers),
      })),
    })),
  })),
});

const features = reply({
  deviceFunctionS: list(record<FeatureRow>({
    appid: numberKey, function: text, startVersionMajor: number, startVersionMinor: number, endVersionMajor: number, endVersionMinor: number,
  })),
});

let underWay: Promise<boolean> | undefined;

async function download(): Promise<boolean> {
  const outcome = await newGet(AppGlobals.PID_CID_URL, catalogue);
  const products = outcome.ok ? outcome.reply.productInfoS : undefined;
  if (!products?.length) return false;
  writeJson('apperance', products);
  loadProducts(products);
  getPid();
  return true;
}

/**
 * Fetches the product catalogue. Resolves with true if it arrived; without products in the reply the current ones stay.
 * A call during a download gets the result of that download.
 */
export function getCidPidInfo(): Promise<boolean> {
  underWay ??= download().finally(() => {
    underWay = undefined;
  });
  return underWay;
}

/** Fetches which features each firmware supports. Resolves with false if the reply has no table; the present one then stays. */
export async function initDevicesFunction(): Promise<boolean> {
  const outcome = await newGet(AppGlobals.DEVICE_FUNCTION_URL, features);
  const table = outcome.ok ? outcome.reply.deviceFunctionS : undefined;
  if (table) DeviceFunctionTable.load(table);
  return !!table;
}

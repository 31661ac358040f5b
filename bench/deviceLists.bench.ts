import { AppGlobals } from '../app/core/AppGlobals';
import type { BridgeDevice } from '../app/core/types/mesh';
import { MeshUtil } from '../app/home/MeshUtil';
import { loadProducts } from '../app/mesh/devices/PidCidCache';
import { readPayload } from '../app/mesh/QxBleApi/payloads';
import { serverCatalogue } from '../sim/data/products';
import { makeHome } from './home';
import { expectRatio, measure } from './measure';

/** `rebuild` processes a new report of the mesh: the home's units, then every list that screens show. */
function rebuilding(unitCount: number) {
  const { report, open } = makeHome(unitCount);
  const devices = JSON.parse(report) as BridgeDevice[];
  const rebuild = () => {
    open();
    MeshUtil.initAllDevicesData(devices);
    MeshUtil.publishUnits();
  };
  rebuild();
  expect(AppGlobals.ALL_DEVICES_UNITS.length).toBeGreaterThanOrEqual(unitCount);
  return { report, rebuild };
}

test('the time to rebuild the device lists grows no faster than the home', () => {
  loadProducts(serverCatalogue());
  const small = rebuilding(1000);
  const large = rebuilding(4000);
  const ms = measure({ parse: () => JSON.parse(small.report), read: () => readPayload('allDevices', small.report), small: small.rebuild, large: large.rebuild });
  expectRatio('Parsing the report of 1,000 units and putting it right against parsing it', ms.read, ms.parse, 5);
  expectRatio('Rebuilding the lists of 1,000 units against parsing their report', ms.small, ms.parse, 3);
  expectRatio('Rebuilding the lists of 4,000 units against those of 1,000', ms.large, ms.small, 5);
});

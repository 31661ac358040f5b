import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { COMPANY, product, useProducts } from '../../mesh/devices/catalogue.fixture';
import { putUnits } from '../../mesh/devices/units';
import { openCloudHome, type CloudHomeFixture } from '../cloudHome.fixture';
import { registerUnit } from './registerUnit';

const SWITCH = 'AA:BB:CC:00:00:01';

let at: CloudHomeFixture;
beforeEach(async () => {
  RecordingBridge.install();
  at = await openCloudHome();
});
afterEach(() => {
  putUnits([]);
  return at.close();
});

test.each<[who: string, isNew: boolean, groups: number[]]>([
  ['that the user has just added are recorded in the chosen room', true, [0, 3]],
  ['that have another room on the mesh by now are recorded there', false, [0, 5]],
])('buttons %s', async (_, isNew, groups) => {
  const buttons = { controlId: SWITCH, index: 2, name: 'Door', apperanceType: 'switch', group: [0, 3], pid: 1, cid: 1, appId: 1 } as DeviceUnitRecord;
  putUnits([{ ...buttons, group: [0, 5] }]);
  await registerUnit(buttons, { sort: 1, isNew }, () => true);
  expect(at.home.unitGroups.filter(({ bdAddr }) => bdAddr === SWITCH).map(({ groupId }) => groupId)).toEqual(groups);
});

test('a remote that is recorded before the user has named it has the names that are printed on its keys', async () => {
  useProducts(product(127, AppGlobals.APPEARANCE_MOTORIZED_SWITCH, [], { switches: 6, panel: { layout: 'layout1Switch6' } }));
  const remote = { controlId: SWITCH, index: 0, name: SWITCH, apperanceType: 'switch', group: [], pid: 127, cid: COMPANY, appId: 1 } as unknown as DeviceUnitRecord;
  await registerUnit(remote, { sort: 1 }, () => true);
  const names = at.home.buttons.filter(({ bdAddr }) => bdAddr === SWITCH).sort((a, b) => a.index - b.index).map(({ name }) => name);
  expect(names).toEqual(['3', '4', '1', '2', 'Rhythm mode', 'Switching']);
});

import { LumenoSwitchBtnConfig } from '../../commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonTargetItem } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { panelBacklight } from '../../mesh/frames/panels';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { type CloudHomeFixture, openCloudHome } from '../cloudHome.fixture';
import { destinations } from '../configuration/buttonRecord';
import { readPanelSettings } from './panelSettings';

/** "Kitchen switch": two loads, and the panel itself as the third unit. */
const PANEL = 'C8:2B:03:E9:00:0D';
const found = (pid: number, units: number) => ({ btAddr: 'C8:2B:00:00:00:77', pid, cid: 32771, level: 1, units });

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  loadProducts(AppGlobals.APPERANCE);
});
afterEach(() => at.close());

const own = () => at.home.units.filter(({ bdAddr }) => bdAddr === PANEL).sort((a, b) => a.unit - b.unit);
const kinds = () => own().map(({ appearanceType }) => appearanceType);

async function settle(pid: number, units: number): Promise<boolean | undefined> {
  const settings = await readPanelSettings(PANEL, found(pid, units));
  return settings.error === undefined ? settings.settle?.() : undefined;
}

/** Makes the panel one that can also be a sensor: its own unit then comes after two sensors. */
function addSensors(): void {
  const itself = own()[2];
  itself.unit = 4;
  at.home.unitGroups.filter(({ bdAddr, unit }) => bdAddr === PANEL && unit === 2).forEach(link => (link.unit = 4));
  for (const unit of [2, 3]) at.home.units.push({ ...itself, unit, name: 'Sensor', appearanceType: 'sensor', attr: {} });
  at.home.devices.find(({ bdAddr }) => bdAddr === PANEL)!.units = 4;
}

test.each<[string, () => void, pid: number, loads: number, kinds: string[], units: number]>([
  ['sensors that the new one lacks', addSensors, 27, 2, ['light', 'light', 'switch'], 2],
  ['loads that the new one lacks', () => {}, 82, 1, ['switch'], 1],
  ['sensors that the new one has too', addSensors, 26, 2, ['light', 'light', 'sensor', 'sensor', 'switch'], 4],
])('a panel keeps its own record if the old panel had %s', async (_, prepare, pid, loads, expected, units) => {
  prepare();
  expect(await settle(pid, loads)).toBe(true);
  expect([kinds(), own().at(-1)!.name]).toEqual([expected, 'Kitchen switch']);
  expect(at.home.devices.find(({ bdAddr }) => bdAddr === PANEL)).toMatchObject({ units });
});

test('keys that only the new panel has can be named, too', async () => {
  const names = () => at.home.buttons.filter(({ bdAddr }) => bdAddr === PANEL).map(({ name }) => name).sort();
  const before = names();
  expect(await settle(82, 0)).toBe(true);
  expect([before, names()]).toEqual([['1', '2', '3', '4'], ['1', '2', '3', '4', '5', '6', '7', '8']]);
});

test('if the server rejects the new unit number of the panel, the old one stays and no success is reported', async () => {
  at.installation.faults.push({ route: `PUT /api-home/v5/homes/lakeside/meshs/devices/bdAddr/${PANEL}/units/unit/3`, kind: 'error', value: 'Try later' });
  expect(await settle(25, 3)).toBe(false);
  expect(own()[2]).toMatchObject({ unit: 2, appearanceType: 'switch', name: 'Kitchen switch' });
});

/** Returns the commands that the new panel receives. */
async function told(): Promise<unknown[]> {
  const bridge = RecordingBridge.install();
  const settings = await readPanelSettings(PANEL, found(27, 2));
  if (settings.error === undefined) settings.writes.forEach(write => write());
  return bridge.sent().map(call => call.at(-1));
}

test('the backlight of a new panel stays on if no brightness was saved', async () => {
  const lit = (percent: number) => panelBacklight.set({ backlight: BleUtil.percent2Level(percent) });
  own()[2].attr = { panel: { bgLevel: 40 } };
  expect(await told()).toContainEqual(lit(40));
  own()[2].attr = { panel: { bgLevel: 0 } };
  expect(await told()).not.toContainEqual(lit(0));
});

test('keys do the same on the new panel: two scenes, a curtain that stops when the key is held', async () => {
  const [curtain] = at.home.units.filter(({ appearanceType }) => appearanceType === 'curtain');
  const { bdAddr, pid, cid } = curtain;
  const blind: ButtonTargetItem = { controlId: bdAddr, index: 0, isGroup: false, apperanceType: 'curtain', pid, cid };
  const scenes = [5, 6].map((sceneId, sort): ButtonTargetItem => ({ apperanceType: 'scene', sceneId, name: '', delayTime: 0, sort }));
  const { BTN_FUNC_CUSTOM: CUSTOM, BTN_FUNC_ONOFF_TOGGLE: TOGGLE } = AppGlobals;
  const keys = at.home.buttons.filter(key => key.bdAddr === PANEL);
  keys[0].cmds = [{ function: CUSTOM, dests: destinations(scenes, CUSTOM, 0) }];
  keys[1].cmds = [{ function: TOGGLE, dests: destinations([blind], TOGGLE, 3) }];
  expect(await told()).toEqual(expect.arrayContaining([
    LumenoSwitchBtnConfig.multiCmdDevicesGroup(0, scenes), LumenoSwitchBtnConfig.oneCmdDevicesGroups(1, [blind], TOGGLE, 3, true),
  ]));
});

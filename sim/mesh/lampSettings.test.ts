import { LightModeUtil } from '../../app/commands/LightModeUtil';
import { LightUtil } from '../../app/commands/LightUtil';
import { PinUtil } from '../../app/commands/PinUtil';
import { PowerActionUtil } from '../../app/commands/PowerActionUtil';
import { RuverizUtil } from '../../app/commands/RuverizUtil';
import { TesmireUtil } from '../../app/commands/TesmireUtil';
import { lightFrequency, lightPower, pinAssignment } from '../../app/mesh/frames/lamps';
import { kestovaKeys, korrantLux, rhythmicMode, tesmireMode } from '../../app/mesh/frames/partnerDevices';
import { readPowerUpState } from '../../app/mesh/frames/powerUp';
import { type BridgeEventName, QxBleApi, replaceBridge } from '../../app/mesh/QxBleApi';
import { homes, unpacked } from '../data/homes';
import { join, phoneBridge } from './inProcess';
import { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

/** Whatever the app writes to a lamp must read back the same. */

const world = new MeshWorld(homes, { paceMs: 1 });
let phone: Phone;
const addressOf = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!.btAddr;
const strip = addressOf('Light strip');
const worktop = addressOf('Worktop');
const panel = addressOf('Door panel');

/** Sends a request and returns the first answer. */
function answer(event: BridgeEventName, ask: () => void): Promise<{ data: number[] }> {
  return new Promise(resolve => {
    const off = QxBleApi.on(event, payload => {
      off();
      resolve(payload as { data: number[] });
    });
    ask();
  });
}

beforeAll(async () => {
  replaceBridge(phoneBridge(world, taken => { phone = taken; }));
  await join('1001', '4711');
});

afterAll(() => phone.switchOff());

test.each<[string, write: () => void, ask: () => void, read: (data: number[]) => unknown, expected: object]>([
  ['frequency', () => LightUtil.setLightFreq(strip, 16000), () => LightUtil.getLightFreq(strip), lightFrequency.read, { value: { frequency: 16000 } }],
  ['wiring', () => PinUtil.setPin(strip, [2, 1, 3, 5, 4]), () => PinUtil.getPin(strip), pinAssignment.read,
    { value: { wiring: { factory: [1, 2, 3, 4, 5], present: [2, 1, 3, 5, 4] } } }],
  ['Tesmire mode of a unit', () => TesmireUtil.tesmireModeSet(worktop, 2, 1), () => TesmireUtil.tesmireModeGet(worktop, 2), tesmireMode.read, { value: { mode: 1 } }],
  ['Tesmire mode of the unit beside it', () => {}, () => TesmireUtil.tesmireModeGet(worktop, 1), tesmireMode.read, { value: { mode: 0 } }],
  ['rhythm mode of a group', () => TesmireUtil.tempRhythmicModeGroupSet(0, 3), () => TesmireUtil.tempRhythmicModeGet(strip, 0), rhythmicMode.read, { value: { mode: 3 } }],
  ['measured light', () => RuverizUtil.setKorrantLux(strip), () => RuverizUtil.getKorrantLux(strip), korrantLux.read, { value: { lux: 320 } }],
  ['keys', () => LightUtil.setKestovaKey(panel, [1, 0, 1]), () => LightUtil.getKestovaKey(panel), kestovaKeys.read, { value: { keys: [1, 0, 1] } }],
  ['power', () => LightUtil.setLightPower(worktop, 3, 150), () => LightUtil.getLightPower(worktop), lightPower.read, { 0: 0, 3: 150 }],
])('a lamp setting reads back as written: %s', async (_, write, ask, read, expected) => {
  write();
  // Let the lamps confirm the write first: they answer in the order of the requests.
  await new Promise(resolve => setTimeout(resolve, 2));
  const { data } = await answer('onVendorDataReceived', ask);
  expect(read(data)).toMatchObject(expected);
});

test.each<[string, write: () => void, expected: object]>([
  ['the factory default', () => {}, { type: 1 }],
  ['on', () => PowerActionUtil.powerSet(strip, 0, 3, true, true, true, 0, 0, 0, 0, -1, true), { type: 3 }],
  ['a colour', () => PowerActionUtil.powerSet(strip, 0, 4, true, true, true, 300, 400, 0, 0, 6550, true), { type: 4, level: 6550, hue: 300, saturation: 400 }],
  ['off, set for its group', () => PowerActionUtil.groupPowerSet(0, 2, false, true, true, 0, 0, 0, 0, 0, false), { type: 2 }],
])('the power-up state of a lamp reads back as written: %s', async (_, write, expected) => {
  write();
  const { data } = await answer('onPowerupStateChanged', () => PowerActionUtil.getPowerSetting(strip, 0));
  expect(readPowerUpState(data)).toEqual(expected);
});

test('a lamp reports its running light mode and its sensing', async () => {
  LightModeUtil.lightModeControl(strip, 1, LightModeUtil.LIGHT_MODE_ID10);
  expect(await answer('onLightModeRunningStatus', () => LightModeUtil.getLightMode(strip))).toEqual({ running: 1, index: 73 });
  expect(await answer('onSensorSettingChanged', () => RuverizUtil.sensorSettingOnOffByKorrant(strip, 0, false, 2))).toMatchObject({ sensorProperty: 2, onoff: 0 });
});

test('a lamp that waits to be added can be lit up alone', () => {
  const [{ btAddr }] = unpacked;
  const levels = () => [...world.nearby.values()].map(({ units: [unit] }) => unit.state.level);
  LightUtil.controlScanDevices(btAddr, true);
  expect(levels()).toEqual(unpacked.map((_, i) => (i ? 0 : 32767)));
  LightUtil.controlScanDevices(btAddr, false);
  expect(levels()).toEqual(unpacked.map(() => 0));
});

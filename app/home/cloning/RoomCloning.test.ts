import { homes } from '../../../sim/data/homes';
import { join, phoneBridge } from '../../../sim/mesh/inProcess';
import { MeshWorld } from '../../../sim/mesh/MeshWorld';
import { sense } from '../../../sim/mesh/movement';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { initAllDevicesData } from '../../mesh/devices/allDevices';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { QxBleApi, replaceBridge } from '../../mesh/QxBleApi';
import { type CloudHomeFixture, openCloudHome, settled } from '../cloudHome.fixture';
import { ServerUtil } from '../data/ServerUtil';
import { onVendorDataReceived } from '../replies';
import { RoomCloning, type CloneStep } from './RoomCloning';
import { chosenAmong, sourceRows, type CloneSourceRow } from './sourceRows';

/** The project "hillcrest" has in its lounge a scene for two lamps, which a panel and a sensor recall. */

const LOUNGE = 1;
const BEDROOM = 3;

let at: CloudHomeFixture;
let world: MeshWorld;
const told = new Map<number, string>();
feedback.watch(() => {
  const { toast } = feedback.get();
  if (toast) told.set(toast.id, toast.text);
});
/** Returns the messages that the user has seen since the last call. */
const read = () => {
  const texts = [...told.values()];
  told.clear();
  return texts;
};

const device = (meshId: string, name: string) => [...world.meshes.get(meshId)!.devices.values()].find(({ state }) => state.name === name)!;
const lamp = (name: string) => device('1001', name).units[0].state;
const project = () => at.cloud.home('hillcrest')!;

/** The rows of the room with the chosen targets, by name. */
function choose(targets: Record<string, string>): CloneSourceRow[] {
  return sourceRows(LOUNGE, project().units, project().unitGroups).map(row => {
    const target = targets[row.name] && device('1001', targets[row.name]);
    if (!target) return row;
    const { btAddr, state: { name, pid, cid } } = target;
    return { ...row, cloneControlId: btAddr, cloneIndex: 0, cloneName: name, cloneRoomId: BEDROOM, clonePid: pid, cloneCid: cid };
  });
}

beforeEach(async () => {
  at = await openCloudHome();
  world = new MeshWorld(homes, { paceMs: 1, secondMs: 1000 });
  replaceBridge(phoneBridge(world));
  loadProducts(AppGlobals.APPERANCE);
  QxBleApi.on('onVendorDataReceived', onVendorDataReceived);
  await join('1001', '4711');
  AppGlobals.ALL_DEVICES = [...world.meshes.get('1001')!.devices.values()].map(one => one.record());
  initAllDevicesData(AppGlobals.ALL_DEVICES);
  await ServerUtil.loadHomeUnits();
  hideToast();
  read();
  at.arrived();
});
afterEach(() => at.close());

const everything = { 'Fireplace light': 'Bed light', 'Side lamp': 'Reading lamp left', 'Lounge panel': 'Door panel', 'Lounge sensor': 'Hallway sensor' };

const plan = async (targets: Record<string, string>) => (await new RoomCloning('hillcrest', LOUNGE, chosenAmong(choose(targets))).plan())!;

/** Runs the steps and returns the result of each by name. */
async function copy(steps: readonly CloneStep[]): Promise<Record<string, boolean>> {
  const ends: Record<string, boolean> = {};
  for (const step of steps) ends[step.name] = await step.copy();
  await settled();
  return ends;
}

const welcomes = () => at.home.scenes.filter(({ name }) => name === 'Welcome');

function press(name: string, key: number): void {
  device('1001', name).press(key);
  device('1001', name).release(key);
}

test('a scene is copied together with the key and the sensor that recall it', async () => {
  expect(await copy(await plan(everything))).toEqual({ Welcome: true, 'Door panel': true, 'Hallway sensor': true });
  expect(read()).toEqual([]);
  expect(welcomes()).toMatchObject([{ groupId: BEDROOM, icon: 0, sort: 258, items: [{ name: 'Bed light', hue: 3640 }, { name: 'Reading lamp left', level: 70 }] }]);
  const [{ sceneId }] = welcomes();
  expect(world.meshes.get('1001')!.state.sceneNames[sceneId]).toBe('Welcome#3');
  const { btAddr } = device('1001', 'Hallway sensor');
  expect(at.home.sensors.filter(({ bdAddr }) => bdAddr === btAddr)).toMatchObject([{ unit: 0, destType: 'scene', destScene: sceneId, step1Time: 60 }]);

  const shown = () => [lamp('Bed light').hue, lamp('Reading lamp left').level];
  const dark = shown();
  press('Door panel', 7);
  const lit = shown();
  expect([dark, lit]).toEqual([[0, 0], [3640, 45850]]);
  for (const name of ['Bed light', 'Reading lamp left']) Object.assign(lamp(name), { hue: 0, level: 0 });
  sense(device('1001', 'Hallway sensor'))?.forget();
  expect(shown()).toEqual(lit);
});

test('if copying a scene fails, its key and sensor fail too, and all can be retried', async () => {
  const steps = await plan(everything);
  at.installation.faults.push({ route: 'PUT /api-home/v5/homes/lakeside/scenes', kind: 'error', value: 'Full', times: 1 });
  expect(await copy(steps)).toEqual({ Welcome: false, 'Door panel': false, 'Hallway sensor': false });
  expect(read()).toEqual(['Full', 'Full', 'Full']);
  expect(await copy(steps)).toEqual({ Welcome: true, 'Door panel': true, 'Hallway sensor': true });
  expect(welcomes()).toHaveLength(1);
});

test('two panels with the same target are two steps', async () => {
  const steps = await plan({ 'Lounge panel': 'Door panel', 'Lounge screen': 'Door panel' });
  expect([steps.length, new Set(steps.map(({ controlId, index }) => `${controlId} ${index}`)).size]).toEqual([2, 2]);
});

test('a failed step reports its error, and the other steps continue', async () => {
  const steps = await plan(everything);
  device('1001', 'Door panel').isOffline = true;
  at.installation.faults.push({ route: 'GET /api-home/v5/homes/hillcrest/devices/sensors', kind: 'error', value: 'Closed' });
  const later = setTimeout;
  const hurry = jest.spyOn(globalThis, 'setTimeout').mockImplementation(((act: () => void, ms = 0) => later(act, ms / 50)) as typeof setTimeout);
  expect(await copy(steps)).toEqual({ Welcome: true, 'Door panel': false, 'Hallway sensor': false });
  // After one timeout, the panel's other keys are not tried.
  expect(read()).toEqual(['Operation failed', 'Closed']);
  hurry.mockRestore();
});

test('keys and sensors aren\'t copied without their lamps, and nothing is if the project can\'t be read', async () => {
  at.arrived();
  expect(await copy(await plan({ 'Lounge panel': 'Door panel', 'Lounge sensor': 'Hallway sensor' }))).toEqual({ 'Door panel': false, 'Hallway sensor': false });
  expect(read()).toEqual(['Please select a device', 'Please select a device']);
  at.installation.faults.push({ route: 'GET /api-home/v5/homes/hillcrest/scenes', kind: 'error', value: 'Closed' });
  expect([await plan(everything), read(), at.written()]).toEqual([undefined, ['Closed'], []]);
});

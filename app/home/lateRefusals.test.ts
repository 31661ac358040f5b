import { RecordingBridge } from '../mesh/QxBleApi/recording';
import { AppGlobals } from '../core/AppGlobals';
import { type CloudHomeFixture, openCloudHome } from './cloudHome.fixture';
import { deleteArea, recordMove, renameArea } from './configuration/changeAreas';
import { keepButtonName } from './configuration/buttonRecord';
import { changePlainScene } from './scenes/editPlainScene';
import { deletePlainScene } from './scenes/plainScenes';

let at: CloudHomeFixture;
beforeEach(async () => {
  RecordingBridge.install();
  at = await openCloudHome();
});
afterEach(() => at.close());

const scene = { sceneId: 1, name: 'Evening', groupId: 0 };

test.each<[string, () => Promise<string | undefined>]>([
  ['moving a device', () => recordMove('C8:2B:03:E9:00:05', '1001')],
  ['renaming an area', () => renameArea('1', 'Garden')],
  ['deleting an area', () => deleteArea('1002')],
  ['deleting a scene', () => deletePlainScene(scene)],
  ['renaming a scene', () => changePlainScene(1, scene)],
  ['renaming a key', () => keepButtonName('C8:2B:03:E9:00:0D', 1, 'Reading')],
])('an error of the server is only returned if the user is still in the home: %s', async (_, change) => {
  for (const method of ['PUT', 'DELETE']) at.installation.faults.push({ route: `${method} /`, kind: 'error', value: 'refused' });
  const refusals = [await change()];
  const late = change();
  AppGlobals.UUID = 'hillcrest';
  refusals.push(await late);
  expect(refusals).toEqual(['refused', undefined]);
});

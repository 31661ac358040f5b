import { openCloudHome } from '../cloud/sync/cloudHome.fixture';
import { ConfigStore } from '../core/ConfigStore';
import { AdvanceSceneUtil } from './AdvanceSceneUtil';

test('the phone\'s copy of the scene document is the server\'s, and stays while that cannot be read', async () => {
  const at = await openCloudHome();
  const copies = () => ['Detail', 'Simple'].map(kind => ConfigStore.getValue(`lakesidemeshAdvanceScene${kind}`));
  Object.assign(at.home, { advanceSceneDetail: '{"schedule":[]}', advanceSceneSimple: '[]' });
  await AdvanceSceneUtil.getOldData();
  expect(copies()).toEqual(['{"schedule":[]}', '[]']);
  at.installation.faults.push({ route: '/api-home', kind: 'error' });
  await AdvanceSceneUtil.getOldData();
  expect(copies()).toEqual(['{"schedule":[]}', '[]']);
  await at.close();
});

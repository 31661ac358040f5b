import { AppGlobals } from '../../../core/AppGlobals';
import { feedback, hideToast } from '../../../core/feedback';
import { type CloudHomeFixture, openCloudHome, settled } from '../../../home/cloudHome.fixture';
import { network } from '../../../platform/network';
import { recordingNavigator } from '../../screen.fixture';
import { AreaManagement } from './AreaManagement';

let at: CloudHomeFixture;
let page: AreaManagement;

beforeEach(async () => {
  at = await openCloudHome();
  at.home.meshes = ['House', 'Garden', 'Barn'].map((name, index) => ({ uid: name, homeUid: 'lakeside', meshId: String(2001 + index), pwd: '1', name, sort: index + 1 }));
  page = new AreaManagement({}, recordingNavigator());
  page.mount();
  await settled();
  at.arrived();
});
afterEach(async () => {
  page.unmount();
  await at.close();
});

const onServer = () => [...at.home.meshes].sort((one, other) => one.sort! - other.sort!).map(({ name }) => name).join();
const area = (name: string) => page.state.areas.find(known => known.name === name)!;

test('saving the order of areas keeps what another phone has renamed, deleted or added meanwhile', async () => {
  page.startSorting();
  page.sorting.move(2, 0);
  at.home.meshes.find(({ name }) => name === 'House')!.name = 'Home';
  at.home.meshes = at.home.meshes.filter(({ name }) => name !== 'Garden');
  at.home.meshes.push({ uid: 'Lake', homeUid: 'lakeside', meshId: '2009', pwd: '1', name: 'Lake', sort: 4 });
  await page.sorting.save();
  expect([onServer(), page.state.sorted, feedback.get().toast?.text]).toEqual(['Barn,Home,Lake', undefined, 'Successful operation']);
});

test('without a network, saving the order of areas shows an error at once and sorting goes on', async () => {
  jest.spyOn(network, 'state').mockResolvedValueOnce({ type: 'NONE', isConnected: false });
  page.startSorting();
  await page.sorting.save();
  expect([at.arrived(), page.state.sorted?.length, feedback.get().toast?.text]).toEqual([[], 3, 'Please check the network!']);
});

test('no message about a saved order of areas shows after the user has switched to another home', async () => {
  hideToast();
  page.startSorting();
  const saved = page.sorting.save();
  AppGlobals.UUID = 'hillcrest';
  await saved;
  expect(feedback.get().toast).toBeUndefined();
});

test('confirming the deletion of an area deletes nothing after the user has switched to another home', async () => {
  at.home.devices.length = 0;
  await page.askToDelete(area('Garden'));
  expect(page.state.leaving?.name).toBe('Garden');
  const deleted = page.delete();
  AppGlobals.UUID = 'hillcrest';
  await deleted;
  expect(at.written()).toEqual([]);
});

test('the user is asked to confirm the deletion of one area at a time', async () => {
  at.home.devices.length = 0;
  await Promise.all([page.askToDelete(area('Garden')), page.askToDelete(area('Barn'))]);
  expect(page.state.leaving?.name).toBe('Garden');
});

test('an area that another phone has already deleted leaves the list', async () => {
  at.home.devices.length = 0;
  await page.askToDelete(area('Garden'));
  at.home.meshes = at.home.meshes.filter(({ name }) => name !== 'Garden');
  await page.delete();
  await settled();
  expect(page.state.areas.map(({ name }) => name)).toEqual(['House', 'Barn']);
});

import { ConfigStore } from '../../../core/ConfigStore';
import { feedback, hideToast } from '../../../core/feedback';
import { openCloudHome, settled, type CloudHomeFixture } from '../../../home/cloudHome.fixture';
import { files } from '../../../platform/files';
import { recordingNavigator } from '../../screen.fixture';
import { Project } from './Project';

let at: CloudHomeFixture;
let page: Project;
const navigator = recordingNavigator();
const toast = () => feedback.get().toast?.text;

beforeEach(async () => {
  at = await openCloudHome();
  hideToast();
  navigator.visited.length = 0;
  page = new Project({ name: 'Lakeside', homeUid: 'lakeside', type: 'remote', tag: 'LoginNoHome' }, navigator);
  page.mount();
  page.focus();
});
afterEach(async () => {
  page.unmount();
  await at.close();
});

test.each<[string, () => void, string | undefined]>([
  ['both', () => {}, undefined],
  ['no owner', () => (at.home.members[0].authorities = ['user']), 'The current household is not bound to a user'],
  ['no gateway', () => (at.home.gateways = []), 'The current home does not have a gateway, please add a HomeKit gateway first'],
  ['unknown to the server', () => at.installation.faults.push({ route: 'GET /cloud/api/home/v1/detail', kind: 'status', value: 500 }), 'Please check the network!'],
])('remote management asks for a code only if the home has an owner and a gateway: %s', async (_, arrange, message) => {
  arrange();
  await page.manageRemotely();
  expect([page.state.isAsking, toast()]).toEqual([!message, message]);
});

test('the code is not asked for once another page is in front', async () => {
  const asking = page.manageRemotely();
  page.blur();
  await asking;
  expect(page.state.isAsking).toBe(false);
});

test('a new code can be requested after a minute or after cancelling, and leaving stops the log-in', async () => {
  await page.sendCode();
  expect([page.state, toast()]).toMatchObject([{ ownerPhone: 'demo@lumeno.example', secondsLeft: 60 }, 'Verification code has been sent, please check']);
  page.hideQuestion();
  expect(page.isPending('countdown')).toBe(true);
  page.dropQuestion();
  expect([page.state, page.isPending('countdown')]).toEqual([{ isAsking: false, ownerPhone: '', secondsLeft: undefined }, false]);

  ConfigStore.putValue('homeUid', 'own');
  const checking = page.confirm(at.cloud.data.codes['demo@lumeno.example']);
  page.unmount();
  await checking;
  expect([navigator.visited, ConfigStore.getValue('homeUid')]).toEqual([[], 'own']);
});

test('a double tap exports the key names once, under the current name of the home', async () => {
  const saveForUser = jest.spyOn(files, 'saveForUser').mockResolvedValueOnce().mockRejectedValueOnce(new Error('no room'));
  at.home.name = 'Lakeside 2';
  await Promise.all([page.exportKeyNames(), page.exportKeyNames()]);
  expect([saveForUser.mock.calls.map(([{ title }]) => title), toast()]).toEqual([['Lakeside 2'], 'Successful operation']);
  await page.exportKeyNames();
  expect(toast()).toBe('no room');
  at.home.units = [];
  await page.exportKeyNames();
  expect(toast()).toBe('There are no panels in the current home');
  await settled();
});

import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { type CloudHomeFixture, openCloudHome, settled } from '../../home/cloudHome.fixture';
import { mayManage, mayRename, type HomeRole } from '../../home/members/homeMembers';
import { handOver } from '../homes/handOver';
import { HomeManagement } from '../homes/HomeManagement/HomeManagement';
import { recordingNavigator } from '../screen.fixture';
import { AddMember } from './AddMember/AddMember';
import { HomeMember } from './HomeMember/HomeMember';

let at: CloudHomeFixture;
let navigator: ReturnType<typeof recordingNavigator>;
let visited: string[];

beforeEach(async () => {
  at = await openCloudHome();
  AppGlobals.LOGIN_STATUS = 2;
  navigator = recordingNavigator();
  ({ visited } = navigator);
  hideToast();
});
afterEach(() => at.close());

const robin = () => at.home.members.find(({ userName }) => userName === 'member@lumeno.example');
const toast = () => feedback.get().toast?.text;

function open(userAuthority: HomeRole = 'owner'): HomeMember {
  const { uid, name, userName } = robin()!;
  const page = new HomeMember({ homeUid: 'lakeside', userUid: uid, name, phone: userName, authority: 'user', userAuthority }, navigator);
  page.mount();
  return page;
}

test.each<[viewer: HomeRole | undefined, member: HomeRole, renames: boolean, manages: boolean]>([
  ['owner', 'owner', true, false], ['owner', 'manage', true, true], ['owner', 'user', true, true],
  ['manage', 'owner', false, false], ['manage', 'manage', true, false], ['manage', 'user', true, true],
  ['user', 'manage', false, false], ['user', 'user', true, false],
  [undefined, 'user', false, false],
])('viewer %s and member %s: may rename %s, may manage %s', (viewer, member, renames, manages) => {
  expect([mayRename(viewer, member), mayManage(viewer, member)]).toEqual([renames, manages]);
});

test('a typed name goes with a new role; what was not touched here stays as another phone has made it', async () => {
  const page = open();
  page.setState({ name: 'Robbie' });
  page.choose('manage');
  await settled();
  expect(robin()).toMatchObject({ name: 'Robbie', authorities: ['manage', 'user'] });
  Object.assign(robin()!, { authorities: ['user'] });
  page.setState({ name: 'Rob' });
  await page.save();
  expect([robin(), toast()]).toMatchObject([{ name: 'Rob', authorities: ['user'] }, 'Successful operation']);
});

test('a role stands although the server\'s answer to it got lost', async () => {
  at.installation.faults.push({ route: 'PUT /cloud/api/homeUser/v1', kind: 'cut', times: 1 });
  const page = open();
  page.choose('manage');
  await settled();
  expect([page.state.authority, robin()!.authorities, toast()]).toEqual(['manage', ['manage', 'user'], 'Successful operation']);
});

test('a rejected role is reverted, and the reason is shown', async () => {
  at.installation.faults.push({ route: 'PUT /cloud/api/homeUser/v1', kind: 'error', value: 'not today' });
  const page = open();
  page.choose('manage');
  expect(page.state.authority).toBe('manage');
  await settled();
  expect([page.state.authority, toast()]).toEqual(['user', 'not today']);
});

test('a member who has become the owner meanwhile can\'t be changed or removed', async () => {
  const page = open();
  robin()!.authorities = ['owner', 'manage', 'user'];
  at.arrived();
  page.choose('manage');
  await page.remove();
  expect([at.written(), toast(), page.state.authority]).toEqual([[], 'Operation failed', 'user']);
});

test.each(['cut', 'error'] as const)('removing a member succeeds if only the response is lost, but not if the server refuses (%s)', async kind => {
  const page = open();
  const { uid } = robin()!;
  at.installation.faults.push({ route: `DELETE /cloud/api/homeUser/v1/${uid}`, kind, value: 'not today', times: 1 });
  await page.remove();
  const isRemoved = !robin();
  expect([isRemoved, toast(), visited]).toEqual(kind === 'cut' ? [true, undefined, ['back']] : [false, 'not today', []]);
});

test('the page of a member closes if another phone has removed them, with a message when changing a role', async () => {
  const pages = [open(), open()];
  at.home.members = at.home.members.filter(member => member !== robin());
  pages[0].focus();
  pages[0].choose('manage');
  await settled();
  expect([toast(), visited]).toEqual(['Somebody else has deleted it', ['back 1']]);
  await pages[1].remove();
  expect(visited).toEqual(['back 1', 'back']);
});

test('an ordinary member can\'t change roles or remove members', async () => {
  const page = open('user');
  at.arrived();
  page.choose('manage');
  await page.remove();
  page.setState({ authority: 'manage' });
  await page.save();
  expect(at.arrived()).toEqual([]);
});

test('two touches of the button invite once', async () => {
  at.home.members = at.home.members.filter(member => member !== robin());
  const page = new AddMember({ homeUid: 'lakeside' }, recordingNavigator());
  page.setState({ name: 'Robin', phone: 'member@lumeno.example ' });
  await Promise.all([page.nextStep(), page.nextStep()]);
  expect(at.cloud.data.invitations).toMatchObject([{ homeUserName: 'Robin', invitedUserName: 'member@lumeno.example', authorities: ['manage', 'user'] }]);
});

test('a home is transferred only once, and not if it has an owner by now', async () => {
  at.arrived();
  expect([await handOver('lakeside', 'Robin', 'member@lumeno.example'), at.written(), toast()]).toEqual([false, [], 'Current family owner:Alex']);
  at.home.members[0].authorities = ['server'];
  at.home.members.splice(1, 1);
  const touches = [1, 2].map(() => handOver('lakeside', 'Robin', 'member@lumeno.example'));
  expect([await Promise.all(touches), at.written().length]).toEqual([[true, false], 1]);
});

test('a home that was handed over while the app was open is listed as soon as its new owner looks for it', async () => {
  AppGlobals.HOME_LIST = [];
  const page = new HomeManagement({}, navigator);
  page.mount();
  await settled();
  expect(page.state.data).toContainEqual(expect.objectContaining({ name: 'Lakeside' }));
  page.unmount();
});

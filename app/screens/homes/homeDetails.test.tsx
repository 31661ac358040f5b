import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { feedback } from '../../core/feedback';
import { storeHome, storeKeys } from '../../core/store.fixture';
import { HomeMeshService } from '../../home/transports/HomeMeshService';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { isOnLan, setTransport } from '../../mesh/transport/transport';
import { recordingNavigator } from '../screen.fixture';
import { HomeDetails } from './HomeDetails/HomeDetails';
import { NetDetails } from './NetDetails';
import { RemovalQuestions } from './RemovalQuestions';

const GATEWAY = 'C8:2B:03:E9:00:0A';

let bridge: RecordingBridge;
/** What the server answers, by a part of the address. */
let replies: Record<string, unknown>;
const sent: string[] = [];

beforeEach(() => {
  bridge = RecordingBridge.install();
  replies = {};
  sent.length = 0;
  globalThis.fetch = async (address, init) => {
    sent.push(`${init?.method} ${String(address)}`);
    const found = Object.entries(replies).find(([part]) => String(address).includes(part));
    return new Response(JSON.stringify(found?.[1] ?? { result: false, error: 'refused' }));
  };
  storeKeys({ homeUid: 'home', using: '1001', data: '0' });
  storeHome('home', { homeGroup: { groups: [] } });
  Object.assign(AppGlobals, {
    UUID: 'home', MESH_ID: '1001', MESH_DEMO: 0, JOIN_MESH: 0, LOGIN_STATUS: 2, AUTHORITY: 'owner', HOME_LIST: [],
    HOME_MESH_LIST: [{ meshId: '1001', pwd: '4711', name: 'Area', uid: 'uid' }],
  });
});

const user = (userName: string, ...authorities: string[]) => ({ uid: userName, name: userName, userName, authorities });

async function open(uuid = 'home'): Promise<HomeDetails> {
  replies['home/v1/detail'] = { result: true, body: { config: '{}', version: 1, homeUsers: [user('service', 'server'), user('guest', 'other'), user('13800001111', 'owner')] } };
  replies['api/homeUser/v1'] = { result: true, body: [{ homeUid: uuid, homeUserUid: 'me', authorities: ['user'] }] };
  const page = new HomeDetails({ uuid, name: 'Home', meshs: [] }, recordingNavigator());
  page.mount();
  await page.load();
  return page;
}

test('owners come first, members with an unknown role count as ordinary, and the provider isn\'t listed', async () => {
  const page = await open();
  expect(page.state.members).toMatchObject([{ phone: '13800001111', authority: 'owner' }, { phone: 'guest', authority: 'user' }]);
  page.unmount();
});

test.each([['an emptied field', ''], ['another name', 'Hom']])('leaving a home requires typing its name: %s', async (_, typed) => {
  const page = await open();
  page.setState({ name: typed });
  await page.leave(typed);
  expect([feedback.get().toast?.text, sent.some(request => request.startsWith('DELETE'))]).toEqual(['Please enter the same family name', false]);
  page.unmount();
});

test.each([['home', ['0', '0', '0']], ['other', ['home', '1001', '{"groups":[]}']]])('leaving the home "%s" clears only the data of that home', async (uuid, stored) => {
  const page = await open(uuid);
  page.savedName = 'Home ';
  await page.leave('Home');
  expect([ConfigStore.getValue('homeUid'), ConfigStore.getValue('using'), ConfigStore.getValue(homeKey('home', 'homeGroup'))]).toEqual(stored);
  expect((page.navigation as ReturnType<typeof recordingNavigator>).visited).toEqual(['back']);
  page.unmount();
});

test('leaving a home succeeds if the user is no longer a member, even after a failed request', async () => {
  const page = await open();
  replies = { 'homeUser/v1/me': { result: false, error: 'home user not found' }, ...replies };
  await page.leave('Home');
  expect([feedback.get().toast?.text, ConfigStore.getValue('homeUid')]).toEqual(['home user not found', 'home']);
  replies['api/homeUser/v1'] = { result: true, body: [] };
  await page.leave('Home');
  expect(ConfigStore.getValue('homeUid')).toBe('0');
  page.unmount();
});

test('an ordinary member can\'t rename the home', async () => {
  const page = await open();
  const refused = jest.fn();
  const end = events.on('show_modal_tips', refused);
  page.setState({ name: 'Mine' });
  await page.rename();
  end();
  expect([refused.mock.calls.length, sent.some(request => request.startsWith('PUT'))]).toEqual([1, false]);
  page.unmount();
});

test('removing a home resets its gateway, then its devices, and then leaves the mesh', async () => {
  AppGlobals.AUTHORITY = 'serviceProvider';
  AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = GATEWAY;
  const page = await open();
  const remove = jest.spyOn(HomeApiV5Table, 'homeWithOwnerDelete').mockResolvedValueOnce({ error: 'captcha error' }).mockResolvedValue({});
  page.ask('removeOwned');
  await page.remove('000000');
  expect([feedback.get().toast?.text, page.state.question, AppGlobals.UUID]).toEqual(['captcha error', 'removeOwned', 'home']);
  bridge.sent();
  await page.remove('123456');
  const told = bridge.sent().map(([name]) => name).filter(name => ['vendorSend', 'deleteDevice', 'exitNet'].includes(name));
  expect([remove.mock.calls.length, told, AppGlobals.UUID, ConfigStore.getValue('homeUid')]).toEqual([2, ['vendorSend', 'deleteDevice', 'exitNet'], '', '0']);
  page.unmount();
});

test('the phone leaves a removed home only after the gateway could take the frames that free its devices', async () => {
  jest.spyOn(HomeApiV5Table, 'homeNoOwnerDelete').mockResolvedValue({});
  const page = await open();
  jest.useFakeTimers();
  setTransport('lan');
  bridge.sent();
  const removal = page.remove();
  await jest.advanceTimersByTimeAsync(500);
  expect([bridge.sent().some(([name]) => name === 'deleteDevice'), isOnLan(), AppGlobals.UUID]).toEqual([true, true, 'home']);
  await jest.advanceTimersByTimeAsync(1000);
  await removal;
  jest.useRealTimers();
  expect([isOnLan(), AppGlobals.UUID]).toEqual([false, '']);
  page.unmount();
});

test.each(['home', 'area'])('a removal answered after the user has moved to another %s deletes no device there', async place => {
  const leave = async () => {
    Object.assign(AppGlobals, place === 'home' ? { UUID: 'other', MESH_ID: '2002' } : { MESH_ID: '2002' });
    return {};
  };
  jest.spyOn(HomeMeshService, 'deleteMesh').mockImplementation(leave);
  jest.spyOn(HomeApiV5Table, 'homeNoOwnerDelete').mockImplementation(leave);
  AppGlobals.JOIN_MESH = 1;
  setTransport('bluetooth');
  const area = new NetDetails({ name: 'Area', netId: '1001', password: '4711', homeUid: 'home' }, recordingNavigator());
  area.mount();
  await area.remove();
  area.unmount();
  expect([AppGlobals.MESH_ID, bridge.sent().filter(([name]) => name === 'deleteDevice')]).toEqual(['2002', []]);
  if (place === 'area') return;
  Object.assign(AppGlobals, { UUID: 'home', MESH_ID: '1001' });
  const page = await open();
  await page.remove();
  page.unmount();
  expect([AppGlobals.UUID, bridge.sent().filter(([name]) => name === 'deleteDevice')]).toEqual(['other', []]);
});

test('an area can be removed only from within, and only by users with the right to do so', async () => {
  const remove = jest.spyOn(HomeMeshService, 'deleteMesh').mockClear();
  const area = new NetDetails({ name: 'Area', netId: '1001', password: '4711', homeUid: 'home' }, recordingNavigator());
  await area.remove();
  expect([feedback.get().toast?.text, remove.mock.calls]).toEqual(['Please join the network first', []]);
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'user' });
  await area.remove();
  expect(remove.mock.calls).toEqual([]);
});

test('each of the two removal questions can be confirmed only after ten seconds', () => {
  jest.useFakeTimers();
  const onConfirm = jest.fn();
  render(<RemovalQuestions onClose={() => {}} onConfirm={onConfirm} />);
  const pass = (seconds: number) => {
    for (let second = 0; second < seconds; second++) act(() => jest.advanceTimersByTime(1000));
  };
  for (let question = 0; question < 2; question++) {
    pass(3);
    fireEvent.press(screen.getByRole('button', { name: 'Confirm(7)s' }));
    pass(7);
    expect(onConfirm).not.toHaveBeenCalled();
    fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
  }
  expect(onConfirm).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});

import { knownRole } from '../../cloud/HttpUtil/home';
import { MqttClientUtil } from '../../cloud/MqttClientUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { feedback } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { session } from '../../core/session';
import { storeHome, storeKeys } from '../../core/store.fixture';
import { type CloudHomeFixture, hear, openCloudHome, settled } from '../../home/cloudHome.fixture';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { recordingNavigator } from '../screen.fixture';
import { Account } from './Account';
import { BusyTip, hideBusy, showBusy } from './busy';
import { FindPwd } from './FindPwd';
import { logOut, logOutAtOnce } from './leaveToLogin';
import { Login } from './Login/Login';
import { LogoutAccount } from './LogoutAccount/LogoutAccount';
import { Register } from './Register/Register';
import { ReLogin } from './ReLogin/ReLogin';

jest.mock('../../cloud/MqttClientUtil/operations', () => ({ mqttStart: jest.fn(), mqttClose: jest.fn(), mqttSubscribe: jest.fn(), mqttUnsubscribe: jest.fn() }));
jest.mock('../../core/pause', () => ({ pause: async () => {} }));

const bridge = RecordingBridge.install();
let fixture: CloudHomeFixture;

beforeEach(async () => {
  jest.clearAllMocks();
  MessageCatalog.locale = 'en';
  fixture = await openCloudHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, LOGIN_STATUS: 2, IS_THEME_IMAGE_LOCAL: true });
  storeKeys({ phone: 'demo@lumeno.example', password: 'demo1234', homeUid: 'lakeside', using: '1001' });
  storeHome('lakeside', { homeGroup: { groups: [] } });
});
afterEach(() => fixture.close());

const toast = () => feedback.get().toast?.text;
const account = { account: 'demo@lumeno.example', password: 'demo1234', hasConsent: true };

async function logIn(state: Partial<Login['state']>) {
  const navigator = recordingNavigator();
  const page = new Login({}, navigator);
  page.mount();
  page.setState({ ...account, ...state });
  await page.submit();
  await settled();
  page.unmount();
  return navigator.visited;
}

test.each([
  [{ account: '', password: '', hasConsent: false }, 'Please enter account'],
  [{ password: '', hasConsent: false }, 'Please enter the password'],
  [{ hasConsent: false }, 'Please tick to agree to the terms of service'],
  [{ password: 'wrong' }, 'Wrong password'],
  [{ account: 'nobody@lumeno.example' }, 'The current user does not exist'],
])('a log-in with %j fails with "%s"', async (state, text) => {
  expect(await logIn(state)).toEqual([]);
  expect([toast(), feedback.get().busy]).toEqual([text, undefined]);
});

test('a log-in opens the home with a new session; the next one shows the form filled', async () => {
  session.hasExpired = true;
  AppGlobals.SKYFERN_ID = '';
  expect(await logIn({})).toEqual(['Main']);
  expect([AppGlobals.LOGIN_STATUS, session.hasExpired, isUnset(ConfigStore.getValue('token'))]).toEqual([2, false, false]);
  expect(AppGlobals.HOME_LIST.map(({ uuid }) => uuid)).toContain('lakeside');
  expect(MqttClientUtil.mqttStart).toHaveBeenCalled();
  expect(new Login({}, recordingNavigator()).state).toMatchObject({ account: account.account, password: account.password });
});

test('a space that was copied with the account doesn\'t count', async () => {
  expect([await logIn({ account: 'demo@lumeno.example ' }), ConfigStore.getValue('phone')]).toEqual([['Main'], 'demo@lumeno.example']);
});

test('a log-in loads the roles, so that owners have all rights as soon as their home opens', async () => {
  await logIn({});
  expect(knownRole('lakeside')).toBe('owner');
});

test('a service provider lands on their own page after the log-in', async () => {
  expect(await logIn({ account: 'service@lumeno.example' })).toEqual(['LoginNoHome']);
});

test.each(['/cloud/api/home/v1', '/cloud/api/customer/v1/detail'])('a log-in shows the server\'s reason and stays on the page if %s fails', async route => {
  fixture.installation.faults.push({ route, kind: 'error', value: 'under repair', times: 1 });
  expect(await logIn({})).toEqual([]);
  expect([toast(), feedback.get().busy]).toEqual(['under repair', undefined]);
});

test.each([
  ['/cloud/api/login/v2', 1],
  ['/cloud/api/customer/v1/detail', 2],
  ['/cloud/api/home/v1', 2],
])('a log-in reports a network error if %s loses %d responses, and succeeds if fewer are lost', async (route, times) => {
  if (times > 1) fixture.installation.faults.push({ route, kind: 'cut', times: times - 1 });
  expect(await logIn({})).toEqual(['Main']);
  fixture.installation.faults.push({ route, kind: 'cut', times });
  expect(await logIn({})).toEqual([]);
  expect([toast(), feedback.get().busy]).toEqual(['Please check the network!', undefined]);
});

test('a log-in fails with a message if the account has no type', async () => {
  fixture.cloud.data.accounts.find(({ name }) => name === account.account)!.customerType = '';
  expect(await logIn({})).toEqual([]);
  expect([toast(), feedback.get().busy]).toEqual([MessageCatalog.t('toast29'), undefined]);
});

describe('a log-in that is slow', () => {
  beforeEach(() => fixture.installation.faults.push({ route: '/cloud/api/login/v2', kind: 'slow', value: 40, times: 1 }));

  test.each(['at once', 'when the overlay has gone'])('opens the home once, even if the user presses again %s', async when => {
    const navigator = recordingNavigator();
    const page = new Login({}, navigator);
    page.mount();
    page.setState(account);
    const logIn = page.submit();
    if (when !== 'at once') {
      while (!feedback.get().busy) await Promise.resolve();
      hideBusy(page);
    }
    await Promise.all([logIn, page.submit()]);
    await settled();
    expect(navigator.visited).toEqual(['Main']);
    expect(fixture.installation.log.filter(({ what }) => what.endsWith('/api/login/v2'))).toHaveLength(1);
    page.unmount();
  });

  test('does not bring back a user who has left the page', async () => {
    const navigator = recordingNavigator();
    const page = new Login({}, navigator);
    page.mount();
    page.setState(account);
    const logIn = page.submit();
    while (!feedback.get().busy) await Promise.resolve();
    page.unmount();
    Object.assign(AppGlobals, { UUID: '1111', MESH_DEMO: 1, SKYFERN_ID: 'of another account' });
    await logIn;
    expect([navigator.visited, AppGlobals.MESH_DEMO, feedback.get().busy]).toEqual([[], 1, undefined]);
    expect(AppGlobals.SKYFERN_ID).toBe('of another account');
  });
});

test('a log-in after an expired session takes over nothing from the previous home', async () => {
  Object.assign(AppGlobals, { HOMEKIT_BTADDR: 'AA:BB:CC:00:00:0F', USING_PWD: '4711', ALL_DEVICES_UNITS: [{}] });
  await logIn({ account: 'member@lumeno.example' });
  expect(AppGlobals).toMatchObject({ UUID: '', HOMEKIT_BTADDR: '', USING_PWD: '', ALL_DEVICES_UNITS: [], JOIN_MESH: 0 });
});

test.each([['member@lumeno.example', false], [account.account, true]])('if the homes can\'t be loaded, a log-in of %s keeps the stored ones of the previous account: %s', async (name, isSame) => {
  storeKeys({ homeList: AppGlobals.HOME_LIST = [{ uuid: 'lakeside', name: 'Lakeside', homes: [{ meshId: '1001', password: '4711', name: 'Area' }] }] });
  storeKeys({ customer: 'owner', homeMesh: [] });
  session.hasExpired = true;
  fixture.installation.faults.push({ route: '/cloud/api/home/v1', kind: 'error', times: 1 });
  expect(await logIn({ account: name })).toEqual([]);
  const kept = (['homeList', 'homeMesh', 'customer', homeKey('lakeside', 'homeGroup')] as const).map(key => !isUnset(ConfigStore.getValue(key)));
  expect([AppGlobals.HOME_LIST.length > 0, ...kept]).toEqual(Array(5).fill(isSame));
  expect([ConfigStore.getValue('phone'), isUnset(ConfigStore.getValue('token'))]).toEqual([name, false]);
});

/** Nothing of the user before is left for the next one. */
function expectNothingLeft(): void {
  const keys = ['phone', 'token', 'password', 'customer', 'homeUid', 'using', 'homeList', 'homeMesh', homeKey('lakeside', 'homeGroup')] as const;
  expect(keys.filter(key => !isUnset(ConfigStore.getValue(key)))).toEqual([]);
  expect(AppGlobals).toMatchObject({ UUID: '', MESH_ID: '', USING_PWD: '', SKYFERN_ID: '', JOIN_MESH: 0, LOGIN_STATUS: 0, HOME_LIST: [] });
  expect(bridge.sent().map(([name]) => name)).toContain('exitNet');
  expect(MqttClientUtil.mqttClose).toHaveBeenCalled();
  expect(MqttClientUtil.mqttUnsubscribe).toHaveBeenCalledWith('server2app/homeEvent/lakeside');
}

describe('logging out', () => {
  const pressed = async () => {
    const navigator = recordingNavigator();
    await logOut(new Account({}, navigator));
    return navigator.visited;
  };

  test('clears everything once the server has ended the session', async () => {
    fixture.installation.faults.push({ route: '/cloud/v3/login/logout', kind: 'error', value: 'not now', times: 1 });
    expect([await pressed(), toast(), AppGlobals.UUID]).toEqual([[], 'not now', 'lakeside']);
    expect(await pressed()).toEqual(['top', 'Login']);
    expectNothingLeft();
  });

  test('stops once the session has ended, as another attempt would end that of the next log-in', async () => {
    fixture.installation.faults.push({ route: '/cloud/v3/login/logout', kind: 'cut', times: 1 });
    fixture.arrived();
    expect(await pressed()).toEqual(['top', 'Login']);
    expect(fixture.arrived()).toEqual(Array(2).fill('GET /cloud/v3/login/logout'));
  });

  test('doesn\'t wait for the server on a service provider\'s own page, but ends the session there too', async () => {
    const navigator = recordingNavigator();
    const reported = hear('network_error');
    logOutAtOnce(navigator);
    expect(navigator.visited).toEqual(['top', 'Login']);
    expectNothingLeft();
    await settled();
    expect([fixture.cloud.data.sessions, reported]).toEqual([{}, []]);
  });

  test('sends no request while a downloaded theme is in use', async () => {
    AppGlobals.IS_THEME_IMAGE_LOCAL = false;
    fixture.arrived();
    expect(await pressed()).toEqual(['top', 'Login']);
    expect(fixture.arrived()).toEqual([]);
    expectNothingLeft();
  });
});

test('a request still shows as pending after the overlay has gone, until it ends or the user leaves', async () => {
  jest.useFakeTimers();
  const shown = async (ms: number) => {
    await jest.advanceTimersByTimeAsync(ms);
    return [feedback.get().busy, !!feedback.get().isWaiting];
  };
  for (const end of [hideBusy, (page: Account) => page.unmount()]) {
    const page = new Account({}, recordingNavigator());
    page.mount();
    showBusy(page, BusyTip.PLEASE_WAIT);
    expect([await shown(9000), await shown(2000)]).toEqual([['Please wait', false], [undefined, true]]);
    end(page);
    expect(await shown(0)).toEqual([undefined, false]);
  }
  jest.useRealTimers();
});

test('an account is deleted only after its last six characters are typed', async () => {
  const navigator = recordingNavigator();
  const page = new LogoutAccount({}, navigator);
  for (const typed of ['', 'ample', 'Xample', 'elpmax']) {
    page.setState({ isAsking: true, typed });
    await page.confirm();
    expect(toast()).toMatch(/last six digits/);
  }
  expect([fixture.written(), navigator.visited]).toEqual([[], []]);
});

test('a double tap deletes an account once and clears all its data from the phone', async () => {
  const navigator = recordingNavigator();
  const page = new LogoutAccount({}, navigator);
  page.setState({ typed: account.account.slice(-6) });
  fixture.written();
  await Promise.all([page.confirm(), page.confirm()]);
  expect([fixture.written().length, navigator.visited]).toEqual([1, ['top']]);
  expectNothingLeft();
});

test('changing the password while logged in requires a new log-in', async () => {
  const navigator = recordingNavigator();
  fixture.cloud.sendCode(account.account);
  const page = new FindPwd({ phone: account.account, code: fixture.cloud.data.codes[account.account] }, navigator);
  for (const [state, text] of [
    [{ password: '7777777', nextPassword: 'x' }, /at least 8/], [{ password: '88888888', nextPassword: 'x' }, /enter the password/],
    [{ password: '88888888', nextPassword: '88888888' }, /changed successfully/],
  ] as const) {
    page.setState(state);
    await page.submit();
    expect(toast()).toMatch(text);
  }
  expect(navigator.visited).toEqual(['top', 'Login']);
  expectNothingLeft();
});

test('if the server rejects a new password, its reason is shown and the user stays logged in', async () => {
  const navigator = recordingNavigator();
  const page = new FindPwd({ phone: account.account, code: '000' }, navigator);
  page.setState({ password: '88888888', nextPassword: '88888888' });
  await page.submit();
  expect([navigator.visited, toast(), AppGlobals.UUID]).toEqual([[], 'Verification code not found', 'lakeside']);
});

test.each([
  ['leads to the log-in if the user has gone back meanwhile', false, ['Login']],
  ['keeps the session of a user who has logged in meanwhile', true, []],
])('a late response to a new password %s', async (_, hasLoggedIn, visited) => {
  AppGlobals.LOGIN_STATUS = 0;
  fixture.cloud.sendCode(account.account);
  const navigator = recordingNavigator();
  const page = new FindPwd({ phone: account.account, code: fixture.cloud.data.codes[account.account] }, navigator);
  page.mount();
  page.setState({ password: '88888888', nextPassword: '88888888' });
  const saved = page.submit();
  page.unmount();
  if (hasLoggedIn) Object.assign(AppGlobals, { LOGIN_STATUS: 2, SKYFERN_ID: 'of the new session' });
  await saved;
  expect(navigator.visited).toEqual(visited);
});

test('a double tap changes the password once', async () => {
  fixture.cloud.sendCode(account.account);
  const navigator = recordingNavigator();
  const page = new FindPwd({ phone: account.account, code: fixture.cloud.data.codes[account.account] }, navigator);
  page.setState({ password: '88888888', nextPassword: '88888888' });
  await Promise.all([page.submit(), page.submit()]);
  expect([navigator.visited, toast()]).toEqual([['top', 'Login'], expect.stringMatching(/changed successfully/)]);
});

describe('the page that offers the stored account', () => {
  const open = () => {
    const navigator = recordingNavigator();
    const page = new ReLogin({}, navigator);
    ConfigStore.putValue('using', '0');
    ConfigStore.putValue('customer', '0');
    page.mount();
    return { page, visited: navigator.visited };
  };

  test('opens the home tab once', async () => {
    const { page, visited } = open();
    await Promise.all([page.goOn(), page.goOn()]);
    expect(visited).toEqual(['back', 'Main']);
    page.unmount();
  });

  test('clears all data of that account if the user chooses another one', () => {
    const { page, visited } = open();
    page.useOtherAccount();
    expect(visited).toEqual(['back', 'Login']);
    expectNothingLeft();
    page.unmount();
  });

  test('does not bring back a user who has left it', async () => {
    const { page, visited } = open();
    const going = page.goOn();
    page.unmount();
    AppGlobals.AUTHORITY = AppGlobals.VISITER;
    await going;
    expect([visited, feedback.get().busy, AppGlobals.AUTHORITY]).toEqual([[], undefined, 'visiter']);
  });
});

test('the log-in after a registration does not bring back a user who has left the page', async () => {
  const navigator = recordingNavigator();
  const page = new Register({}, navigator);
  page.mount();
  fixture.cloud.sendCode('13800000002');
  page.setState({ account: '13800000002', code: fixture.cloud.data.codes['13800000002'], password: 'longenough', hasConsent: true });
  fixture.installation.faults.push({ route: '/cloud/api/login/v2', kind: 'slow', value: 40, times: 1 });
  const registering = page.submit();
  while (!/Registration success/.test(toast() ?? '')) await new Promise(resolve => setTimeout(resolve, 1));
  page.unmount();
  Object.assign(AppGlobals, { UUID: '1111', MESH_DEMO: 1 });
  await registering;
  expect([navigator.visited, AppGlobals.MESH_DEMO]).toEqual([[], 1]);
});

test.each([
  [{}, 'Please enter account'], [{ account: '1' }, 'Please enter verification code'], [{ account: '1', code: '1', password: '7777777' }, 'Password length is at least 8 characters'],
  [{ account: '1', code: '1', password: '88888888' }, 'Please tick to agree to the terms of service'],
])('a registration with %j fails with "%s" and sends nothing', async (state, text) => {
  const page = new Register({}, recordingNavigator());
  page.setState(state);
  fixture.arrived();
  await page.submit();
  expect([toast(), fixture.arrived()]).toEqual([text, []]);
});

test('a new account starts without homes and without data of the previous user', async () => {
  const navigator = recordingNavigator();
  const page = new Register({}, navigator);
  page.mount();
  page.setState({ account: '13800000001', password: 'longenough', hasConsent: true });
  page.sendCode();
  await settled();
  const code = fixture.cloud.data.codes['13800000001'];
  page.setState({ code: '000' });
  await page.submit();
  expect(toast()).toBe('Verification code not found');
  page.setState({ code });
  const registering = page.submit();
  // On a slow network, the overlay disappears before the response arrives, and the user taps again.
  hideBusy(page);
  await Promise.all([registering, page.submit()]);
  expect([navigator.visited, page.state.isDuplicate]).toEqual([['top', 'Main'], false]);
  expect(AppGlobals).toMatchObject({ UUID: '', HOME_LIST: [], AUTHORITY: 'manage', LOGIN_STATUS: 2 });
  expect([ConfigStore.getValue('phone'), ConfigStore.getValue('homeUid')]).toEqual(['13800000001', '0']);
  page.unmount();
});

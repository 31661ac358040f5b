import { MqttClientUtil } from '../../cloud/MqttClientUtil';
import { type CloudHomeFixture, openCloudHome, settled } from '../../cloud/sync/cloudHome.fixture';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { feedback } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { session } from '../../core/session';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { recordingNavigator } from '../screen.fixture';
import { Login } from './Login/Login';
import { LogoutAccount } from './LogoutAccount/LogoutAccount';
import { Register } from './Register/Register';

jest.mock('../../cloud/MqttClientUtil/operations', () => ({ mqttStart: jest.fn(), mqttClose: jest.fn(), mqttSubscribe: jest.fn(), mqttUnsubscribe: jest.fn() }));

const bridge = RecordingBridge.install();
let fixture: CloudHomeFixture;

beforeEach(async () => {
  MessageCatalog.locale = 'en';
  fixture = await openCloudHome();
  AppGlobals.GET_HOME_LIST = `${AppGlobals.BASE_URL}api/home/v1`;
  Object.assign(AppGlobals, { JOIN_MESH: 1, LOGIN_STATUS: 2, IS_THEME_IMAGE_LOCAL: true });
  for (const [key, value] of [['phone', 'demo@lumeno.example'], ['password', 'demo1234'], ['homeUid', 'lakeside'], ['using', '1001'], ['lakesidehomeGroup', '{"groups":[]}']]) {
    ConfigStore.putValue(key, value);
  }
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
])('a log-in with %j says "%s" and stays', async (state, text) => {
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

test('a provider lands on their own screen', async () => {
  expect(await logIn({ account: 'service@lumeno.example' })).toEqual(['LoginNoHome']);
});

/** Nothing of the person before is left for the next one. */
function expectNothingLeft(): void {
  const keys = ['phone', 'token', 'password', 'customer', 'homeUid', 'using', 'homeList', 'homeMesh', 'lakesidehomeGroup'];
  expect(keys.filter(key => !isUnset(ConfigStore.getValue(key)))).toEqual([]);
  expect(AppGlobals).toMatchObject({ UUID: '', MESH_ID: '', USING_PWD: '', SKYFERN_ID: '', JOIN_MESH: 0, LOGIN_STATUS: 0, HOME_LIST: [] });
  expect(bridge.sent().map(([name]) => name)).toContain('exitNet');
  expect(MqttClientUtil.mqttUnsubscribe).toHaveBeenCalledWith('server2app/homeEvent/lakeside');
}

test('an account is deleted only with its last six characters', async () => {
  const navigator = recordingNavigator();
  const page = new LogoutAccount({}, navigator);
  for (const typed of ['', 'ample', 'Xample', 'elpmax']) {
    page.setState({ isAsking: true, typed });
    await page.confirm();
    expect(toast()).toMatch(/last six digits/);
  }
  expect([fixture.written(), navigator.visited]).toEqual([[], []]);
});

test('after a deletion nothing of the account is left', async () => {
  const page = new LogoutAccount({}, recordingNavigator());
  page.setState({ typed: account.account.slice(-6) });
  await page.confirm();
  expectNothingLeft();
});

test('a registration starts without homes and without the person before', async () => {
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
  await page.submit();
  expect(navigator.visited).toEqual(['top', 'Main']);
  expect(AppGlobals).toMatchObject({ UUID: '', HOME_LIST: [], AUTHORITY: 'manage', LOGIN_STATUS: 2 });
  expect([ConfigStore.getValue('phone'), ConfigStore.getValue('homeUid')]).toEqual(['13800000001', '0']);
  page.unmount();
});

import { AppGlobals } from '../../core/AppGlobals';
import { AppUpdateState } from '../../core/AppUpdateState';
import { ConfigStore, readJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { feedback, hideToast } from '../../core/feedback';
import { applyLanguage } from '../../core/language';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { Navigator, Screen } from '../../core/Screen';
import { bridge } from '../../mesh/control/fakeMesh';
import { recordingNavigator } from '../screen.fixture';
import { AboutUs } from './AboutUs/AboutUs';
import { AppSetting } from './AppSetting/AppSetting';
import { Help } from './Help';
import { WebHelp } from './WebHelp';
import { WirelessSetting } from './WirelessSetting/WirelessSetting';

jest.mock('../../platform/WebPage', () => ({}));

function open<Params, Page extends Pick<Screen<object>, 'mount'>>(Subject: new (params: Params, navigation: Navigator) => Page, params: NoInfer<Params>) {
  const navigator = recordingNavigator();
  const page = new Subject(params, navigator);
  page.mount();
  bridge.sent();
  return { page, visited: navigator.visited };
}

const toast = () => feedback.get().toast?.text;
const settled = () => new Promise(resolve => setTimeout(resolve, 5));

beforeEach(() => {
  hideToast();
  Object.assign(AppGlobals, { AUTHORITY: 'owner', MESH_DEMO: 0, JOIN_MESH: 1, UUID: 'home' });
});
afterEach(() => applyLanguage(2));

/** Sets what the cloud and its catalogue answer. */
const answers = (reply: object) => jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(JSON.stringify(reply)));

test('a new language is announced after the virtual home was translated, and a failed load keeps the old one', async () => {
  AppGlobals.MESH_DEMO = 1;
  const { page } = open(AppSetting, {});
  const heard: unknown[] = [];
  const end = events.on('setLanguage', language => heard.push(language, readJson('data') && JSON.stringify(readJson('data')).includes('客廳')));
  await page.chooseLanguage(3);
  end();
  expect([heard, page.state.language]).toEqual([[3, true], 3]);

  jest.spyOn(MessageCatalog, 'load').mockRejectedValueOnce(new Error('offline'));
  await page.chooseLanguage(1);
  expect([page.state.language, toast()]).toEqual([3, '請檢查網路！']);
});

test('a phone with an unsupported language gets English, which shows as chosen', () => {
  MessageCatalog.locale = 'fr-FR';
  expect(open(AppSetting, {}).page.state.language).toBe(2);
});

test('only users who may change the home can upgrade its devices or set their signal threshold', () => {
  const settings = open(AppSetting, {});
  const wireless = open(WirelessSetting, {});
  wireless.page.choose(-100);
  const act = () => {
    settings.page.openFirmware();
    wireless.page.confirm();
  };
  AppGlobals.AUTHORITY = 'user';
  act();
  expect([settings.visited, wireless.visited, bridge.sent()]).toEqual([[], [], []]);
  AppGlobals.AUTHORITY = 'owner';
  act();
  expect([settings.visited, wireless.visited, bridge.sent()]).toEqual([['Firmware'], ['back'], [['setMeshRssi', AppGlobals.BROADCAST_ADDR, -100]]]);
});

test('the signal threshold is the one that a device reports, until the user chooses another', () => {
  const { page } = open(WirelessSetting, {});
  const tell = (rssi: number) => {
    bridge.report('onSettingRssiGot', { mac: '', setting_rssi: rssi });
    return page.state.rssi;
  };
  expect([tell(-80), tell(-95)]).toEqual([0, -95]);
  page.choose(-90);
  expect(tell(-100)).toBe(-90);
});

test('three taps on the title unlock the home for editing, even over several visits', async () => {
  const sent = answers({ result: true });
  for (let taps = 0; taps < 3; taps++) await open(AppSetting, {}).page.tapTitle();
  expect(sent.mock.calls.map(([address, request]) => [request?.method, address])).toEqual([['DELETE', `${AppGlobals.DELETE_HOME_LOCK}home`]]);
  expect(toast()).toBe('Successful operation');
});

test('a newer version is offered from then on, and fetched once at a time', async () => {
  const { page } = open(AboutUs, {});
  const check = async (reply: object) => {
    hideToast();
    answers(reply);
    events.emit('app_version', '1.0.0');
    await settled();
    return [page.state.isUpdateApk, toast()];
  };
  expect(await check({ exists: false })).toEqual([false, 'No need to update']);
  expect(await check({ exists: true, downloadUrl: 'there', major: 1, minor: 3, revision: 0 })).toEqual([true, undefined]);
  expect(readJson('updateApk')).toMatchObject({ updateVersion: '1.3.0', currentVersion: '1.0.0' });
  expect(await check({ error: 'Out of order' })).toEqual([true, 'Out of order']);

  // The app was started anew, and the catalogue has not answered yet.
  AppUpdateState.APP_UPDATE_PATH = '';
  const later = open(AboutUs, {}).page;
  expect(later.state.isUpdateApk).toBe(true);
  const press = (state: number, progress: number) => {
    bridge.report('dowanloadApk', { state, progress });
    later.update();
    return [later.state.progress, bridge.sent()];
  };
  expect(press(4, 40)).toEqual([40, []]);
  expect(press(8, 100)).toEqual([undefined, [['goToMarket', 'there', expect.any(String)]]]);
  ConfigStore.putValue('updateApk', '0');
});

test('the help centre is left page by page, an agreement at once', () => {
  const goBack = jest.fn();
  const callback = jest.fn();
  const help = open(Help, { callback }).page;
  Object.assign(help.history, { current: { goBack } });
  help.setState({ canGoBack: true });
  expect(help.onBack()).toBe(true);
  help.setState({ canGoBack: false });
  expect(help.onBack()).toBe(false);
  help.unmount();
  expect([goBack, callback].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);

  const steps = (url: string, shown: string) => {
    const { page, visited } = open(WebHelp, { url, title: '' });
    Object.assign(page.history, { current: { goBack: () => visited.push('page') } });
    page.setState({ url: shown, canGoBack: true });
    page.back();
    return visited;
  };
  const { HELP_URL, USER_URL } = AppGlobals;
  expect([steps(USER_URL, HELP_URL), steps(HELP_URL, USER_URL), steps(HELP_URL, HELP_URL)]).toEqual([['back'], ['page'], ['back']]);
});

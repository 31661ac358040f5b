import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { storeHome, storeKeys } from '../../core/store.fixture';
import type { AppKey } from '../../core/storedKeys';
import type { HomeSummary } from '../../core/types/cloud';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { HomeMeshService } from '../transports/HomeMeshService';
import { closeHome, loseHome } from '../transports/leaveAccount';
import { hub } from './hub.fixture';

const { open, calls, overlay, wait } = hub;

describe('the home tab opens', () => {
  const other: HomeSummary = { uuid: 'other', name: 'Other', homes: [{ meshId: '0077', password: '1234', name: 'Area' }] };

  test.each<[what: string, given: object, stored: Partial<Record<AppKey, string>>, shown: (string | undefined)[], route: string | undefined]>([
    ['on the stored home, joined', {}, {}, ['Home', undefined], undefined],
    ['on the stored home, joining', { JOIN_MESH: 0 }, {}, ['Home', 'connecting'], undefined],
    ['without any home', { HOME_LIST: [] }, { using: '0' }, ['No network', 'noHome'], undefined],
    ['for a provider with the list of homes', { AUTHORITY: 'dealer' }, {}, ['No network', undefined], 'HomeManagement'],
    ['with the question about the app\'s version before anything else', { JOIN_MESH: 0 }, { goToHomeApp: '0' }, ['Home', 'personalVersion'], undefined],
    ['on the only home', { JOIN_MESH: 0 }, { using: '0' }, ['No network', 'connecting'], undefined],
  ])('%s', (_, given, stored, [title, dialog], route) => {
    Object.assign(AppGlobals, given);
    storeKeys(stored);
    open();
    expect([hub.page.state.useName, hub.page.state.dialog, hub.opened[0]]).toEqual([title, dialog, route]);
  });

  test('on the stored home at once if that has no devices to join', () => {
    AppGlobals.JOIN_MESH = 0;
    storeHome('home', { homeDevice: { devices: [] } });
    open();
    expect([hub.page.state.useName, hub.page.state.dialog]).toEqual(['Home', undefined]);
  });

  test('without any home, which is reported after the first question is answered', () => {
    Object.assign(AppGlobals, { HOME_LIST: [], JOIN_MESH: 0 });
    storeKeys({ goToHomeApp: '0', using: '0' });
    open();
    expect(hub.page.state.dialog).toBe('personalVersion');
    hub.page.answers.keepThisVersion();
    expect(hub.page.state.dialog).toBe('noHome');
  });

  test('for a visitor with the list of networks', () => {
    AppGlobals.AUTHORITY = 'visiter';
    open('Welcome');
    expect(hub.opened).toEqual(['NetManagement']);
  });

  test('on the home nearby, even if the scan omits the leading zeros of its mesh id', () => {
    const home = AppGlobals.HOME_LIST[0];
    Object.assign(AppGlobals, { JOIN_MESH: 0, HOME_LIST: [home, other] });
    ConfigStore.putValue('using', '0');
    open();
    expect([overlay(), calls('scanNet')]).toEqual(['Please wait', ['scanNet']]);
    hub.bridge.report('onHomeidFound', [{ homeid: '5', name: '' }, { homeid: '77', name: '' }]);
    expect([AppGlobals.USING_HOME_NAME, calls('stopScanNet')]).toEqual(['Other', ['stopScanNet']]);
    wait(5000);
    expect([AppGlobals.USING_HOME_NAME, calls('stopScanNet')]).toEqual(['Other', []]);
  });

  test('on the first home when none is nearby', () => {
    Object.assign(AppGlobals, { JOIN_MESH: 0, HOME_LIST: [other, ...AppGlobals.HOME_LIST] });
    ConfigStore.putValue('using', '0');
    open();
    wait(5000);
    expect([AppGlobals.USING_HOME_NAME, calls('stopScanNet')]).toEqual(['Other', ['stopScanNet']]);
  });
});

test('a cached home shows its tiles at once, also after switching homes', () => {
  for (const uid of ['home', 'other']) {
    storeHome(uid, {
      homeGroup: { groups: [{ groupId: 160, name: `Spots ${uid}`, quick: true }] },
      homeDeviceUnit: { deviceUnits: [] },
      homeScene: { scenes: [{ sceneId: 1, name: `Dinner ${uid}`, quick: true }] },
    });
  }
  const shown = () => [...hub.page.state.sceneData, ...hub.page.state.quickData].flatMap(tile => ('name' in tile && tile.name ? tile.name : []));
  open();
  expect(shown()).toEqual(['Dinner home', 'Spots home']);
  AppGlobals.UUID = 'other';
  ConfigStore.putValue('homeUid', 'other');
  events.emit('create', HomeChange.SWITCHED);
  expect(shown()).toEqual(['Dinner other', 'Spots other']);
});

test('nothing of a home that was deleted elsewhere is shown any more', () => {
  open();
  hub.page.setState({ quickData: [{ btAddr: -2, apperanceType: -2 }, { btAddr: -1, apperanceType: -1 }] });
  AppGlobals.HOME_LIST = [];
  loseHome();
  ConfigStore.putValue('using', '0');
  events.emit('using_home_delete', 1);
  // The phone was still joining its mesh.
  hub.bridge.report('onMeshStatus', MeshState.JOINED);
  expect(hub.page.state).toMatchObject({ useName: 'No network', isJoinMesh: false, quickData: [{ btAddr: -1 }], sceneData: [{ sceneId: -1 }], dialog: 'noHome' });
});

test('a provider manages a customer\'s home remotely until leaving it, and stays put if it can\'t be entered', async () => {
  Object.assign(AppGlobals, { AUTHORITY: 'dealer' });
  open();
  const place = () => [AppGlobals.UUID, ConfigStore.getValue('homeUid'), RemoteUtil.IS_PROVIDER_REMOTE];
  const enter = async (reply: Awaited<ReturnType<typeof HomeMeshService.getHomeMeshList>>) => {
    jest.spyOn(HomeMeshService, 'getHomeMeshList').mockResolvedValueOnce(reply);
    ConfigStore.putValue('homeUid', 'customers');
    events.emit('remote_management', 'Project');
    await jest.advanceTimersByTimeAsync(0);
    return place();
  };
  expect(await enter({ error: 'home is closed' })).toEqual(['home', 'home', false]);
  expect(await enter({ meshs: [{ homeUid: 'customers', meshId: '2001', pwd: '1234', name: 'Area', uid: 'mesh' }] })).toEqual(['customers', 'customers', true]);
  closeHome();
  expect(RemoteUtil.IS_PROVIDER_REMOTE).toBe(false);
});

test('a provider who loses access to a customer\'s home sees the list of homes', () => {
  AppGlobals.AUTHORITY = 'dealer';
  open('Project');
  storeKeys({ homeUid: '0', using: '0' });
  events.emit('using_home_delete', 1);
  expect(hub.opened).toEqual(['HomeManagement']);
});

import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { forgetMesh } from '../../core/lifetimes';
import type { Navigator } from '../../core/Screen';
import { storeKeys } from '../../core/store.fixture';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { setTransport } from '../../mesh/transport/transport';
import { HomeTab } from '../../screens/home/HomeTab/HomeTab';

/** For tests: the hub alone, with a fake clock, a bridge whose events the test sends, and a cloud that doesn't answer. */
export const hub = {
  bridge: undefined as unknown as RecordingBridge,
  page: undefined as unknown as HomeTab,
  /** Routes that were opened. */
  opened: [] as string[],

  open(tag?: string): HomeTab {
    const navigation = { navigate: (route: string) => void hub.opened.push(route), goBack: () => {}, popToTop: () => {} } as Navigator;
    hub.page = new HomeTab({ tag }, navigation);
    hub.page.mount();
    hub.page.focus();
    return hub.page;
  },

  /** Returns the calls with these names since the last time. */
  calls: (...names: string[]): string[] => hub.bridge.sent().map(([name]) => name).filter(name => names.includes(name)),

  toast: () => feedback.get().toast?.text,
  overlay: () => feedback.get().busy,
  wait: (ms: number) => void jest.advanceTimersByTime(ms),
};

beforeEach(() => {
  jest.useFakeTimers();
  globalThis.fetch = () => new Promise(() => {});
  hub.bridge = RecordingBridge.install();
  hub.opened = [];
  Object.assign(AppGlobals, {
    UUID: 'home', MESH_ID: '1001', HOME_LIST: [{ uuid: 'home', name: 'Home', homes: [{ meshId: '1001', password: '4711', name: 'Area' }] }],
    AUTHORITY: 'owner', LOGIN_STATUS: 2, MESH_DEMO: 0, JOIN_MESH: 1, LOADING_TYPE: 0, LOADING_TIME: 5000, SLIDER_IS_MOVE: false,
    ALL_DEVICES: [], ALL_DEVICES_UNITS: [], ALL_DEVICES_NUM: 0, DELETE_BTADDR: '', DELETE_ALL_BTADDR: [], USING_HOME_NAME: 'Home',
  });
  setTransport('bluetooth');
  Object.assign(PingUtil, { PING_STATUS: 0, IS_FIRST_JOIN_MESH_SHOW_PING_NUM: false });
  storeKeys({ goToHomeApp: '1', homeUid: 'home', using: '1001' });
  hideToast();
});

afterEach(() => {
  hub.page.unmount();
  forgetMesh();
  jest.useRealTimers();
});

import { AppGlobals } from '../../core/AppGlobals';
import { session } from '../../core/session';
import { storeKeys } from '../../core/store.fixture';
import type { AppKey } from '../../core/storedKeys';
import type { HomeSummary } from '../../core/types/cloud';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { homeOpening, screenAfterStart, type HomeOpening } from './opening';

jest.mock('../../platform/os', () => ({ ...jest.requireActual<object>('../../platform/os'), isAndroid: true }));

type Stored = Partial<Record<AppKey, string>>;

const homes: HomeSummary[] = ['home', 'cabin'].map(uuid => ({ uuid, name: uuid, homes: [] }));
const account = { phone: 'a@b.c', token: 't' };
const home = { homeUid: 'home', using: '1001' };

beforeEach(() => {
  Object.assign(AppGlobals, { AUTHORITY: 'owner', MESH_DEMO: 0, HOME_LIST: homes });
  RemoteUtil.IS_PROVIDER_REMOTE = false;
  session.begin();
  storeKeys({ phone: '0', token: '0', homeUid: '0', using: '0', readWrite: '1', location: '1' });
});
afterAll(() => session.begin());

test.each<[who: string, stored: Stored, role: string, hasExpired: boolean, isRemote: boolean, screen: ReturnType<typeof screenAfterStart>]>([
  ['a user who isn\'t logged in', {}, 'owner', false, false, undefined],
  ['a user with an account', account, 'owner', false, false, 'Main'],
  ['a provider', account, 'dealer', false, false, 'LoginNoHome'],
  ['a provider in a customer\'s home', account, 'dealer', false, true, 'Main'],
  ['a user whose session has expired', account, 'owner', true, false, 'Login'],
])('the app starts with the right screen for %s', (_, stored, role, hasExpired, isRemote, screen) => {
  storeKeys(stored);
  AppGlobals.AUTHORITY = role;
  session.hasExpired = hasExpired;
  RemoteUtil.IS_PROVIDER_REMOTE = isRemote;
  expect(screenAfterStart()).toBe(screen);
});

test.each<[what: string, from: string | undefined, stored: Stored, given: object, opening: HomeOpening]>([
  ['the last home', undefined, home, {}, 'storedHome'],
  ['a home that was just created', 'CreateHome', home, {}, 'enteredHome'],
  ['a home whose code was scanned', 'ScanQR', home, { AUTHORITY: 'visiter' }, 'scannedHome'],
  ['the virtual home, whatever is stored', 'Welcome', home, { MESH_DEMO: 1 }, 'virtualHome'],
  ['a visitor\'s networks', 'Welcome', {}, { AUTHORITY: 'visiter' }, 'networks'],
  ['a customer\'s home', 'Project', home, { AUTHORITY: 'dealer' }, 'customersHome'],
  ['the homes of a provider who has lost access to a customer\'s home', 'Project', {}, { AUTHORITY: 'dealer' }, 'homes'],
  ['no home if the account has none, even if one is still stored', undefined, home, { HOME_LIST: [] }, 'noHome'],
  ['the request for permissions to search for a home', undefined, { location: '0' }, {}, 'permissions'],
  ['the only home', undefined, {}, { HOME_LIST: homes.slice(1) }, 'onlyHome'],
  ['the nearby one of several homes', undefined, {}, {}, 'nearbyHome'],
])('the home tab opens on %s', (_, from, stored, given, opening) => {
  storeKeys(stored);
  Object.assign(AppGlobals, given);
  expect(homeOpening(from)).toBe(opening);
});

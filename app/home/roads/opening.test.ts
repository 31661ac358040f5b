import { AppGlobals } from '../../core/AppGlobals';
import { session } from '../../core/session';
import { storeKeys } from '../../core/store.fixture';
import type { AppKey } from '../../core/storedKeys';
import type { HomeSummary } from '../../core/types/cloud';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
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
  ['nobody who is logged in', {}, 'owner', false, false, undefined],
  ['somebody with an account', account, 'owner', false, false, 'Main'],
  ['a provider', account, 'dealer', false, false, 'LoginNoHome'],
  ['a provider in a customer\'s home', account, 'dealer', false, true, 'Main'],
  ['somebody whose session has ended', account, 'owner', true, false, 'Login'],
])('the start leads %s on', (_, stored, role, hasExpired, isRemote, screen) => {
  storeKeys(stored);
  AppGlobals.AUTHORITY = role;
  session.hasExpired = hasExpired;
  RemoteUtil.IS_PROVIDER_REMOTE = isRemote;
  expect(screenAfterStart()).toBe(screen);
});

test.each<[what: string, from: string | undefined, stored: Stored, given: object, opening: HomeOpening]>([
  ['the home of last time', undefined, home, {}, 'storedHome'],
  ['one that was just made', 'CreateHome', home, {}, 'enteredHome'],
  ['one whose code was scanned', 'ScanQR', home, { AUTHORITY: 'visiter' }, 'scannedHome'],
  ['the virtual one, whatever is stored', 'Welcome', home, { MESH_DEMO: 1 }, 'virtualHome'],
  ['a visitor\'s networks', 'Welcome', {}, { AUTHORITY: 'visiter' }, 'networks'],
  ['a customer\'s home', 'Project', home, { AUTHORITY: 'dealer' }, 'customersHome'],
  ['a provider\'s homes, once the customer has taken theirs back', 'Project', {}, { AUTHORITY: 'dealer' }, 'homes'],
  ['an account without homes, also when one is still stored', undefined, home, { HOME_LIST: [] }, 'noHome'],
  ['the question for the rights to look for a home', undefined, { location: '0' }, {}, 'permissions'],
  ['the only home', undefined, {}, { HOME_LIST: homes.slice(1) }, 'onlyHome'],
  ['the one of several where the person is', undefined, {}, {}, 'nearbyHome'],
])('the home tab opens on %s', (_, from, stored, given, opening) => {
  storeKeys(stored);
  Object.assign(AppGlobals, given);
  expect(homeOpening(from)).toBe(opening);
});

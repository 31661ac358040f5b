import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { appKeys, homeKeys, type AppKey, type HomeKeyName } from '../../core/storedKeys';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { leaveAccount, closeHome, loseHome } from './leaveAccount';

const HOME = 'lakeside';
const account: AppKey[] = ['phone', 'password', 'token', 'customer', 'homeList', 'newHome', 'homeMesh', 'homeRoles', 'homeUid', 'using', 'data'];
const names = Object.keys(appKeys) as AppKey[];
const ownOf = (uid: string) => (Object.keys(homeKeys) as HomeKeyName[]).map(name => homeKey(uid, name));

test.each<[string, () => void, AppKey[], string[]]>([
  ['leaving a home', closeHome, [], []],
  ['losing access to a home', loseHome, ['homeUid', 'using', 'meshUid', 'data'], ownOf(HOME)],
  ['logging out', leaveAccount, account, [...ownOf(HOME), ...ownOf('hillcrest')]],
])('%s deletes the stored values that belong to it, and no others', (_, leave, ofApp, ofHome) => {
  RecordingBridge.install();
  Object.assign(AppGlobals, { UUID: HOME, JOIN_MESH: 1 });
  const all = [...names, ...ownOf(HOME), ...ownOf('hillcrest')];
  for (const key of all) ConfigStore.putValue(key, '[]');
  AppGlobals.PRE_CONFIG = 'with a password';
  leave();
  expect(AppGlobals.PRE_CONFIG).toBe('');
  const forgotten = all.filter(key => ConfigStore.getValue(key) !== '[]');
  expect(forgotten.sort()).toEqual(['fingerPrint', ...ofApp, ...ofHome].sort());
  expect(new Set(forgotten.map(ConfigStore.getValue))).toEqual(new Set(['0']));
});

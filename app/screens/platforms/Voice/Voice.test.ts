import { AppGlobals } from '../../../core/AppGlobals';
import { storeKeys } from '../../../core/store.fixture';
import { openJoinedHome } from '../../choice/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { Voice } from './Voice';

test.each([
  ['an owner', 'owner', '13800000000', { voiceType: 0 }, '13800000000-1'],
  ['an owner whose gateway is offline', 'owner', '13800000000', { voiceType: 4, btAddr: '' }, '13800000000-1'],
  ['a phone that does not know its account', 'owner', '0', { voiceType: 2 }, ''],
  ['a service provider', 'dealer', '13800000000', { voiceType: 3 }, ''],
  ['HomeKit', 'owner', '13800000000', { voiceType: 1, btAddr: '00:00:00:00:04:D2' }, '00001234'],
  ['HomeKit without its gateway', 'owner', '13800000000', { voiceType: 1, btAddr: '' }, ''],
])('the page shows the right code for %s', async (_, authority, phone, params, code) => {
  const home = await openJoinedHome();
  storeKeys({ phone });
  AppGlobals.AUTHORITY = authority;
  const page = await home.open(new Voice(params, recordingNavigator()));
  expect(page.state.account).toBe(code);
  await home.close();
});

test('a user who is no longer an administrator can\'t confirm the reset', async () => {
  const home = await openJoinedHome();
  const navigator = recordingNavigator();
  const page = await home.open(new Voice({ voiceType: 1, btAddr: '00:00:00:00:04:D2' }, navigator));
  AppGlobals.AUTHORITY = 'owner';
  page.askToReset();
  const asked = page.state.isAsking;
  AppGlobals.AUTHORITY = 'user';
  page.reset();
  expect([asked, page.state.isAsking, navigator.visited]).toEqual([true, false, []]);
  await home.close();
});

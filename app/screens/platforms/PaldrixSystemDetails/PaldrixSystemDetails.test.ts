import { AppGlobals } from '../../../core/AppGlobals';
import { GateWayUtil } from '../../../home/gateway/GateWayUtil';
import { openHome, until, type OpenedHome } from '../../../home/hub/home.fixture';
import { PaldrixSystemDetails } from './PaldrixSystemDetails';

let at: OpenedHome;
let page: PaldrixSystemDetails;
afterEach(async () => {
  page.unmount();
  await at.close();
});

test('a new gateway is bound to the home once and recorded, and leaves home and mesh when it is deleted', async () => {
  at = await openHome();
  const { running, phone } = at;
  await until(() => running.installation.log.some(({ what }) => what === 'storagePingCheck'));
  const gateway = [...running.world.nearby.values()].find(({ state }) => state.kind === 'gateway' && state.pid !== 125)!;
  const records = () => running.cloud.home('lakeside')!.devices.filter(({ bdAddr }) => bdAddr === gateway.btAddr).length;
  const bind = jest.spyOn(GateWayUtil, 'setWifiHomeUid');
  const timesBound = () => bind.mock.calls.filter(([btAddr]) => btAddr === gateway.btAddr).length;

  page = new PaldrixSystemDetails({}, at.page.navigation);
  page.mount();
  await until(() => !!page.state.scenes);
  expect([page.state.gateway, page.state.scenes!.map(({ name, sceneId }) => `${name} ${sceneId}`)]).toEqual([undefined, ['ALL ON 256', 'ALL OFF 257', 'Evening 1', 'Reading 2']]);

  await page.add();
  await until(() => page.adding.scan.state.get().found.length === 1);
  page.adding.scan.choose(gateway.btAddr);
  page.adding.confirm();
  await until(() => !!page.state.gateway?.isLine && records() === 1 && !AppGlobals.ADD_SINGLE_BTADDR);
  phone.startPing();
  await until(() => gateway.state.settings.home !== undefined);
  expect([gateway.state.settings.home, timesBound()]).toEqual([{ homeUid: 'lakeside' }, 1]);

  page.askToDelete();
  page.delete();
  await until(() => !page.state.gateway && records() === 0);
  expect([gateway.mesh, timesBound()]).toEqual([undefined, 1]);
});

import { lakeside } from '../../../sim/data/homes';
import { AppGlobals } from '../../core/AppGlobals';
import { onOff } from '../../mesh/control/control';
import { openHome, until, type OpenedHome } from '../hub/home.fixture';
import { curtainSettings, lightSettings, readOldSettings } from './oldSettings';
import { replacing } from './Replacing';

let home: OpenedHome;

beforeEach(async () => {
  home = await openHome();
  await until(() => AppGlobals.ALL_DEVICES_UNITS.length > 0);
});
afterEach(() => home.close());

const known = (btAddr: string) => AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);

test.each([
  ['Ceiling lamp', 37, lightSettings, false],
  ['Curtain', 118, curtainSettings, true],
] as const)('%s: the new one stands where the old one stood', async (name, pid, settings, isWithoutLink) => {
  const { world, cloud } = home.running;
  const { btAddr, groups } = lakeside.meshes[0].devices.find(device => device.name === name)!;
  const old = world.device(btAddr);
  old.isOffline = true;
  const found = [...world.nearby.values()].find(({ state }) => state.pid === pid)!;
  const physicalBdAddr = found.btAddr;
  const product = { pid, cid: found.state.cid };

  replacing.start({ btAddr, isWithoutLink, found: { btAddr: physicalBdAddr, level: 1, ...product }, read: () => readOldSettings(btAddr, product, settings) });
  await until(() => !replacing.isRunning && home.toasts.at(-1) === 'Successful operation', 10_000);
  await until(() => !!known(btAddr));

  expect(world.device(btAddr)).toBe(found);
  expect(found.state.name).toBe(name);
  expect(found.units[0].state.groups).toEqual(old.units[0].state.groups);
  expect(found.units[0].state.groups).toEqual(expect.arrayContaining(groups));
  expect(found.units[0].state.scenes).toEqual(old.units[0].state.scenes);
  expect(cloud.home('lakeside')!.devices.find(device => device.bdAddr === btAddr)).toMatchObject({ physicalBdAddr });
  onOff(btAddr, 0, true);
  await until(() => found.units[0].isOn);
}, 20_000);

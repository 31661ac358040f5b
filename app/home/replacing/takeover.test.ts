import { lakeside } from '../../../sim/data/homes';
import { AppGlobals } from '../../core/AppGlobals';
import { onOff } from '../../mesh/control/control';
import { files } from '../../platform/files';
import { openHome, until, type OpenedHome } from '../hub/home.fixture';
import { replacing } from './Replacing';
import { onLightsTab, onRoomPage } from './ways';

let home: OpenedHome;

beforeEach(async () => {
  home = await openHome();
  await until(() => AppGlobals.ALL_DEVICES_UNITS.length > 0);
});
afterEach(() => home.close());

const known = (btAddr: string) => AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);

test.each([
  ['Ceiling lamp', 'light', 37, onLightsTab],
  ['Curtain', 'curtain', 118, onRoomPage],
])('%s: the new one stands where the old one stood', async (name, apperanceType, pid, way) => {
  const { world, cloud } = home.running;
  const { btAddr, groups } = lakeside.meshes[0].devices.find(device => device.name === name)!;
  const old = world.device(btAddr);
  old.isOffline = true;
  const found = [...world.nearby.values()].find(({ state }) => state.pid === pid)!;
  const physicalBdAddr = found.btAddr;
  const { cid } = found.state;

  way.start({ btAddr, pid, cid, apperanceType }, { btAddr: physicalBdAddr, pid, cid, level: 1 });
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

test('a new lamp that is too old for it gets newer firmware first', async () => {
  const { world, cloud, catalogue } = home.running;
  const { btAddr } = lakeside.meshes[0].devices.find(({ name }) => name === 'Ceiling lamp')!;
  world.device(btAddr).isOffline = true;
  const found = [...world.nearby.values()].find(({ state }) => state.pid === 37)!;
  const { pid, cid, appId } = found.state;
  const physicalBdAddr = found.btAddr;
  found.state.profileVersion = 2;
  catalogue.firmwares.push({ appId, versionMajor: 3, versionMinor: 1, descriptions: [] });
  let image = new Uint8Array();
  jest.spyOn(files, 'read').mockImplementation(async () => image);
  jest.spyOn(files, 'download').mockImplementation(async url => {
    image = new Uint8Array(await (await fetch(url)).arrayBuffer());
  });

  onLightsTab.start({ btAddr, pid, cid, apperanceType: 'light' }, { btAddr: physicalBdAddr, pid, cid, level: 1 });
  await until(() => !replacing.isRunning && home.toasts.at(-1) === 'Successful operation', 20_000);
  expect([found.firmware.installed?.length, found.firmware.installed]).toEqual([4096, [...image]]);
  expect(world.device(btAddr)).toBe(found);
  expect(cloud.home('lakeside')!.devices.find(device => device.bdAddr === btAddr)).toMatchObject({ physicalBdAddr });
}, 30_000);

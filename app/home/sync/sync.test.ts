import { lakeside } from '../../../sim/data/homes';
import type { CloudHome } from '../../../sim/cloud/rest/data';
import type { Device } from '../../../sim/mesh/Device';
import type { RunningInstallation } from '../../../sim/start';
import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import { LoadingKind } from '../../core/LoadingKind';
import { storeHome } from '../../core/store.fixture';
import type { BridgeDevice } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { removeUnits } from '../../mesh/devices/units';
import { gatewayServer } from '../../mesh/frames/gateways';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { settled } from '../cloudHome.fixture';
import { keepButtonName } from '../configuration/buttonRecord';
import { addDeviceGroups } from '../configuration/configurationGroups';
import { withOwnClock } from '../hub/clock.fixture';
import { openHome, until, type OpenedHome } from '../hub/home.fixture';

const LAMP = 'C8:2B:03:E9:00:06';
const PANEL = 'C8:2B:03:E9:00:09';
const LOAD_SWITCH = 'C8:2B:03:E9:00:0D';

withOwnClock();

let at: OpenedHome;
afterEach(() => {
  jest.restoreAllMocks();
  return at.close();
});

const cloudOf = (running: RunningInstallation): CloudHome => running.cloud.home('lakeside')!;
const of = <Item extends { bdAddr: string }>(items: Item[], btAddr: string) => items.filter(({ bdAddr }) => bdAddr === btAddr);
const written = () => at.running.installation.log.splice(0).map(({ what }) => what)
  .filter(what => /^(POST|PUT|DELETE) \/api-home/.test(what));

const forget = (btAddrs: string[]) => (running: RunningInstallation) => {
  const home = cloudOf(running);
  for (const records of [home.devices, home.units, home.unitGroups, home.buttons] as { bdAddr: string }[][]) {
    records.splice(0, records.length, ...records.filter(({ bdAddr }) => !btAddrs.includes(bdAddr)));
  }
};

/** Makes the mesh report its devices again. */
async function listAgain(): Promise<void> {
  QxBleApi.allDevices();
  await settled();
}

/** Changes what the phone reports about each device from now on. */
function hearOnly(told: (device: BridgeDevice) => BridgeDevice[]): void {
  const { phone } = at;
  const tell = phone.tell.bind(phone);
  phone.tell = (event, payload) => tell(event, event === 'allDevices' ? (payload as BridgeDevice[]).flatMap(told) as never : payload);
}

test('a key\'s name that the server didn\'t answer for is sent again once the internet is back', async () => {
  at = await openHome();
  await until(() => at.running.installation.log.some(({ what }) => what === 'storagePingCheck'));
  await settled();
  jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValueOnce({ error: 'unreachable', failure: 'unreachable' });
  await keepButtonName(PANEL, 0, 'Reading');
  events.emit('broker_back', 0);
  await until(() => of(cloudOf(at.running).buttons, PANEL)[0].name === 'Reading');
});

describe('a mesh that is joined for the first time', () => {
  const lacking = [LAMP, PANEL];

  test('adds missing devices to the cloud once, with attributes, buttons and groups', async () => {
    const gateway = lakeside.meshes[0].devices.find(({ model }) => model === 'gateway')!.btAddr;
    const told = jest.spyOn(gatewayServer, 'set');
    at = await openHome(undefined, { prepare: forget([...lacking, gateway]) });
    const home = cloudOf(at.running);
    await until(() => lacking.every(btAddr => of(home.unitGroups, btAddr).length > 0));
    await listAgain();
    expect(lacking.map(btAddr => [of(home.devices, btAddr).length, of(home.unitGroups, btAddr).map(({ groupId }) => groupId)])).toEqual([[1, [0, 1]], [1, [0, 1]]]);
    expect(of(home.units, LAMP)).toMatchObject([{ unit: 0, name: 'Floor lamp', appearanceType: 'light', attr: { light: { transitionTime: 3000 } } }]);
    expect(of(home.units, PANEL)).toMatchObject([{ appearanceType: 'switch', sort: 2 ** 31 - 1, attr: { panel: { bgLevel: 0 } } }]);
    expect(of(home.buttons, PANEL).map(({ name }) => name).sort()).toEqual(['1', '2', '3', '4', '5', '6', '7', '8']);
    expect(told.mock.calls.map(([{ homeMeshUid }]) => homeMeshUid)).toEqual([BleUtil.stringToByte(home.meshes[0].uid)]);
    written();
    await listAgain();
    expect(written()).toEqual([]);
  });

  test('only writes what differs, such as the groups of a unit that was moved', async () => {
    at = await openHome(undefined, {
      prepare({ world }) {
        world.device(LAMP).units[0].state.groups = [3, 0];
      },
    });
    await until(() => at.running.installation.log.some(({ what }) => what === 'storagePingCheck'));
    await settled();
    expect(written()).toEqual([`PUT /api-home/v5/homes/lakeside/meshs/devices/bdAddr/${LAMP}/units/unit/0/groups`]);
    expect(readHome('homeDeviceUnitGroups')!.deviceUnits.find(({ bdAddr }) => bdAddr === LAMP)!.group).toEqual([3, 0]);
  });

  test('removes a lamp from a group that was deleted while the lamp was off', async () => {
    at = await openHome(undefined, {
      prepare({ world }) {
        storeHome('lakeside', { forgettings: [{ bdAddr: LAMP, groupId: 160 }] });
        world.device(LAMP).units[0].state.groups = [0, 1, 160];
      },
    });
    const { state } = at.running.world.device(LAMP).units[0];
    await until(() => !state.groups.includes(160), 10_000);
    await settled();
    expect(of(cloudOf(at.running).unitGroups, LAMP).map(({ groupId }) => groupId)).toEqual([0, 1]);
  });

  test('removes a load that was deleted while its switch was off from the rooms of the switch', async () => {
    at = await openHome(undefined, {
      prepare(running) {
        const home = cloudOf(running);
        const isLoad = ({ bdAddr, unit }: { bdAddr: string; unit: number }) => bdAddr === LOAD_SWITCH && unit === 0;
        home.units.find(isLoad)!.visible = false;
        home.unitGroups = home.unitGroups.filter(link => !isLoad(link));
      },
    });
    const { state } = at.running.world.device(LOAD_SWITCH).units[0];
    expect(state.groups).toEqual([0, 2]);
    await until(() => !state.groups.length);
    await settled();
    expect(written()).toEqual([]);
  });

  test('retries unanswered requests with the next device list, and accepts records that already exist', async () => {
    const { createDeviceUnit } = DeviceUnitService;
    const create = jest.spyOn(DeviceUnitService, 'createDeviceUnit')
      .mockResolvedValueOnce({ error: 'Check the network', failure: 'timeout' })
      // The answer was lost, and the request sent again.
      .mockImplementationOnce((...request) => createDeviceUnit(...request).then(() => createDeviceUnit(...request)));
    at = await openHome(undefined, { prepare: forget([LAMP]) });
    await until(() => create.mock.calls.length === 1);
    await settled();
    await listAgain();
    await until(() => of(cloudOf(at.running).unitGroups, LAMP).length > 0);
    expect([create.mock.calls.length, of(cloudOf(at.running).units, LAMP).length]).toEqual([2, 1]);
  });

  test('records no device that has left the mesh meanwhile', async () => {
    const create = DeviceUtil.createDevice;
    const created = jest.spyOn(DeviceUtil, 'createDevice').mockImplementation(async (...request) => {
      removeUnits(PANEL);
      return create(...request);
    });
    at = await openHome(undefined, { prepare: forget(lacking) });
    await until(() => of(cloudOf(at.running).unitGroups, LAMP).length > 0);
    await settled();
    expect(created.mock.calls.map(([btAddr]) => btAddr)).toEqual([LAMP]);
  });

  test('stops after a few requests if the cloud doesn\'t answer', async () => {
    const create = jest.spyOn(DeviceUtil, 'createDevice').mockResolvedValue({ error: 'Check the network', failure: 'timeout' });
    at = await openHome(undefined, { prepare: running => forget(cloudOf(running).devices.map(({ bdAddr }) => bdAddr))(running) });
    await until(() => create.mock.calls.length > 0);
    await settled();
    expect(create.mock.calls.length).toBeLessThanOrEqual(3);
  });

  test('also adds devices that answer after the user has closed the progress dialog', async () => {
    at = await openHome(undefined, { prepare: forget([LAMP]) });
    let isEarly = true;
    hearOnly(device => (isEarly && device.btAddrStr === LAMP ? [] : [device]));
    await until(() => PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM);
    PingUtil.PING_STATUS = 0;
    await listAgain();
    at.page.hub.ping.endProgress();
    isEarly = false;
    await listAgain();
    await until(() => of(cloudOf(at.running).unitGroups, LAMP).length > 0);
  });
});

test('a room that the cloud has missed is saved there once it answers again', async () => {
  at = await openHome();
  await until(() => at.running.installation.log.some(({ what }) => what === 'storagePingCheck'));
  await settled();
  const save = jest.spyOn(DeviceUnitService, 'updateDeviceUnitGroups').mockResolvedValueOnce({ error: 'Check the network', failure: 'unreachable' });
  addDeviceGroups(LAMP, 0, [0, 3]);
  await until(() => save.mock.calls.length === 1);
  const rooms = () => of(cloudOf(at.running).unitGroups, LAMP).map(({ groupId }) => groupId);
  expect(rooms()).toEqual([0, 1]);
  events.emit('network_error', 0);
  await until(() => rooms().includes(3));
  await settled();
  expect([rooms(), readHome('homeDeviceUnitGroups')!.deviceUnits.find(({ bdAddr }) => bdAddr === LAMP)!.group, save.mock.calls.length]).toEqual([[0, 3], [0, 3], 2]);
});

test.each<[string, Partial<Device>]>([
  ['misses its groups', { deafTo: ['setGroups'] }],
  ['stops answering', { isSilent: true }],
])('a batch of new devices gets a room and names, and one that %s is reported as failed', async (_, silence) => {
  at = await openHome();
  const { page, running: { world }, toasts } = at;
  const home = cloudOf(at.running);
  await until(() => at.running.installation.log.some(({ what }) => what === 'storagePingCheck'));

  const boxes = [...world.nearby.values()];
  const [lamp, otherLamp, , , curtain] = boxes;
  lamp.state.appId = otherLamp.state.appId = 61748;
  Object.assign(curtain, silence);
  // The phone has not received the groups of an older lamp yet.
  hearOnly(device => (device.btAddrStr === LAMP ? [{ ...device, unitInfoList: device.unitInfoList.map(unit => ({ ...unit, groupList: [] })) }] : [device]));
  // Speeds up the page's timers.
  const { after } = page;
  page.after = (slot: string, ms: number, step: () => void) => after.call(page, slot, ms / 20, step);

  Object.assign(AppGlobals, { ADD_ALL_ROOM_ID: 3, ADD_ALL_ROOM_NAME: 'Bedroom' });
  QxBleApi.addAllDevice();
  events.emit('loading', LoadingKind.BATCH);
  expect(page.state.dialog).toBe('batch');
  await until(() => page.state.configNum === 4 && page.state.allConfigNum === 5);
  await until(() => !page.state.dialog, 8000);
  await until(() => of(home.units, lamp.btAddr)[0]?.name === 'Spotlight1');
  await settled();
  expect(boxes.slice(0, 4).map(({ btAddr, state }) => [state.name, of(home.units, btAddr)[0].name, of(home.unitGroups, btAddr).map(({ groupId }) => groupId)])).toEqual([
    ['Spotlight1', 'Spotlight1', [0, 3]],
    ['Spotlight2', 'Spotlight2', [0, 3]],
    ['8-key panel1', '8-key panel1', [0, 3]],
    [boxes[3].btAddr, boxes[3].btAddr, [64]],
  ]);
  const older = world.device(LAMP).state;
  expect([older.name, older.units[0].groups, of(home.unitGroups, LAMP).map(({ groupId }) => groupId)]).toEqual(['Floor lamp', [0, 1], [0, 1]]);
  expect([AppGlobals.ADD_ALL_ROOM_ID, toasts[toasts.length - 1]]).toEqual([-1, `Operation failed: ${curtain.btAddr}`]);
});

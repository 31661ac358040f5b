import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest, DeviceButtonRecord, DeviceRecord, DeviceSensor, SceneItem } from '../../core/types/cloud';
import { bridge, joinMesh, LAMP as DEVICE, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { customButton } from '../../mesh/frames/buttonConfiguration';
import { buttonRecords, buttonSet } from '../../mesh/frames/buttonTable';
import { BTN_FUNC_RET, BTN_FUNC_SET, VENDOR_OP_LUMENO, vendorOpcode } from '../../mesh/frames/operations';
import { sensorLink } from '../../mesh/frames/sensors';
import { openCloudHome, settled, store, type CloudHomeFixture } from '../cloudHome.fixture';
import { sceneDestination } from '../configuration/buttonRecord';
import { withOwnClock } from '../hub/clock.fixture';
import { createPlainScene } from '../scenes/editPlainScene';
import { deletePlainScene } from '../scenes/plainScenes';
import { cleanUpDeletedGroups } from './cleanUp';
import { pendingDeletions } from './pendingDeletions';
import { sendPendingDeletions } from './sendPendingDeletions';

withOwnClock();

const { BTN_FUNC_ON: ON, BTN_FUNC_SCENE: SCENE, BTN_FUNC_CUSTOM: CUSTOM, BTN_FUNC_NO_USE: NOTHING } = AppGlobals;
const FORMER = 7;
const OTHER = 9;
const scene = { sceneId: FORMER, name: 'Evening', icon: 0, sort: 0, quick: false, groupId: 0, items: [] as SceneItem[] };

let at: CloudHomeFixture;
beforeEach(async () => {
  at = await openCloudHome();
  joinMesh([unit({ deviceFunction: [DeviceFunctionTable.ONE_CMD_MULTI_DEVICES] })]);
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner' });
  at.home.scenes.push(structuredClone(scene));
  store('homeScene', { scenes: structuredClone(at.home.scenes) });
  store('unfinishedRecords', undefined);
  store('forgettings', undefined);
  at.home.buttons = [];
  at.home.sensors = [];
});
afterEach(() => at.close());

/** The targets that an older sensor was told to control. */
let called: number[][];

/** Accepts all commands that the device supports, until no work is left. Returns the commands. `isWoken`: it has slept until the first old one. */
async function listen(isOld = false, isWoken = false): Promise<number[][]> {
  const heard: number[][] = [];
  called = [];
  for (let round = 0; round < 2000 && (round < 100 || pendingDeletions.read('lakeside').length); round++) {
    await new Promise(resolve => setTimeout(resolve, 10));
    for (const [name, , , operation, data] of bridge.sent() as [string, unknown, unknown, number, number[]][]) {
      if (name === 'clientControlTargetSet') called.push(data);
      if (name === 'clientControlTargetGet') bridge.report('onClientControlTargetStatus', { srcType: 2, addr: LAMP_BYTES, status: 254, controlType: 2, controlTarget: called.at(-1)! } as never);
      const isHeard = operation === (isOld ? VENDOR_OP_LUMENO : BTN_FUNC_SET) || (isWoken && heard.length > 0);
      if (name !== 'vendorSend' || !isHeard) continue;
      heard.push(data);
      const answer = operation === VENDOR_OP_LUMENO ? { opcode: vendorOpcode(VENDOR_OP_LUMENO), data: buttonRecords.answer.make({ unused: 0, buttons: [] }) } : { opcode: BTN_FUNC_RET, data: [0] };
      bridge.report('onVendorDataReceived', { srcType: 2, addr: LAMP_BYTES, ...answer } as never);
    }
  }
  await settled();
  return heard;
}

const key = (func: number, ...sceneIds: number[]): DeviceButtonRecord =>
  ({ bdAddr: DEVICE, index: 2, action: 'normal', name: 'Door', actionTime: 0, cmds: [{ function: func, dests: sceneIds.map(sceneDestination) }] }) as unknown as DeviceButtonRecord;
const does = () => at.home.buttons.map(({ cmds: [{ function: func, dests }] }) => [func, ...dests.map(({ sceneId }: ButtonCmdDest) => sceneId)]);

test.each<[string, DeviceButtonRecord, boolean, number[]]>([
  ['its key does nothing', key(SCENE, FORMER), true, [NOTHING]],
  ['a key that started two scenes only starts the other one', key(CUSTOM, FORMER, OTHER), true, [CUSTOM, OTHER]],
  ['the keys of other scenes stay unchanged', key(SCENE, OTHER), false, [SCENE, OTHER]],
])('once a scene is deleted, %s', async (_, record, isTold, expected) => {
  at.home.buttons.push(record);
  await deletePlainScene(scene);
  expect([(await listen()).length > 0, does(), pendingDeletions.read('lakeside')]).toEqual([isTold, [expected], []]);
});

const GROUP = 163;
const groupKey = (...groupIds: number[]): DeviceButtonRecord =>
  ({ ...key(ON), cmds: [{ function: ON, dests: groupIds.map(groupId => ({ destType: 'group', groupId, percent: 3 })) }] }) as unknown as DeviceButtonRecord;

test.each([
  ['does nothing', [GROUP], [[NOTHING]]],
  ['only switches its other group', [GROUP, 160], [[ON, 160]]],
])('once a group is deleted, its key %s', async (_, groupIds, expected) => {
  at.home.buttons.push(groupKey(...groupIds));
  await cleanUpDeletedGroups([GROUP]);
  const told = await listen();
  expect([told.length > 0, at.home.buttons.map(({ cmds: [{ function: func, dests }] }) => [func, ...dests.map(({ groupId }) => groupId)]), pendingDeletions.read('lakeside')])
    .toEqual([true, expected, []]);
});

test('once a group is deleted, the buttons around a remote\'s big key no longer dim it', async () => {
  loadProducts(AppGlobals.APPERANCE);
  AppGlobals.ALL_DEVICES_UNITS = [unit({ pid: 127, cid: 32771 })];
  at.home.buttons.push({ ...groupKey(GROUP), index: 5 });
  await cleanUpDeletedGroups([GROUP]);
  expect((await listen()).map(([button]) => button).filter(button => button < 255)).toEqual([5, 6, 7, 8, 9]);
});

test('on an older panel, the key of a deleted scene gets a lamp that doesn\'t exist as its target', async () => {
  at.home.buttons.push(key(SCENE, FORMER));
  await deletePlainScene(scene);
  const told = (await listen(true)).map(buttonSet.read);
  expect([told, pendingDeletions.read('lakeside')]).toEqual([[expect.objectContaining({ button: 2, func: 8, target: [0, 0, 0, 0, 0, 0, 1] })], []]);
});

test('a remote that someone wakes while its key is being cleared gets the newer command again', async () => {
  at.home.buttons.push(key(SCENE, FORMER));
  await deletePlainScene(scene);
  const [old, again] = await listen(true, true);
  expect([buttonSet.read(old)?.button, again?.[0], pendingDeletions.read('lakeside')]).toEqual([2, 2, []]);
});

const link = (sensorMode: DeviceSensor['sensorMode'], slot: number, more: Partial<DeviceSensor>) =>
  ({ uid: `${slot}`, bdAddr: DEVICE, unit: 0, sensorMode, step1Time: slot, ...more }) as DeviceSensor;

test.each<[string, DeviceSensor[], string[]]>([
  ['in its only slot', [link('exists', 0, { destType: 'scene', destScene: FORMER })], []],
  ['on presence, and keeps its action for absence', [
    link('constantIllumination', 1, { destType: 'scene', destScene: FORMER }), link('constantIllumination', 0, { destType: 'unit', destBdAddr: 'AA:02', destUnit: 0 }),
  ], ['0']],
])('a sensor no longer starts a deleted scene %s', async (_, sensors, left) => {
  at.home.sensors.push(...sensors);
  await deletePlainScene(scene);
  expect([(await listen()).length > 0, at.home.sensors.map(({ uid }) => uid), pendingDeletions.read('lakeside')]).toEqual([true, left, []]);
});

const NO_TARGET = [0, 0, 0, 0, 0, 0, 0];
const lampLink = { uid: 'lamp', destType: 'unit', destBdAddr: 'AA:BB:CC:00:00:02', destUnit: 0, isLevel: true, level: 50 } as const;

test.each<[string, DeviceSensor[], number, number[][]]>([
  ['still controls its other lamp', [link('exists', 0, { destType: 'group', destGroup: GROUP }), link('exists', 0, lampLink)], 1, []],
  ['has no target any more', [link('exists', 0, { destType: 'group', destGroup: GROUP, function: 3 })], 0, [NO_TARGET]],
  ['only controls its other group', [
    link('exists', 0, { destType: 'group', destGroup: GROUP, function: 3 }), link('exists', 0, { uid: 'other', destType: 'group', destGroup: 160, function: 3 }),
  ], 0, [[1, 160, 0, 0, 0, 0, 0]]],
])('once a group is deleted, its sensor %s', async (_, sensors, lamps, calls) => {
  at.home.sensors.push(...sensors);
  await cleanUpDeletedGroups([GROUP]);
  const driven = (await listen()).flatMap(frame => customButton.read(frame)?.targets ?? []);
  expect([driven.length, called, at.home.sensors.length, pendingDeletions.read('lakeside')]).toEqual([lamps, calls, sensors.length - 1, []]);
});

test('an older sensor, which only accepts old commands, has no target once its scene is deleted', async () => {
  AppGlobals.ALL_DEVICES_UNITS = [unit({ deviceFunction: [] })];
  at.home.sensors.push(link('exists', 0, { destType: 'scene', destScene: FORMER }));
  await deletePlainScene(scene);
  const told = (await listen(true)).map(sensorLink.readSet);
  expect([told, called, pendingDeletions.read('lakeside')]).toEqual([[{ mode: 0, sceneId: FORMER }], [NO_TARGET], []]);
});

test('a key assigned to a new scene with a reused id isn\'t cleared on behalf of the deleted scene', async () => {
  at.home.buttons.push(key(SCENE, FORMER));
  const devices = AppGlobals.ALL_DEVICES;
  AppGlobals.ALL_DEVICES = [];
  await deletePlainScene(scene);
  await settled();
  expect([does(), pendingDeletions.read('lakeside')]).toEqual([[[NOTHING]], [{ bdAddr: DEVICE, sceneId: FORMER, button: 2 }]]);
  at.home.scenes.push(structuredClone(scene));
  Object.assign(at.home.buttons[0], { cmds: key(SCENE, FORMER).cmds });
  AppGlobals.ALL_DEVICES = devices;
  void sendPendingDeletions();
  expect([await listen(), pendingDeletions.read('lakeside')]).toEqual([[], []]);
});

test('a remote that was asleep when its scene was deleted is told as soon as somebody presses it', async () => {
  Object.assign(AppGlobals, { ALL_DEVICES: [], ALL_DEVICES_UNITS: [] });
  // The third key of this remote is its button 9.
  store('homeDevice', { devices: [{ bdAddr: DEVICE, pid: 123, cid: 32771 } as DeviceRecord] });
  at.home.buttons.push(key(SCENE, FORMER));
  await deletePlainScene(scene);
  await settled();
  void sendPendingDeletions(DEVICE);
  expect([(await listen())[0]?.[0], pendingDeletions.read('lakeside')]).toEqual([8, []]);

  // It is seen every 25 s while its page is open, and has no use for its deleted room.
  pendingDeletions.note('lakeside', { bdAddr: DEVICE, groupId: GROUP });
  at.arrived();
  await sendPendingDeletions(DEVICE);
  expect(at.arrived()).toEqual([]);
});

test('old keys for an id are cleared when a new scene gets that id', async () => {
  const free = Array.from({ length: 255 }, (_, id) => id + 1).find(id => !at.home.scenes.some(({ sceneId }) => sceneId === id))!;
  at.home.buttons.push(key(SCENE, free));
  const { sceneId } = await createPlainScene({ name: 'Soup', icon: 0, quick: false, groupId: 0 });
  expect([sceneId, (await listen()).length > 0, does()]).toEqual([free, true, [[NOTHING]]]);
});

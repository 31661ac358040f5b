import { DeviceButtonService } from '../../../cloud/services/DeviceButtonService';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../../core/ConfigStore';
import { feedback, hideToast } from '../../../core/feedback';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { syncTime } from '../../../mesh/day/rhythm';
import { product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { BTN_FUNC_RET } from '../../../mesh/frames/operations';
import { setTransport } from '../../../mesh/transport/transport';
import { LowPowerUtil } from './index';

const PANEL = '11:12:13:14:15:16';
const PANEL_BYTES = [0x16, 0x15, 0x14, 0x13, 0x12, 0x11];
const COMPANY = 32771;
const SWITCH = 1218;
const panelWith = (layout: string, productId: number) => product(productId, SWITCH, [], { lowPower: true, panel: { layout } });

let record: jest.SpyInstance;

beforeEach(() => {
  joinMesh([unit({ group: [0, 3], profileVer: 26 })]);
  DeviceFunctionTable.IS_SYNC_CONTROL = true;
  useProducts(panelWith('layout1Switch6', 1), panelWith('layout2Switch6', 2), panelWith('layout3Switch4', 3), panelWith('layout3Switch4V2', 4));
  record = jest.spyOn(DeviceButtonService, 'updateDeviceButton').mockResolvedValue({} as never);
  record.mockClear();
});

/** The panel accepts the last command. */
async function accept(): Promise<void> {
  bridge.report('onVendorDataReceived', { opcode: BTN_FUNC_RET - 0x10000, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: PANEL_BYTES, data: [0] });
  await Promise.resolve();
  await Promise.resolve();
}

const zeros = (count: number) => '00'.repeat(count);
const part = (command: string) => (command.length / 2).toString(16).padStart(2, '0') + command.padEnd(28, '0');
/** Room 3, whose lamp is also in group 0. */
const onRoom = '09020303050800010301';
const room = '03020303';
const oneCommand = (button: number, hold: string, up: string, targets: string) =>
  `0${button}83${zeros(15)}0000${part(hold)}00${part(up)}${targets}`;
const white = (button: number, level: string, temperature: string) => `0${button}840a05039203${level}${temperature}0000050800010301`;

const brighter = ['6c0396190000200300000000', '6c0396190000'] as const;
const darker = ['6c036ae6ffff200300000000', '6c036ae6ffff'] as const;
const colder = ['9f0396190000200300000000', '9f0396190000'] as const;
const warmer = ['9f036ae6ffff200300000000', '9f036ae6ffff'] as const;
const toggle = ['690396190000', '4603'] as const;

test.each<[string, number, number, string | undefined]>([
  ['eleven keys', 123, 0, oneCommand(0, ...toggle, onRoom)],
  ['eleven keys', 123, 1, oneCommand(1, 'a803ffff200300000000', 'a803ffff0000', room)],
  ['eleven keys', 123, 2, oneCommand(2, ...brighter, onRoom)],
  ['eleven keys', 123, 3, oneCommand(3, ...darker, onRoom)],
  ['eleven keys', 123, 4, undefined],
  ['eleven keys', 123, 5, oneCommand(5, ...colder, room)],
  ['eleven keys', 123, 6, oneCommand(6, ...warmer, room)],
  ['six keys', 1, 0, white(0, 'ee7f', 'ff7f')],
  ['six keys', 1, 1, white(1, 'ffff', '0000')],
  ['six keys', 1, 2, white(2, 'ee7f', '0000')],
  ['six keys', 1, 3, white(3, 'ffff', 'ffff')],
  ['six keys', 1, 4, oneCommand(4, '', '030501', onRoom)],
  ['six keys', 1, 5, oneCommand(5, ...toggle, onRoom)],
  ['six keys', 1, 6, oneCommand(6, ...darker, onRoom)],
  ['six keys', 1, 7, oneCommand(7, ...brighter, onRoom)],
  ['six keys', 1, 8, oneCommand(8, ...warmer, room)],
  ['six keys', 1, 9, oneCommand(9, ...colder, room)],
  ['on and off keys', 2, 0, oneCommand(0, '6c0396190000', '420301', onRoom)],
  ['on and off keys', 2, 1, oneCommand(1, ...warmer, room)],
  ['on and off keys', 2, 2, oneCommand(2, '6c036ae6ffff', '420300', '09020303050800000300')],
  ['on and off keys', 2, 3, oneCommand(3, ...colder, room)],
  ['on and off keys', 2, 4, oneCommand(4, '6c03cb0c0000200300000000', '6c03cb0c0000', onRoom)],
  ['on and off keys', 2, 5, oneCommand(5, '6c0335f3ffff200300000000', '6c0335f3ffff', onRoom)],
  ['four keys', 3, 0, oneCommand(0, ...toggle, onRoom)],
  ['four keys', 4, 1, white(0, 'ee7f', 'ff7f')],
  ['four keys', 3, 2, white(1, 'ffff', 'ffff')],
  ['four keys', 3, 3, undefined],
  ['another panel', 9, 0, undefined],
])('a panel with %s (%i) gets the right default in step %i', async (_, pid, step, frame) => {
  LowPowerUtil.sendButtonSetting(PANEL, step, 3, pid, COMPANY);
  const sent = bridge.sent().map(([name, address, to, operation, data]) => [name, address, to, operation, Buffer.from(data as number[]).toString('hex')]);
  expect(sent).toEqual(frame ? [['vendorSend', PANEL_BYTES, 0, 0x7ffa, frame]] : []);
  expect(record).not.toHaveBeenCalled();
  await accept();
  // Eleven-key panels aren't recorded here: their records hold the keys that the user sets, not the fixed ones.
  expect(record).toHaveBeenCalledTimes(frame && pid !== 123 ? 1 : 0);
});

test('the cloud stores the same settings, for a room or for a single lamp', async () => {
  const plain = { isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: 0, hue: 0, saturation: 0, onOff: false, notAuto: false };
  const kept = async () => {
    await accept();
    return record.mock.calls.pop();
  };
  const place = (index: number) => ({ homeUid: 'home', bdAddr: PANEL, index, action: 'normal' });
  LowPowerUtil.sendButtonSetting(PANEL, 6, 3, 1, COMPANY);
  expect(await kept()).toEqual([place(6), { actionTime: 0, cmds: [{ function: 11, dests: [{ destType: 'group', groupId: 3, ...plain, percent: -6550 }] }] }]);
  LowPowerUtil.sendButtonSetting(PANEL, 1, 3, 3, COMPANY);
  const white50 = { ...plain, isCtl: true, isLevel: true, level: 50, temperature: 32767, onOff: true, percent: 0 };
  expect(await kept()).toEqual([place(0), { actionTime: 0, cmds: [{ function: 4, dests: [{ destType: 'group', groupId: 3, ...white50 }] }] }]);
  void LowPowerUtil.setLowerButton123(PANEL, 6, [{ controlId: LAMP, index: 2, isGroup: false }], AppGlobals.BTN_FUNC_LEVEL, 6550);
  expect(await kept()).toEqual([place(6), { actionTime: 0, cmds: [{ function: 11, dests: [{ destType: 'unit', bdAddr: LAMP, unit: 2, ...plain, percent: 6550 }] }] }]);
});

test('the user doesn\'t see that the server has no record of a hidden button', async () => {
  hideToast();
  record.mockResolvedValue({ error: 'device button not found' });
  LowPowerUtil.sendButtonSetting(PANEL, 6, 3, 1, COMPANY);
  await accept();
  await new Promise(setImmediate);
  expect([record.mock.calls.length, feedback.get().toast?.text]).toEqual([1, undefined]);
});

test('battery panels receive the time of the home, and commands for sleep, ping and status', () => {
  jest.useFakeTimers({ now: new Date(2024, 2, 3, 21, 5, 9) });
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-330);
  for (const address of [LAMP, 'AABB', '']) {
    LowPowerUtil.syncLowPowerTime(address);
    LowPowerUtil.setLowPowerSleep(address);
    LowPowerUtil.pingLowPower(address);
    LowPowerUtil.getLowPowerOperatingStatus(address);
  }
  const zonesOf = (winter: number, summer: number) => Array.from({ length: 12 }, (_, month) => (month > 2 && month < 10 ? summer : winter)).join();
  // From another continent one device gets the home's time, and the others keep theirs.
  setTransport('cloud');
  ConfigStore.putValue(homeKey(AppGlobals.UUID, 'zone'), zonesOf(-5, -4));
  LowPowerUtil.syncLowPowerTime(LAMP);
  syncTime();
  // The same applies if only summer time makes a difference.
  ConfigStore.putValue(homeKey(AppGlobals.UUID, 'zone'), zonesOf(5.5, 6.5));
  syncTime();
  // Away from home but in the same time zone, all devices get it.
  ConfigStore.putValue(homeKey(AppGlobals.UUID, 'zone'), zonesOf(5.5, 5.5));
  syncTime();
  setTransport('bluetooth');
  jest.useRealTimers();
  expect(bridge.sent().filter(([name]) => !['setPhoneVAddr', 'setDataTransmitByBLE'].includes(name))).toEqual([
    ['timeSet', LAMP_BYTES, AppGlobals.UNIT_MASK_ALL, 2024, 3, 3, 21, 5, 9, 0, 5.5, 0],
    ['lowPowerGoSleep', LAMP_BYTES, 3],
    ['pingLowPower', LAMP_BYTES],
    ['vendorSend', LAMP_BYTES, 0, 5, [134]],
    ['timeSet', LAMP_BYTES, AppGlobals.UNIT_MASK_ALL, 2024, 3, 3, 10, 35, 9, 0, -5, 0],
    ['timeSet', AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, 2024, 3, 3, 21, 5, 9, 0, 5.5, 0],
  ]);
});

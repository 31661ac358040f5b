import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { sendButton, writeButton } from '../../mesh/control/buttonWriting';
import { bridge, joinMesh, LAMP, LAMP_BYTES, LAMP_VIRTUAL, unit } from '../../mesh/control/fakeMesh';
import { resetHiLink, resetHomeKit } from '../../mesh/control/gateways';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { getGatewayKey, setGatewayConfig } from '../gateway/gatewayConfiguration';
import { GateWayUtil } from '../gateway/GateWayUtil';
import { onVendorDataReceived } from './index';

jest.mock('../../core/feedback', () => ({ toastShort: jest.fn() }));
jest.mock('../gateway/gatewayConfiguration', () => ({ getGatewayKey: jest.fn(), setGatewayConfig: jest.fn() }));
jest.mock('../../cloud/services/DeviceUnitService', () => ({ DeviceUnitService: { updateDeviceUnit: jest.fn() } }));

const heard: [string, unknown][] = [];
const source = { addr: LAMP_BYTES, srcType: 2 };

/** The app events of one reply, without the one that every reply on operation 5 ends with. */
function receive(operation: number, data: number[], from: object = source): [string, unknown][] {
  onVendorDataReceived({ opcode: -32768 + operation, data, ...source, ...from });
  return heard.splice(0).filter(([name]) => name !== 'vendor_data_received');
}

beforeAll(() => {
  const emit = events.emit;
  jest.spyOn(events, 'emit').mockImplementation((name, payload) => {
    heard.push([name, payload]);
    emit(name, payload);
  });
});

beforeEach(() => {
  joinMesh([unit({})]);
  heard.length = 0;
  jest.clearAllMocks();
});

const BTN_FUNC_RET = 0x7ffb;
const address = [0x16, 0x15, 0x14, 0x13, 0x12, 0x11];
const part = (...command: number[]) => [command.length, ...command, ...Array(14 - command.length).fill(0)];
const parts = (hold: number[], up: number[]) => [...part(), 0, 0, ...part(...hold), 0, ...part(...up)];

describe('a reply with settings', () => {
  const reply = { opcode: -32763, ...source };
  test.each<[string, number[], ...[string, unknown][]]>([
    [
      'panel', [11, 0xff, 0xff, 1, 0, 2, 0, 3, 1],
      ['bg_normal_level', { ...reply, level: 100 }], ['motion_duration', { ...reply, duration: 259 }], ['switch_vibrate', { ...reply, vibration: 2 }],
    ],
    ['backlight hours', [14, 254, 22, 30, 6, 5], ['bg_time', { ...reply, startHour: 22, startMinute: 30, endHour: 6, endMinute: 5 }]],
    ['product of a driver', [31, 254, 0x2d, 0x01], ['get_pwm_pid', { ...reply, pid: 301 }]],
    ['output current', [37, 254, 0x5e, 0x01], ['get_current', { ...reply, current: 350 }]],
    ['linked scene, signed bytes', [25, -2, 1, 0x10, 0x01], ['get_link_scene', { ...reply, status: 254, mode: 1, sceneId: 272 }]],
    ['link accepted', [25, 0], ['get_link_scene', { ...reply, status: 0, mode: 0, sceneId: 0 }]],
    ['indicator', [42, 254, 1], ['get_indicator_led', { ...reply, status: 254, onOff: 1 }]],
    ['air conditioning', [57], ['aircondition_change', 1]],
    ['a frequency, passed on unread', [83, 1], ['get_light_freq', { ...reply, data: [83, 1] }]],
    ['nothing for an unknown setting', [200]],
    ['nothing for an empty frame', []],
    ['nothing for a truncated frame', [31, 254, 1]],
    ['output current with an extra byte', [37, 254, 0x5e, 0x01, 3], ['get_current', { ...reply, current: 350 }]],
  ])('is reported to the app: %s', (_, data, ...expected) => {
    expect(receive(5, data)).toEqual(expected);
  });

  test.each([['HomeKit', resetHomeKit], ['HiLink', resetHiLink]])('that a gateway has left %s is only shown to the user who requested that', (_, reset) => {
    receive(5, [39, 0]);
    expect(toastShort).not.toHaveBeenCalled();
    reset(LAMP);
    receive(5, [39, 0]);
    expect(toastShort).toHaveBeenCalledWith('Successful operation');
  });

  test('that a driver has accepted its new product causes another ping', () => {
    PingUtil.CHANGE_PID_MAC = [{ btAddr: LAMP, pid: 1, isFlag: false }];
    receive(5, [31, 0]);
    expect(PingUtil.CHANGE_PID_MAC[0].isFlag).toBe(true);
    expect(bridge.sent()).toEqual([['pingDelay', LAMP_BYTES, 0, 0], ['sendDeviceConfigChanged', LAMP_BYTES]]);
  });
});

describe('gateways', () => {
  test('the session token goes to gateways of the mesh only', () => {
    receive(5, [28, 254, 1]);
    expect(setGatewayConfig).not.toHaveBeenCalled();
    AppGlobals.ALL_DEVICES_UNITS = [unit({ apperanceType: 'gateway' })];
    receive(5, [28, 254, 0]);
    expect(setGatewayConfig).not.toHaveBeenCalled();
    receive(5, [28, 254, 1]);
    expect(setGatewayConfig).toHaveBeenCalledWith(LAMP);
    receive(5, [28, 0]);
    expect(ConfigStore.getValue('isGateWayServerConfig')).toBe('false');
  });

  test('a gateway that requests its key gets it, also with a virtual address', () => {
    receive(5, [22, 254, 1], { addr: [...LAMP_VIRTUAL, 0, 0], srcType: 1 });
    expect(getGatewayKey).toHaveBeenCalledWith(LAMP);
    receive(5, [22, 254, 0]);
    expect(DeviceUnitService.updateDeviceUnit).toHaveBeenCalledWith(LAMP, 0, { attr: { gateWay: { publicKey: true } } });
    receive(5, [22, 0], { addr: [9, 9, 9, 9], srcType: 1 });
    expect(DeviceUnitService.updateDeviceUnit).toHaveBeenCalledTimes(1);
  });

  test('a gateway of another home is bound to the current one', () => {
    const bind = jest.spyOn(GateWayUtil, 'setWifiHomeUid');
    expect(receive(12, [13]).map(([name]) => name)).toEqual(['gate_way_setting']);
    receive(12, [13, 4, ...Buffer.from('home')]);
    receive(12, [13, 4, 1, 2]);
    GateWayUtil.GET_HOME_UID_BTADDR = [LAMP];
    receive(12, [13, 0]);
    expect(bind).not.toHaveBeenCalled();
    receive(12, [13, 0]);
    expect(bind).toHaveBeenCalledWith(LAMP, 'home');
    expect(bridge.sent()).toEqual([['vendorSend', LAMP_BYTES, 0, 12, [10, 4, ...Buffer.from('home')]]]);
  });
});

describe('button tables', () => {
  const old = (func: number, type: number, ...target: number[]) => [func, 1, type, ...target, ...Array(7 - target.length).fill(0), 5, 0, 0, 0x80, 0, 0];

  test('are read from old panels', () => {
    const table = [old(1, 0, ...address, 2), old(2, 1, 33, 0), old(0, 0), old(3, 0, ...address, 0)].flat();
    const [[name, buttons]] = receive(0x1002, table);
    expect(name).toBe('get_button_setting');
    expect(buttons).toMatchObject({ ...source, buttonSetting: [
      { key: 0, btn: 0, func: 1, addr: '11:12:13:14:15:16', index: 2, isAck: true, scene: 5, per: 50 },
      { key: 1, btn: 1, addr: 33, index: 0 },
      { key: 2, btn: -1 },
      { key: 3, btn: 3 },
    ] });
    expect([...receive(0x1002, table.slice(1)), ...receive(0x1002, [...table, 0])]).toEqual([]);
  });

  test('are read from function records', () => {
    const record = (func: number, type: number, ...target: number[]) => [func, 1, type, ...target, ...Array(7 - target.length).fill(0), 0, 0, 0, 0x80, 0, 0];
    const data = [2, 0, ...record(5, 0, ...address, 8), ...record(1, 1, 2, 33, 34), ...record(1, 0), ...record(1, 7, 1)];
    expect(receive(5, data)).toMatchObject([['get_button_settings', {
      ...source,
      buttonSettings: [
        { btn: 0, per: 50, controlData: [{ controlId: '11:12:13:14:15:16', index: 3, isGroup: false }] },
        { btn: 1, per: 10, controlData: [{ controlId: 33, isGroup: true }, { controlId: 34, isGroup: true }] },
        { btn: -1, controlData: [] },
        { btn: 0 },
      ],
    }]]);
    expect(receive(5, [2, 0, ...record(11, 1, 1, 33).slice(0, -4), 0xcd, 0xcc, 0xff, 0xff])).toMatchObject([['get_button_settings', { buttonSettings: [{ func: 11, per: -20 }] }]]);
    expect(receive(5, [2, 0])).toEqual([['get_button_settings', { ...source, buttonSettings: [] }]]);
    expect(receive(5, data.slice(0, 20))).toEqual([]);
  });
});

describe('the answer about a button', () => {
  const button = (data: number[]) => {
    const [first, second, ...more] = receive(BTN_FUNC_RET, data);
    expect([first[0], more]).toEqual(['get_sensor_setting', []]);
    return second && (second[1] as { buttonSetting: object[] }).buttonSetting;
  };

  test.each<[string, number[], object]>([
    ['a toggle in sync with its targets', [1, 0x83, ...parts([], [0x47, 3]), 13, 9, 2, ...address, 4, 0, 2, 3, 161],
      { btn: 1, func: 3, per: 3, controlData: [{ controlId: '11:12:13:14:15:16', index: 2, isGroup: false }, { controlId: 161, isGroup: true }] }],
    ['a step down', [0, 3, ...parts([], [0x66, 3, 0x6a, 0xe6, 0xff, 0xff]), 0], { func: 11, per: -10 }],
    ['a scene on a long press', [0, 3, ...parts([0x10, 3, 7], []), 0], { func: 6, scene: 7, sceneAuto: true, isClick: false, isLongClick: true }],
    ['a toggled scene on a long press', [0, 3, ...parts([0x1b, 3, 7], []), 0], { func: 18, scene: 7, sceneAuto: true, isLongClick: true }],
    ['a toggled scene of one group', [0, 3, ...parts([], [0x1b, 3, 7]), 3, 2, 3, 161], { func: 18, sceneAuto: false, isClick: true }],
    ['a manual scene', [0, 3, ...parts([], [0x0c, 3, 7]), 0], { func: 6, sceneAuto: false }],
    ['no function', [2, 0, 8, ...Array(8).fill(255), ...part(0x82, 5, 2, 0), 0, 0, ...part(), 1, ...part(0x82, 5, 2, 1)], { btn: 2, func: 13, scene: -1 }],
    ['a step in the other direction', [0, 3, ...parts([], [0x69, 3, 0x6a, 0xe6, 0xff, 0xff]), 0], { func: 5, per: -10 }],
    ['another address length', [2, 0, 4, 1], { func: 0, scene: -1, per: 3 }],
  ])('is read: %s', (_, data, expected) => {
    expect(button(data)).toMatchObject([expected]);
  });

  test('is read for a custom button, with targets that have their own states, and a scene', () => {
    const data = [
      0, 4,
      17, 4, ...address, 1, 0, 0xd3, 3, 0xff, 0x7f, 0x10, 0, 0x20, 0,
      10, 5, 161, 0x92, 3, 0xff, 0xff, 0x30, 0, 5, 0,
      10, 5, 162, 0x42, 3, 1, 0, 0, 0, 0, 0,
      11, 5, 0, 0x10, 3, 7, 0, 0, 0, 0, 15, 0,
      3, 8, 1, 1,
    ];
    expect(button(data)).toMatchObject([{
      func: 4,
      controlData: [
        { controlId: '11:12:13:14:15:16', index: 0, isHsl: true, level: 50, hue: 16, saturation: 32, temperature: -1, onOff: true },
        { controlId: 161, isGroup: true, isHsl: false, isCtl: true, level: 100, temperature: 48, deltaUv: 5, saturation: 32 },
        { controlId: 162, isLevel: false, level: 0, onOff: true },
        { sceneId: 7, delayTime: 1500, sort: 1, apperanceType: 'scene' },
      ],
    }]);
  });

  test('is dropped if truncated, and empty for an unknown kind of control', () => {
    expect(button([0, 1, 5])).toEqual([]);
    expect(button([0, 3, ...parts([], [0x47, 3]), 12, 9, 2])).toBeUndefined();
    expect(button([0, 0])).toBeUndefined();
  });

  test('shows the result of the phone\'s own writes, but not of those by another phone', () => {
    DeviceFunctionTable.IS_SYNC_CONTROL = true;
    writeButton(LAMP_BYTES, [0, 4]);
    writeButton(LAMP_BYTES, [1, 4]);
    sendButton(LAMP_BYTES, [2, 4]);
    expect(receive(BTN_FUNC_RET, [9])[1]).toEqual(['button_setting_status', { ...source, status: 9, isOwn: false }]);
    receive(BTN_FUNC_RET, [9]);
    expect(DeviceFunctionTable.IS_SYNC_CONTROL).toBe(true);
    expect(toastShort).not.toHaveBeenCalled();
    for (const status of [9, 5, 0]) receive(BTN_FUNC_RET, [status]);
    for (const status of [0, 9, 5]) expect(receive(BTN_FUNC_RET, [status])[1]).toEqual(['button_setting_status', { ...source, status, isOwn: false }]);
    expect(DeviceFunctionTable.IS_SYNC_CONTROL).toBe(false);
    expect(jest.mocked(toastShort).mock.calls.flat()).toEqual([
      'Configuration failed, please try again! Error code: 9', 'Error:5', 'Successful operation',
    ]);
  });

  test('contains the configured buttons', () => {
    expect(receive(0x7ffc, [0, 255])).toEqual([['get_button_config', { ...source, config: [0, 255] }]]);
  });
});

test('random replies never throw, and don\'t change the state of the app', () => {
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  const operations = [5, 5, 12, 19, 34, 0x1002, 0x7fb0, 0x7fd3, BTN_FUNC_RET, BTN_FUNC_RET, BTN_FUNC_RET, 0x7ffc, 77];
  const error = jest.spyOn(console, 'error');
  for (let round = 0; round < 4000; round++) {
    const data = Array.from({ length: 2 + random(90) }, () => random(256) - 128);
    // Half of them begin as real answers do.
    if (round % 2) data[1] = [0, 3, 4, 0x83, 254][random(5)];
    receive(operations[random(operations.length)], data, { addr: data.slice(0, random(8)), srcType: random(4) });
  }
  onVendorDataReceived({ opcode: 5 } as never);
  expect(error).not.toHaveBeenCalled();
  expect(setGatewayConfig).not.toHaveBeenCalled();
  expect(AppGlobals.ALL_DEVICES_UNITS).toEqual([unit({})]);
});

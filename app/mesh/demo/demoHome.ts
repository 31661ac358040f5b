import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID } from '../../core/conditions';
import { writeJson } from '../../core/ConfigStore';
import type { DeviceKind } from '../../core/deviceKinds';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { settings } from '../../core/settings';
import type { LocalDevice, LocalHome, LocalRoom } from '../../core/types/localHome';
import { BleUtil } from '../BleUtil';
import { DeviceFunctionTable } from '../devices/DeviceFunctionTable';

/** The sample home of the virtual experience. */

const COMPANY = 32771;

/** Each room has three ids: for its lights, its curtains and its sensors. */
const roomIds = (roomId: number): number[] => [roomId, roomId + AppGlobals.LIGHT_GROUP_NUM, roomId + AppGlobals.CURTAIN_GROUP_NUM];

/** Rooms of a new home: those that hold all devices of a kind, and one for each name. */
export const newRooms = (names: readonly string[]): LocalRoom[] => [
  ...roomIds(0).map(roomId => ({ roomId, name: MessageCatalog.t('room0'), groups: [], sort: 0 })),
  ...names.flatMap((name, i) => roomIds(i + 1).map(roomId => ({ roomId, name, isUpdateName: false, groups: [], sort: i + 1 }))),
];

export const usualRooms = (): string[] => (['room1', 'room2', 'room3'] as const).map(key => MessageCatalog.t(key));

type Own = Partial<LocalDevice> & Pick<LocalDevice, 'group' | 'apperanceType' | 'appId' | 'pid' | 'cid'>;

const device = (name: MessageKey, own: Own): LocalDevice => ({
  btAddr: BleUtil.randomMac(),
  index: 0,
  name: MessageCatalog.t(name),
  type: 0,
  isGroup: false,
  isLoad: false,
  unitCount: 1,
  deviceFunction: [DeviceFunctionTable.ONE_CMD_MULTI_DEVICES, DeviceFunctionTable.SCENE_ADD_WITH_PARAMETERS],
  ...own,
});

const shown = { isChecked: false, isSetting: 0, temperature: 0, hue: 0, saturation: 0, maxBrightness: 100, transitionTime: 3000 };

const light = (name: MessageKey, sort: number, own: Partial<LocalDevice> = {}): LocalDevice => device(name, {
  ...shown, group: [0, 1], apperanceType: AppGlobals.LIGHT_TYPE, appId: 4369, pid: 9, cid: COMPANY,
  onOff: true, level: 30, isHsl: false, isCtl: true, isLevel: true, isSensor: true, isRhythmOpen: false, rhythmData: [], sort, ...own,
});

const lights = (): LocalDevice[] => [
  light('device1', 1, { appId: 61698, isHsl: true, temperature: 65535, hue: 65535, saturation: 65535 }),
  light('device2', 2, { appId: 61697, group: [0, 2], isHsl: true, temperature: 65535 }),
  light('device3', 3, { group: [0, 3], isHsl: true }),
  light('device4', 4, { isHsl: true }),
  ...(['device5', 'device6', 'device7', 'device8', 'device9', 'device10', 'device11', 'device12', 'device13'] as const)
    .map((name, i) => light(name, i + 5)),
];

const BUTTONS = ['1', '2', '3', '4', '5', '6', '7', '8'];

/** One panel: two loads and its buttons. */
function panel(): LocalDevice[] {
  const part = (index: number, apperanceType: DeviceKind, sort: number) => device('switch_button4', {
    ...shown, btAddr: '11:11:22:22:33:33', index, group: [0, 1], apperanceType, appId: 0, pid: 16, cid: COMPANY,
    onOff: false, level: 0, isHsl: false, isCtl: false, isLevel: false, isSensor: false, unitCount: 2, sort,
    buttonNames: [...BUTTONS], buttonSettings: [...BUTTONS], bgLevel: 0, startHour: 0, startMinute: 0, endHour: 0, endMinute: 0,
  });
  return [part(0, AppGlobals.LIGHT_TYPE, 10000), part(1, AppGlobals.LIGHT_TYPE, 7), part(2, AppGlobals.SWITCH_TYPE, 20000)];
}

const curtain = (name: MessageKey, sort: number, group: number[], appId: number, pid = 2, cid = COMPANY): LocalDevice => device(name, {
  ...shown, group, apperanceType: AppGlobals.CURTAIN_TYPE, appId, pid, cid,
  onOff: true, level: 20, isHsl: false, isCtl: false, isLevel: true, isSensor: false, sort,
});

const sensor = (name: MessageKey, group: number[]): LocalDevice =>
  device(name, { group, apperanceType: AppGlobals.SENSOR_TYPE, appId: 61722, pid: 6, cid: COMPANY, controlIds: [] });

function demoHome(): LocalHome {
  const name = AppGlobals.DEMO_NET_NAME;
  return {
    name,
    location: '',
    authority: AppGlobals.ADMIN,
    uuid: DEMO_HOME_UID,
    netData: [{
      netId: '1',
      name,
      password: settings.demoMeshPassword,
      rooms: newRooms(usualRooms()),
      groups: [],
      scene: AppGlobals.SAVE_SCENE,
      quick: [],
      devices: [
        ...lights(),
        ...panel(),
        curtain('device14', 1, [32, 33], 61700, 61700, 1465),
        curtain('device15', 2, [32, 33], 61700),
        curtain('device16', 3, [32, 34], 61718),
        curtain('device17', 4, [32, 34], 61718),
        sensor('device18', [64, 65]),
        sensor('device19', [64, 66]),
      ],
    }],
  };
}

/** Resets the demo home and discards all changes. */
export function writeDemoHome(): void {
  writeJson('data', { data: [demoHome()] });
}

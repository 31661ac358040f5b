import { View, type StyleProp, type ViewStyle } from 'react-native';
import { AppGlobals } from '../core/AppGlobals';
import { hasTile, type TileKind } from '../core/deviceKinds';
import { Top } from '../core/styles';
import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../mesh/devices/panelLayouts';
import { Icon, type IconName } from './Icon';

interface LampLike {
  isGroup?: boolean;
  isHsl?: boolean;
  isCtl?: boolean;
  isLevel?: boolean;
  onOff?: boolean | number;
}

/** The fields that decide on a device's picture, in unit views, group views and stored devices. */
export interface DeviceLike extends LampLike {
  apperanceType: string;
  pid?: number | string;
  cid?: number | string;
}

/** Pictures of a lamp that is on or off, by the first flag that is set. */
type LampPictures = Record<'isGroup' | 'isHsl' | 'isCtl' | 'isLevel' | 'plain', readonly [on: IconName, off: IconName]>;

const inRows: LampPictures = {
  isGroup: ['LAMPGROUP_ICON_ON', 'LAMPGROUP_ICON_OFF'],
  isHsl: ['LAMP_ICON_RGB_PRE', 'LAMP_ICON_RGB_NOR'],
  isCtl: ['LAMP_ICON_OTC_PRE', 'LAMP_ICON_OTC_NOR'],
  isLevel: ['LAMP_ICON_BRIGHT_PRE', 'LAMP_ICON_BRIGHT_NOR'],
  plain: ['LAMP_ICON_ON_PRE', 'LAMP_ICON_ON_NOR'],
};

const onTiles: LampPictures = {
  isGroup: ['LAMP_ON_BRIGHTG', 'LAMP_OFF_BRIGHTG'],
  isHsl: ['LAMP_ON_RGB', 'LAMP_OFF_RGB'],
  isCtl: ['LAMP_ON_OTC', 'LAMP_OFF_OTC'],
  isLevel: ['LAMP_ON_BRIGHT', 'LAMP_OFF_BRIGHT'],
  plain: ['LAMP_ON', 'LAMP_OFF'],
};

function lampPicture(pictures: LampPictures, lamp: LampLike): IconName {
  const kind = (['isGroup', 'isHsl', 'isCtl', 'isLevel'] as const).find(flag => lamp[flag]) ?? 'plain';
  return pictures[kind][lamp.onOff ? 0 : 1];
}

/** The lamp on a light's tile. Downloaded themes have no pictures of their own for rhythms and offline lamps. */
export function tileLampIcon({ isRhythm, isLine, ...lamp }: LampLike & { isRhythm: boolean; isLine: number }): IconName {
  if (AppGlobals.IS_THEME_IMAGE_LOCAL) {
    if (isRhythm && lamp.isGroup) return lamp.onOff ? 'LAMP_ON_JIELV_G' : 'LAMP_OFF_JIELV_G';
    if (isRhythm) return lamp.onOff ? 'LAMP_ON_JIELV' : 'LAMP_OFF_JIELV';
    if (!lamp.isGroup && !isLine) return 'LAMP_OFFLINE';
  }
  return lampPicture(onTiles, lamp);
}

/** Panels by their number of keys; five keys look like six. */
const panels: Partial<Record<number, IconName>> = {
  0: 'CMP_ICON', 2: 'MBKG2_ICON', 3: 'MBKG3_ICON', 4: 'MBKG4_ICON', 5: 'MBKG6_ICON', 6: 'MBKG6_ICON',
};

/** Panels that look like a remote control, by number of keys and name of the layout. */
const remotes: Partial<Record<string, IconName>> = {
  '4 layout1Switch4': 'MBKG4_YKQ_ICON',
  '4 layout3Switch4': 'SHEBEI_ICON_YKQ1',
  '4 layout3Switch4V2': 'SHEBEI_ICON_YKQ1',
  '6 layout1Switch6': 'SHEBEI_ICON_YKQ6',
  '6 layout2Switch6': 'SHEBEI_ICON_YKQ1',
};

/** Picture of a wall panel, by keys and layout. Panels with a single key, and unlisted ones, have none. */
export function panelIcon(buttons = -1, layout = ''): IconName | undefined {
  if (buttons >= 8) return 'MBKG8_ICON';
  return remotes[`${buttons} ${layout}`] ?? panels[buttons];
}

const opensToTheSide = (pid: number, cid: number): boolean =>
  DeviceFunctionByPidCidUtil.isCurtain1(pid, cid) || DeviceFunctionByPidCidUtil.isDreamCurtain(pid, cid);

export const curtainMoves = (pid: number, cid: number): readonly [open: IconName, stop: IconName, close: IconName] => (
  opensToTheSide(pid, cid)
    ? ['CONTROL_CURTAIN_ICON_ON', 'CONTROL_CURTAIN_ICON_STOP', 'CONTROL_CURTAIN_ICON_OFF']
    : ['CONTROL_CURTAIN_ICON_UP', 'CONTROL_CURTAIN_ICON_STOP', 'CONTROL_CURTAIN_ICON_DOWN']
);

function curtainPicture(pid: number, cid: number, isOpen: boolean): IconName {
  if (opensToTheSide(pid, cid)) return isOpen ? 'CURTAIN_ICON' : 'CURTAIN_ICON_CLOSE';
  return isOpen ? 'CURTAIN1_ICON' : 'CURTAIN1_ICON_CLOSE';
}

const pictures: Record<TileKind, (device: LampLike, pid: number, cid: number) => IconName | undefined> = {
  light: lamp => lampPicture(inRows, lamp),
  curtain: ({ onOff }, pid, cid) => curtainPicture(pid, cid, !!onOff),
  switch: (_, pid, cid) => panelIcon(SwitchLayoutConst.getSwitchButtons(pid, cid), SwitchLayoutConst.getSwitchLayout(pid, cid)),
  sensor: () => 'DEVICE_CGQ_ICON',
};

export function deviceIcon(device: DeviceLike): IconName | undefined {
  const { apperanceType, pid, cid } = device;
  return pictures[hasTile(apperanceType) ? apperanceType : 'light'](device, Number(pid ?? -1), Number(cid ?? -1));
}

const placed = (name: IconName, size: number, style: StyleProp<ViewStyle>) => <View style={style}><Icon name={name} size={size} /></View>;

const checkMark = (isChosen: boolean): IconName => (isChosen ? 'CHOOSE_ICON_PRE' : 'CHOOSE_ICON_NOR');

/** Pictures of devices, with the style for a row. */
export const DeviceIconUtil = {
  initImg(device: DeviceLike) {
    const name = deviceIcon(device);
    return name && placed(name, 20, Top.curtainLightImg);
  },
};

/** Pictures of states, with the style for a row. */
export const StateImageUtil = {
  /** The low end of a brightness slider. */
  initDarkImg: () => placed('CONTROL_BRIGH_ICON_DARK', 13, { alignSelf: 'center', marginRight: 5 }),
  /** The high end of a brightness slider. */
  initBrightImg: () => placed('CONTROL_BRIGH_ICON_BRIGHT', 19, { alignSelf: 'center', marginLeft: 5 }),
  initLampImg: (lamp: LampLike) => placed(lampPicture(onTiles, lamp), 27, Top.lightImg),
  initCheckImg: (isChosen: boolean) => placed(checkMark(isChosen), 20, Top.nextImg),
  /** Has no margin at the right when the app's own pictures are used. */
  initCheckImg1: (isChosen: boolean) => placed(checkMark(isChosen), 20, AppGlobals.IS_THEME_IMAGE_LOCAL ? Top.img : Top.nextImg),
  initOnOffImg: (isOn: boolean) => placed(isOn ? 'CONTROL_LAMP_ICON_ALLON' : 'CONTROL_LAMP_ICON_ALLOFF', 21, Top.img),
};

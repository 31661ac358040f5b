import type { IconName } from '../../../components/Icon';
import { AppGlobals } from '../../../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { ControlTile } from './Tiles';

/** What a quick operation switches, as it stands. The built-in pictures show a room of curtains as a curtain, a downloaded theme as a room. */
export function quickIcon({ onOff, isHsl, isCtl, isLevel, apperanceType, quickId, pid = 0, isGroup, cid = 0 }: ControlTile): IconName {
  const isCurtain = apperanceType === AppGlobals.CURTAIN_TYPE;
  const isRoom = isGroup && Number(quickId) < AppGlobals.GROUP_START_ID;
  if (isRoom && !(isCurtain && AppGlobals.IS_THEME_IMAGE_LOCAL)) return onOff ? 'HOME_HOME_SCENE_PRE' : 'HOME_HOME_SCENE';
  if (isCurtain && opensToTheSide(pid, cid)) return onOff ? 'HOME_ICON_CHUANG_PRE' : 'HOME_ICON_CHUANG_CLOSE';
  if (isCurtain) return onOff ? 'HOME_ICON_CHUANG1_PRE' : 'HOME_ICON_CHUANG1_CLOSE';
  if (isGroup) return onOff ? 'LAMP_ON_BRIGHTG' : 'LAMP_OFF_BRIGHTG';
  if (isHsl) return onOff ? 'LAMP_RGB_PRE' : 'LAMP_RGB_NOR';
  if (isCtl) return onOff ? 'LAMP_OTC_PRE' : 'LAMP_OTC_NOR';
  if (isLevel) return onOff ? 'LAMP_BRIGHT_PRE' : 'LAMP_BRIGHT_NOR';
  return onOff ? 'LAMP_ON_PRE' : 'LAMP_ON_NOR';
}

function opensToTheSide(pid: number, cid: number): boolean {
  const { isCurtain1, isDreamCurtain } = DeviceFunctionByPidCidUtil;
  return isCurtain1(pid, cid) || (AppGlobals.IS_THEME_IMAGE_LOCAL && isDreamCurtain(pid, cid));
}

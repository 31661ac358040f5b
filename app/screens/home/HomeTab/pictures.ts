import type { IconName } from '../../../components/Icon';
import { AppGlobals } from '../../../core/AppGlobals';
import { isControlled, type ControlledKind } from '../../../core/deviceKinds';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { ControlTile } from './Tiles';

const pictures: Record<ControlledKind, (tile: ControlTile) => IconName> = {
  light({ onOff, isGroup, isHsl, isCtl, isLevel }) {
    if (isGroup) return onOff ? 'LAMP_ON_BRIGHTG' : 'LAMP_OFF_BRIGHTG';
    if (isHsl) return onOff ? 'LAMP_RGB_PRE' : 'LAMP_RGB_NOR';
    if (isCtl) return onOff ? 'LAMP_OTC_PRE' : 'LAMP_OTC_NOR';
    if (isLevel) return onOff ? 'LAMP_BRIGHT_PRE' : 'LAMP_BRIGHT_NOR';
    return onOff ? 'LAMP_ON_PRE' : 'LAMP_ON_NOR';
  },
  curtain({ onOff, pid = 0, cid = 0 }) {
    if (opensToTheSide(pid, cid)) return onOff ? 'HOME_ICON_CHUANG_PRE' : 'HOME_ICON_CHUANG_CLOSE';
    return onOff ? 'HOME_ICON_CHUANG1_PRE' : 'HOME_ICON_CHUANG1_CLOSE';
  },
};

/** Picture of what a quick operation switches, by its state. Only the built-in theme shows a room of curtains as a curtain. */
export function quickIcon(tile: ControlTile): IconName {
  const { onOff, apperanceType, quickId, isGroup } = tile;
  const kind = isControlled(apperanceType) ? apperanceType : AppGlobals.LIGHT_TYPE;
  const isRoom = isGroup && Number(quickId) < AppGlobals.GROUP_START_ID;
  if (isRoom && !(kind === AppGlobals.CURTAIN_TYPE && AppGlobals.IS_THEME_IMAGE_LOCAL)) return onOff ? 'HOME_HOME_SCENE_PRE' : 'HOME_HOME_SCENE';
  return pictures[kind](tile);
}

function opensToTheSide(pid: number, cid: number): boolean {
  const { isCurtain1, isDreamCurtain } = DeviceFunctionByPidCidUtil;
  return isCurtain1(pid, cid) || (AppGlobals.IS_THEME_IMAGE_LOCAL && isDreamCurtain(pid, cid));
}

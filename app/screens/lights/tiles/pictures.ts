import type { IconName } from '../../../components/Icon';
import type { LightTile, WholeRoom } from './types';

/** The lamp of a tile: what it can do, whether it is lit, offline or follows a rhythm. */
export function lampIcon({ isGroup, isRhythm, isLine, isHsl, isCtl, isLevel, onOff }: LightTile): IconName {
  if (isGroup && isRhythm) return onOff ? 'LAMP_ON_JIELV_G' : 'LAMP_OFF_JIELV_G';
  if (isGroup) return onOff ? 'LAMP_ON_BRIGHTG' : 'LAMP_OFF_BRIGHTG';
  if (!isLine) return 'LAMP_OFFLINE';
  if (isRhythm) return onOff ? 'LAMP_ON_JIELV' : 'LAMP_OFF_JIELV';
  if (isHsl) return onOff ? 'LAMP_ON_RGB' : 'LAMP_OFF_RGB';
  if (isCtl) return onOff ? 'LAMP_ON_OTC' : 'LAMP_OFF_OTC';
  if (isLevel) return onOff ? 'LAMP_ON_BRIGHT' : 'LAMP_OFF_BRIGHT';
  return onOff ? 'LAMP_ON' : 'LAMP_OFF';
}

export const wholeRoomIcon = ({ allOnOff }: WholeRoom): IconName => (allOnOff ? 'LAMP_ON' : 'LAMP_OFF');

/** A wall panel by its keys; a product that the catalogue lacks has none. */
export function panelIcon(buttons = -1, layout = ''): IconName | undefined {
  if (buttons >= 8) return 'MBKG8_ICON';
  if (buttons === 6 && layout === 'layout1Switch6') return 'SHEBEI_ICON_YKQ6';
  if (buttons === 6 && layout === 'layout2Switch6') return 'SHEBEI_ICON_YKQ1';
  if (buttons === 4 && layout === 'layout1Switch4') return 'MBKG4_YKQ_ICON';
  if (buttons === 4 && (layout === 'layout3Switch4' || layout === 'layout3Switch4V2')) return 'SHEBEI_ICON_YKQ1';
  return ({ 0: 'CMP_ICON', 2: 'MBKG2_ICON', 3: 'MBKG3_ICON', 4: 'MBKG4_ICON', 5: 'MBKG6_ICON', 6: 'MBKG6_ICON' } as const)[buttons as 0];
}

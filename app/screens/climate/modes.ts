import { AirSystemConsts } from '../../cloud/AirSystemConsts';
import { AirUtil } from '../../commands/AirUtil';
import type { IconName } from '../../components/Icon';
import { iconLists } from '../../core/iconFiles';
import type { MessageKey } from '../../core/MessageCatalog';

/** Icon of an air unit's mode: heating, cooling, drying, off or ventilation. */

export const modeIcon = (mode: number): IconName => iconLists.KT_ICON_MOSHI[mode] || 'kt_icon_moshi_close';

const colours: Partial<Record<number, readonly [string, string, ...string[]]>> = {
  1: ['#E66F2D', '#F2863F', '#F3A979'],
  2: ['#0271C5', '#0E85E0', '#86CCFD'],
  7: ['#6FBBCB', '#38A7BF'],
  8: ['#B2B2B2', '#999999'],
};

const VENTILATION = 0;

/** A fresh-air unit has one mode, which is called after what it brings. */
export const modeName = (mode: number, airType: number): MessageKey =>
  (mode === VENTILATION && airType === AirUtil.TYPE_FA ? 'new_wind' : AirSystemConsts.MODE[mode] ?? 'on');

/** From top to bottom. */
export const modeColours = (mode: number) => colours[mode] ?? (['#6FCBBD', '#49AEAF'] as const);

/** Degrees that an air unit can be set to. */
export const temperatures = { min: 16, max: 32 };

export const degrees = (temperature: number): string => `${temperature.toFixed(1)}℃`;

import { log } from '../core/log';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { areGiven, controlAddress, whole } from '../mesh/control/addressing';
import { VENDOR_OP_LUMENO } from '../mesh/frames/operations';
import { rhythmicMode, tesmireMode } from '../mesh/frames/partnerDevices';
import { QxBleApi } from '../mesh/QxBleApi';

/** Modes of Tesmire lamps, and of lamps whose colour temperature follows the day. Both answer with `tesmire_mode_status`. */

type ModeSetting = typeof tesmireMode;

const texts = (keys: MessageKey[]): string[] => keys.map(key => MessageCatalog.t(key));

function set(setting: ModeSetting, btAddr: string, unitIndex: number, mode: number | string): void {
  const frame = setting.set({ mode: whole(mode) });
  log('TesmireUtilset:', btAddr, unitIndex, frame);
  if (areGiven(unitIndex, mode)) QxBleApi.vendorSend(controlAddress(btAddr), unitIndex, VENDOR_OP_LUMENO, frame);
}

function setGroup(setting: ModeSetting, groupId: number | string, mode: number | string): void {
  const frame = setting.set({ mode: whole(mode) });
  log('TesmireUtilsetGroup:', groupId, frame);
  if (areGiven(groupId, mode)) QxBleApi.vendorSendGroup(whole(groupId), VENDOR_OP_LUMENO, frame);
}

function get(setting: ModeSetting, btAddr: string, unitIndex: number): void {
  if (areGiven(unitIndex)) QxBleApi.vendorSend(controlAddress(btAddr), unitIndex, VENDOR_OP_LUMENO, setting.get());
}

export const TesmireUtil = {
  TESMIRE_MODE_AUTO: 0,
  TESMIRE_MODE_DAY: 1,
  TESMIRE_MODE_NIGHT: 2,

  RHYTHMIC_MODE_AUTO: 0,
  RHYTHMIC_MODE_MANUAL: 1,
  /** Shown as human factor lighting. */
  RHYTHMIC_MODE_DAY: 2,
  /** Shown as the standard mode. */
  RHYTHMIC_MODE_NIGHT: 3,

  /** The modes' names, at their numbers. */
  get TESMIRE_MODE(): string[] {
    return texts(['auto_mode', 'day_mode', 'night_mode']);
  },
  get TEMP_RHYTHMIC_MODE(): string[] {
    return texts(['auto_mode', 'manual_mode', 'human_factor_lighting', 'standard_mode']);
  },

  tesmireModeSet: (btAddr: string, unitIndex: number, mode: number | string) => set(tesmireMode, btAddr, unitIndex, mode),
  tesmireModeGroupSet: (groupId: number | string, mode: number | string) => setGroup(tesmireMode, groupId, mode),
  tesmireModeGet: (btAddr: string, unitIndex: number) => get(tesmireMode, btAddr, unitIndex),

  tempRhythmicModeSet: (btAddr: string, unitIndex: number, mode: number | string) => set(rhythmicMode, btAddr, unitIndex, mode),
  tempRhythmicModeGroupSet: (groupId: number | string, mode: number | string) => setGroup(rhythmicMode, groupId, mode),
  tempRhythmicModeGet: (btAddr: string, unitIndex: number) => get(rhythmicMode, btAddr, unitIndex),
};

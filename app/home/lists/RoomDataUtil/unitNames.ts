import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';

/** The parts of a lamp by their unit; the last name holds for every further unit. */
function partNames(pid: number, cid: number): MessageKey[] {
  const { isLumenoRuveriz197, isLumenoRuveriz198, isLumenoRuveriz199 } = DeviceFunctionByPidCidUtil;
  if (isLumenoRuveriz197(pid, cid)) return ['device_unit_name_txt2', 'device_unit_name_txt1'];
  if (isLumenoRuveriz198(pid, cid)) return ['device_unit_name_txt1', 'device_unit_name_txt3', 'device_unit_name_txt4', 'up_light'];
  if (isLumenoRuveriz199(pid, cid)) return ['device_unit_name_txt5', 'device_unit_name_txt6', 'device_unit_name_txt7', 'up_light'];
  return ['up_light', 'down_light', 'up_light'];
}

export function deviceUnitName(pid: number, cid: number, unit: number): string {
  const names = partNames(pid, cid);
  return MessageCatalog.t(names[unit] ?? names[names.length - 1]);
}

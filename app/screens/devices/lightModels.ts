import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { getFuncSupport } from '../../mesh/devices/products';

/** The products that a convertible driver can run as. */

const { QX_PROFILE_FUNCTION_ID_HSL: HSL, QX_PROFILE_FUNCTION_ID_HSL1: HSL1, QX_PROFILE_FUNCTION_ID_CTL: CTL, QX_PROFILE_FUNCTION_ID_LEVEL: LEVEL } = AppGlobals;

const special: Readonly<Record<number, MessageKey>> = {
  120: 'model_pid120', 137: 'model_pid137', 149: 'model_pid143', 150: 'model_pid144', 151: 'model_pid145',
};
/** Other companies use these numbers for something else. */
const ownSpecial: Readonly<Record<number, MessageKey>> = {
  8193: 'model_pid8193', 8194: 'model_pid8194', 197: 'model_pid197', 198: 'model_pid198', 199: 'model_pid199', 200: 'model_pid200',
};

function modelName(pid: number, cid: number): string {
  const { t } = MessageCatalog;
  const key = special[pid] ?? (AppGlobals.GATE_WAY_LAN_CID.includes(cid) ? ownSpecial[pid] : undefined);
  if (key) return t(key);
  const functions = getFuncSupport(cid, pid);
  const can = (...ids: number[]) => ids.every(id => functions.includes(id));
  if (can(CTL, HSL)) return 'RGBCW';
  if (can(CTL, LEVEL)) return t(DeviceFunctionByPidCidUtil.isTesMireTemp(cid, pid) ? 'double_temperature_tesmire' : 'double_temperature');
  if (can(HSL)) return 'RGB';
  if (can(HSL1)) return 'RGBW';
  if (can(LEVEL)) return t('single_temperature');
  return can(AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF) ? t('on_off_model') : '';
}

/** In the catalogue's order; only products that can be changed again. */
export function lightModels(pid: number, cid: number): { pid: number; name: string }[] {
  const { getConvertibleProductIds } = DeviceFunctionByPidCidUtil;
  return getConvertibleProductIds(pid, cid)
    .filter(model => getConvertibleProductIds(model, cid).includes(model))
    .map(model => ({ pid: model, name: modelName(model, cid) }));
}

/** What "Reset" makes of a driver: the last of its models with two whites and no colour. */
export function usualModel(pid: number, cid: number): number | undefined {
  return lightModels(pid, cid).map(model => model.pid).findLast(model => {
    const functions = getFuncSupport(cid, model);
    return functions.includes(CTL) && functions.includes(LEVEL) && !functions.includes(HSL);
  });
}

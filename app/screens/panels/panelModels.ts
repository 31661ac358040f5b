import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { isSensorProduct } from '../../home/panels/panelParts';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';

const keyModes: { [keys: number]: MessageKey | undefined } = {
  1: 'model_switch1', 2: 'model_switch2', 3: 'model_switch3', 4: 'model_switch4', 5: 'model_switch5', 6: 'model_switch6', 8: 'model_switch8',
};

/** The mode in which a panel runs as this product: as a sensor, or with a number of keys. */
export function panelModelName(model: number, cid: number): string | undefined {
  if (DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(model, cid)) return MessageCatalog.t(isSensorProduct(model, cid) ? 'sensor_model' : 'switch_model');
  const mode = keyModes[SwitchLayoutConst.getSwitchButtons(model, cid)];
  return mode && MessageCatalog.t(mode);
}

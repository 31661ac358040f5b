import { copyLogTo } from '../../core/log';
import { QxBleApi } from '../../mesh/QxBleApi';
import { mqttPublicLog } from './operations';

let endCopy = () => {};

/** Sends log lines to the cloud while a fault is being diagnosed remotely. */
export const LogUtil = {
  IS_MQTT_UPDATE_LOG: false,

  /** The bridge then reports its own lines instead of keeping them. */
  setMqttUpdateLog(isOn: boolean): void {
    QxBleApi.logLocal(!isOn);
    LogUtil.IS_MQTT_UPDATE_LOG = isOn;
    endCopy();
    endCopy = isOn ? copyLogTo(line => void mqttPublicLog(line)) : () => {};
  },
};

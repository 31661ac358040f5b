import { RuverizUtil } from '../../commands/RuverizUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { firstAnswer } from '../../mesh/control/ask';
import { QxBleApi } from '../../mesh/QxBleApi';

export interface Sensing {
  isOn: boolean;
}

/** The report has no sender, so the first one after the request that is about the same property counts as the answer. */
export function askSensing(btAddr: string, property: number, isAnswer: (isOn: boolean) => boolean = () => true): Promise<Sensing | undefined> {
  return firstAnswer<Sensing>(hear => QxBleApi.on('onSensorSettingChanged', ({ sensorProperty, onoff }) => {
    const isOn = onoff !== 0;
    hear(sensorProperty === property && isAnswer(isOn) ? { isOn } : undefined);
  }), () => RuverizUtil.sensorGetOnOffByKorrant(btAddr, AppGlobals.UNIT0, property));
}

import { RuverizUtil } from '../../commands/RuverizUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { QxBleApi } from '../../mesh/QxBleApi';

const SILENCE_MS = 5000;

export interface Sensing {
  isOn: boolean;
}

/** The report names no sender: what comes after the question, and is about the same, is taken for the answer. */
export function askSensing(btAddr: string, property: number, isAnswer: (isOn: boolean) => boolean = () => true): Promise<Sensing | undefined> {
  return new Promise(resolve => {
    const end = (answer?: Sensing) => {
      clearTimeout(timer);
      stop();
      resolve(answer);
    };
    const timer = setTimeout(end, SILENCE_MS);
    const stop = QxBleApi.on('onSensorSettingChanged', ({ sensorProperty, onoff }) => {
      const isOn = onoff !== 0;
      if (sensorProperty === property && isAnswer(isOn)) end({ isOn });
    });
    RuverizUtil.sensorGetOnOffByKorrant(btAddr, AppGlobals.UNIT0, property);
  });
}

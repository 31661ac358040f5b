import { LogUtil } from '../../../cloud/MqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';

const NUMBERS = 10_000;

/** Sends the log to the maker from now on, under a number that the user reads out. */
export function sendLog(): number {
  const number = Math.floor(Math.random() * NUMBERS);
  AppGlobals.LOG_TOPIC = `app2manager/debugLog/${number}`;
  LogUtil.setMqttUpdateLog(true);
  return number;
}

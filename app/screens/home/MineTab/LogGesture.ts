import { LogUtil } from '../../../cloud/MqttClientUtil';
import { AppGlobals } from '../../../core/AppGlobals';

const LONGEST_PAUSE_MS = 2000;
const TAPS = 3;
const NUMBERS = 10_000;

/** Three taps on the title send the log to the maker, under a number that the person reads out. */
export class LogGesture {
  private count = 0;
  private lastTapMs?: number;

  /** The log's number once the gesture is complete. A tap that comes too late only ends its series. */
  tap(): number | undefined {
    const now = Date.now();
    if (this.lastTapMs !== undefined && now - this.lastTapMs >= LONGEST_PAUSE_MS) return this.reset();
    this.lastTapMs = now;
    if (++this.count < TAPS) return undefined;
    this.reset();
    const number = Math.floor(Math.random() * NUMBERS);
    AppGlobals.LOG_TOPIC = `app2manager/debugLog/${number}`;
    LogUtil.setMqttUpdateLog(true);
    return number;
  }

  private reset(): undefined {
    this.count = 0;
    this.lastTapMs = undefined;
  }
}

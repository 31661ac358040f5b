import { AppGlobals } from '../../core/AppGlobals';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import { senderAddress } from '../../mesh/control/sender';
import { getCurrentLux } from '../../mesh/control/sensors';
import { QxBleApi } from '../../mesh/QxBleApi';

const RETRY_MS = 5000;
const { SENSOR_PROPERTY_LUMINANCE, SENSOR_PROPERTY_MOTION, UNIT0 } = AppGlobals;

/** Missing values have not been reported yet. */
interface Measured {
  lux?: number;
  isSomebody?: boolean;
}

/** What a sensor sees, as long as its page is open. */
export class SensorReadings {
  readonly measured = observable<Measured>({});

  constructor(private readonly page: Screen<object>, private readonly btAddr: string) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('onSensorDataReceived', report => {
      const { sensorProperty, data } = report;
      if (senderAddress(report) !== this.btAddr) return;
      if (sensorProperty === SENSOR_PROPERTY_MOTION) this.tell({ isSomebody: data[0] === 1 });
      if (sensorProperty === SENSOR_PROPERTY_LUMINANCE && data.length > 1) this.tell({ lux: (data[0] & 0xff) | ((data[1] & 0xff) << 8) });
    }));
  }

  /** Polls the values; battery sensors report them automatically. */
  follow(): void {
    getCurrentLux(this.btAddr, UNIT0, SENSOR_PROPERTY_MOTION);
    getCurrentLux(this.btAddr, UNIT0, SENSOR_PROPERTY_LUMINANCE);
    this.page.after('surroundings', RETRY_MS, () => this.follow());
  }

  private tell(news: Measured): void {
    this.measured.set({ ...this.measured.get(), ...news });
  }
}

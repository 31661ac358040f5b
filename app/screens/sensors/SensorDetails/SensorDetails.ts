import { SensorModeConst } from '../../../commands/SensorModeConst';
import type { SensorTarget } from '../../../core/types/vendor';
import { keyOf, type Target } from '../../choice/targets';
import { TargetValues } from '../../choice/TargetValues';

interface SensorDetailsParams {
  /** The sensor. */
  btAddr: string;
  devices: readonly SensorTarget[];
  /** The sensor's room, as its group for sensors. */
  roomId?: number;
  /** The page that opened this one: the sensor's page, whose targets have their light already, or the page on which they were chosen. */
  tag: 'EditSensorExist' | 'SensorChangeDevice';
  /** Gets the sensor's new targets. */
  callback: (targets: readonly SensorTarget[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SensorDetails: SensorDetailsParams;
  }
}

/** What each lamp does when somebody comes. */
export class SensorDetails extends TargetValues<SensorDetailsParams> {
  protected override readonly route = 'SensorDetails';
  private readonly isStored = this.params.tag === 'EditSensorExist';
  protected override readonly fixedKeys = new Set(this.isStored ? this.params.devices.map(keyOf) : []);

  protected override begin(chosen: SensorTarget): Target | undefined {
    const target = super.begin(chosen);
    return target && this.showFirstColour(target, chosen);
  }

  remove(target: Target): void {
    const key = keyOf(target);
    const targets = this.state.targets!.filter(one => keyOf(one) !== key);
    this.setState({ targets });
    this.params.callback(targets);
  }

  openChoice(): void {
    const { btAddr, roomId } = this.params;
    this.navigation.push('SensorChangeDevice', {
      btAddr, chooseData: this.state.targets!, mode: SensorModeConst.SENSOR_MODE_EXIT, isNew: true, roomId,
      callback: targets => this.finish(targets), takeLamps: targets => this.choose(targets),
    });
  }

  done(): void {
    this.finish(this.state.targets!);
  }

  /** Returns to the sensor's page, and also closes the page on which the lamps were chosen. */
  private finish(targets: readonly SensorTarget[]): void {
    this.params.callback(targets);
    this.navigation.pop(this.isStored ? 1 : 2);
  }
}

import { SensorModeConst } from '../../../commands/SensorModeConst';
import type { SensorTarget } from '../../../core/types/vendor';
import { keyOf, type Target } from '../../choice/targets';
import { firstColour, TargetValues } from '../../choice/TargetValues';

interface SensorDetailsParams {
  devices: readonly SensorTarget[];
  /** The sensor's own room, by its sensor face. */
  roomId?: number;
  /** Who opens it: the sensor's page, with what the targets are set to already, or the page on which they were chosen. */
  tag: 'EditSensorExist' | 'SensorChangeDevice';
  /** What the sensor drives from now on. */
  callback: (targets: readonly SensorTarget[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SensorDetails: SensorDetailsParams;
  }
}

/** A sensor that only switches a lamp on, or only dims it, has told no more of its light; the lamp may be able to. */
function missingLight({ isHsl, isCtl, isLevel, onOff, hue, temperature }: SensorTarget): Partial<typeof firstColour & { level: number }> {
  const isSwitched = isLevel === false && !isHsl && !isCtl;
  const hasColour = !isSwitched && (hue !== -1 || temperature !== -1);
  return { ...(isSwitched && onOff ? { level: 100 } : {}), ...(hasColour ? {} : firstColour) };
}

/** What each lamp does when somebody comes. */
export class SensorDetails extends TargetValues<SensorDetailsParams> {
  protected override readonly route = 'SensorDetails';
  private readonly isStored = this.params.tag === 'EditSensorExist';
  /** What they are set to stays, whatever they do now. */
  private readonly kept = new Set(this.isStored ? this.params.devices.map(keyOf) : []);

  protected override begin(chosen: SensorTarget): Target | undefined {
    const target = super.begin(chosen);
    if (!target) return undefined;
    return this.kept.has(keyOf(target)) ? { ...target, ...missingLight(chosen) } : this.showFirstColour(target);
  }

  protected override follow(target: Target): Target {
    return this.kept.has(keyOf(target)) ? target : super.follow(target);
  }

  remove(target: Target): void {
    const key = keyOf(target);
    const targets = this.state.targets!.filter(one => keyOf(one) !== key);
    this.setState({ targets });
    this.params.callback(targets);
  }

  openChoice(): void {
    this.navigation.push('SensorChangeDevice', {
      chooseData: this.state.targets!, mode: SensorModeConst.SENSOR_MODE_EXIT, isNew: true, roomId: this.params.roomId,
      callback: targets => this.finish(targets), takeLamps: targets => this.choose(targets),
    });
  }

  done(): void {
    this.finish(this.state.targets!);
  }

  /** Back to the sensor's page; where the lamps were chosen first, that closes too. */
  private finish(targets: readonly SensorTarget[]): void {
    this.params.callback(targets);
    this.navigation.pop(this.isStored ? 1 : 2);
  }
}

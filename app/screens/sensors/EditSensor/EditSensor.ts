import { SensorModeConst } from '../../../commands/SensorModeConst';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, stillHere } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import type { SensorTarget } from '../../../core/types/vendor';
import { newerFirmware, readVersion } from '../../../home/data/newerFirmware';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { readPlainScenes, type PlainScene } from '../../../home/scenes/plainScenes';
import { saveActionRecords } from '../../../home/sensors/actionRecords';
import { demoSensor, saveDemoSensor } from '../../../home/sensors/demoSensor';
import { ALWAYS, type EffectivePeriod } from '../../../home/sensors/limits';
import { type Actions, isScene, programOlderSensor, recordsOf } from '../../../home/sensors/olderSensor';
import { readSunTimes } from '../../../home/sensors/sunTimes';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsNow } from '../../../mesh/devices/units';
import { followUnits, keyOf, readTargets, type Target } from '../../choice/targets';
import { SensorTime } from '../pages';
import { Questions } from './Questions';

/** What it does, beside whom it calls. */
type Times = Pick<Actions, 'offTime' | 'interval'> & { luxLimit: number; period: EffectivePeriod };

interface OlderSensorState extends Partial<Times> {
  /** What the home has, by its keys; undefined until its lists have come. */
  home?: ReadonlyMap<string, Target>;
  scenes?: readonly PlainScene[];
  /** Chosen here, as are the times. */
  targets?: readonly SensorTarget[];
  /** The person is asked whether it shall go. */
  leaving?: SensorTarget;
}

const FULL = 100;
const NEW: Times = { offTime: 0, interval: 0, luxLimit: 0, period: ALWAYS };

/** A sensor whose firmware takes one target after the other. */
export class EditSensor extends Screen<OlderSensorState, ParamsOf<'EditSensor'>> {
  state: OlderSensorState = {};
}

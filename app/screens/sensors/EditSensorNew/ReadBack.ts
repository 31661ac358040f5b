import { askConstantIllumination, initSensorConstantIllumination } from '../../../commands/SensorUtil/constantIllumination';
import { askLinks } from '../../../commands/SensorUtil/linkReading';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import type { SensorTarget } from '../../../core/types/vendor';
import { answerOf, ask } from '../../../mesh/control/ask';
import { getControlTarget, getSensorTimeAndLevelSetting } from '../../../mesh/control/sensors';
import { isMultipleLoadsSensor } from '../../../mesh/devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { sensorLink } from '../../../mesh/frames/sensors';
import { readCalled, readSteps, type CalledSteps } from '../EditSensor/reports';
import { workOf, type Told, type Work } from './work';

interface Sensor {
  btAddr: string;
  /** As the mesh counts it. */
  unitIndex: number;
  pid: number;
  cid: number;
}

/** Not every sensor knows every question. While it tells nothing at all it is away. */
const MOST = 3;

/** What the sensor does by itself, as it tells it. */
export class ReadBack {
  readonly told = observable<Told>({});
  /** A mode was saved on its own page since. */
  readonly saved = observable<Work | undefined>(undefined);
  private turn = 0;

  /** `heard`: it has answered, whatever was known of it. */
  constructor(private readonly page: Screen<object>, private readonly heard: () => void) {}

  get work(): Work {
    return this.saved.get() ?? workOf(this.told.get());
  }

  async ask(sensor: Sensor, hasNormalMode: boolean): Promise<void> {
    const { btAddr } = sensor;
    const turn = ++this.turn;
    const learn = async <Part extends keyof Told>(part: Part, question: () => Promise<Told[Part]>, most = Infinity): Promise<Told[Part]> => {
      for (let unanswered = 0; unanswered < most && this.page.isMounted && turn === this.turn;) {
        const answer = await question();
        if (answer === undefined && Object.keys(this.told.get()).length) unanswered++;
        if (answer === undefined || turn !== this.turn) continue;
        this.told.set({ ...this.told.get(), [part]: answer });
        this.heard();
        return answer;
      }
      return undefined;
    };
    if (hasNormalMode) void learn('link', () => ask(btAddr, sensorLink), MOST);
    const links = await learn('links', () => askLinks(btAddr, 0));
    if (links && !links.controlData.length) void learn('called', () => askCalled(sensor));
    const illumination = await learn('illumination', () => askConstantIllumination(btAddr), MOST);
    if (illumination && initSensorConstantIllumination([...illumination]).targetLux) await learn('lamps', () => askLinks(btAddr, 1));
  }

  /** Answers that are still on their way are about the mode before. */
  save(work: Work): void {
    this.turn++;
    this.saved.set(work);
  }
}

async function askCalled({ btAddr, unitIndex, pid, cid }: Sensor): Promise<SensorTarget[] | undefined> {
  const called = await answerOf(btAddr, 'onClientControlTargetStatus', () => getControlTarget(btAddr, unitIndex), readCalled);
  // Other sensors leave it to their lamps how bright they are.
  if (!called?.length || !isMultipleLoadsSensor(pid, cid)) return called;
  let steps: CalledSteps | undefined;
  for (let i = 0; i < MOST && !steps; i++) {
    steps = await answerOf(btAddr, 'onSensorMotionStepSettingChanged', () => getSensorTimeAndLevelSetting(btAddr, unitIndex), readSteps);
  }
  return called.map(target => ({ ...target, ...steps?.light }));
}

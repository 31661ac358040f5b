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
import type { SensorModeParams } from '../pages';
import { workOf, type Told, type Work } from './work';

type Sensor = Pick<SensorModeParams, 'btAddr' | 'unitIndex' | 'pid' | 'cid'>;

const RETRY_MS = 5000;
/** A sensor that answers other requests, but not this one in so many tries, doesn't support it. The user has to wait that long. */
const TRIES = 3;
const TRY_MS = 1500;
const NO_LINK = { mode: 0, sceneId: 0 };

/** Reads a sensor's setup from the sensor itself. */
export class SensorReader {
  readonly told = observable<Told>({});
  /** The setup that was saved on a mode's own page after the sensor was read. */
  readonly saved = observable<Work | undefined>(undefined);
  /** The parts that the sensor has answered since everything was last requested. */
  private answered = new Set<keyof Told>();
  /** The sensor has answered at least once. Otherwise it may be out of reach, and a missing answer means nothing. */
  private isThere = false;

  /** `heard` is called when the sensor answers, even if it counted as offline. */
  constructor(private readonly page: Screen<object>, private readonly heard: () => void) {}

  get work(): Work {
    return this.saved.get() ?? workOf(this.told.get());
  }

  async ask(sensor: Sensor, hasNormalMode: boolean): Promise<void> {
    const { btAddr } = sensor;
    this.answered = new Set();
    if (hasNormalMode) void this.learn('link', () => ask(btAddr, sensorLink), NO_LINK);
    else this.keep('link', NO_LINK);
    void this.learn('links', () => askLinks(btAddr, 0)).then(({ controlData }) => void (controlData.length || this.learn('called', () => askCalled(sensor))));
    const illumination = await this.learn('illumination', () => askConstantIllumination(btAddr), []);
    if (initSensorConstantIllumination([...illumination]).targetLux) void this.learn('lamps', () => askLinks(btAddr, 1));
  }

  private keep<Part extends keyof Told>(part: Part, answer: Told[Part]): void {
    this.told.set({ ...this.told.get(), [part]: answer });
  }

  /** Repeats the request until the sensor answers. If it doesn't support the request, `none` applies until a late answer arrives. */
  private learn<Part extends keyof Told>(part: Part, question: () => Promise<Told[Part]>, none?: Told[Part]): Promise<NonNullable<Told[Part]>> {
    const { answered } = this;
    const isOpen = () => this.page.isMounted && answered === this.answered && !answered.has(part);
    return new Promise(resolve => {
      const hear = (answer: Told[Part]) => {
        if (answer === undefined || !isOpen()) return;
        answered.add(part);
        this.isThere = true;
        this.keep(part, answer);
        this.heard();
        resolve(answer);
      };
      const say = (silences: number) => {
        if (!isOpen()) return;
        if (none && silences === TRIES) return this.keep(part, this.told.get()[part] ?? none);
        void question().then(hear);
        this.page.after(part, none ? TRY_MS : RETRY_MS, () => say(this.isThere ? silences + 1 : 0));
      };
      say(0);
    });
  }

  /** Call this when another phone has changed the sensor. */
  forget(): void {
    this.told.set({});
    this.saved.set(undefined);
  }

  /** Answers that are still on their way refer to the previous mode, and are ignored. */
  save(work: Work): void {
    this.answered = new Set();
    this.saved.set(work);
  }
}

async function askCalled({ btAddr, unitIndex, pid, cid }: Sensor): Promise<SensorTarget[] | undefined> {
  const called = await answerOf(btAddr, 'onClientControlTargetStatus', () => getControlTarget(btAddr, unitIndex), readCalled);
  // With other sensors, the lamps themselves store their brightness.
  if (!called?.length || !isMultipleLoadsSensor(pid, cid)) return called;
  let steps: CalledSteps | undefined;
  for (let i = 0; i < TRIES && !steps; i++) {
    steps = await answerOf(btAddr, 'onSensorMotionStepSettingChanged', () => getSensorTimeAndLevelSetting(btAddr, unitIndex), readSteps);
  }
  return called.map(target => ({ ...target, ...steps?.light }));
}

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

const AGAIN_MS = 5000;
/** Not every sensor knows every question. One that answers others, but not this one in so many tries, has none of it. The person waits for that. */
const TRIES = 3;
const TRY_MS = 1500;
const NO_LINK = { mode: 0, sceneId: 0 };

/** What the sensor does by itself, as it tells it. */
export class ReadBack {
  readonly told = observable<Told>({});
  /** A mode was saved on its own page since. */
  readonly saved = observable<Work | undefined>(undefined);
  /** What it has answered since it was last asked for all. */
  private answered = new Set<keyof Told>();
  /** It has answered at all. The silence of one that is away says nothing. */
  private isThere = false;

  /** `heard`: it has answered, whatever was known of it. */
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

  /** Asks until the sensor answers. Where it does not know the question, `none` counts, until a late answer says otherwise. */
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
        this.page.after(part, none ? TRY_MS : AGAIN_MS, () => say(this.isThere ? silences + 1 : 0));
      };
      say(0);
    });
  }

  /** Another phone has set it. */
  forget(): void {
    this.told.set({});
    this.saved.set(undefined);
  }

  /** Answers that are still on their way are about the mode before. */
  save(work: Work): void {
    this.answered = new Set();
    this.saved.set(work);
  }
}

async function askCalled({ btAddr, unitIndex, pid, cid }: Sensor): Promise<SensorTarget[] | undefined> {
  const called = await answerOf(btAddr, 'onClientControlTargetStatus', () => getControlTarget(btAddr, unitIndex), readCalled);
  // Other sensors leave it to their lamps how bright they are.
  if (!called?.length || !isMultipleLoadsSensor(pid, cid)) return called;
  let steps: CalledSteps | undefined;
  for (let i = 0; i < TRIES && !steps; i++) {
    steps = await answerOf(btAddr, 'onSensorMotionStepSettingChanged', () => getSensorTimeAndLevelSetting(btAddr, unitIndex), readSteps);
  }
  return called.map(target => ({ ...target, ...steps?.light }));
}

import { askConstantIllumination, initSensorConstantIllumination } from '../../../commands/SensorUtil/constantIllumination';
import { askLinks } from '../../../commands/SensorUtil/linkReading';
import { observable } from '../../../core/observable';
import { pause } from '../../../core/pause';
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
const AGAIN_MS = 5000;
/** The person waits for what such a question decides, and who knows it has answered by then. A later answer counts, too. */
const KNOWN_MS = 1500;
const NO_LINK = { mode: 0, sceneId: 0 };

/** What the sensor does by itself, as it tells it. */
export class ReadBack {
  readonly told = observable<Told>({});
  /** A mode was saved on its own page since. */
  readonly saved = observable<Work | undefined>(undefined);
  private turn = 0;
  private hasAnswered = false;

  /** `heard`: it has answered, whatever was known of it. */
  constructor(private readonly page: Screen<object>, private readonly heard: () => void) {}

  get work(): Work {
    return this.saved.get() ?? workOf(this.told.get());
  }

  async ask(sensor: Sensor, hasNormalMode: boolean): Promise<void> {
    const { btAddr } = sensor;
    const turn = ++this.turn;
    const isAsking = () => this.page.isMounted && turn === this.turn;
    const keep = <Part extends keyof Told>(part: Part, answer: Told[Part]) => this.told.set({ ...this.told.get(), [part]: answer });
    /** `none`: what counts where the sensor tells other things, but never this one. */
    const learn = async <Part extends keyof Told>(
      part: Part, question: () => Promise<Told[Part]>, none?: Told[Part], next?: (told: NonNullable<Told[Part]>) => void,
    ): Promise<Told[Part]> => {
      let answer: Told[Part] | undefined = undefined;
      const hear = () => new Promise<void>(resolve => void question().then(told => {
        if (told === undefined || answer !== undefined || !isAsking()) return;
        answer = told;
        this.hasAnswered = true;
        keep(part, told);
        this.heard();
        next?.(told);
        resolve();
      }));
      for (let unanswered = 0; answer === undefined && isAsking();) {
        await Promise.race([hear(), pause(none ? KNOWN_MS : AGAIN_MS)]);
        if (answer !== undefined || !isAsking()) break;
        if (none && this.hasAnswered && ++unanswered === MOST) return void keep(part, this.told.get()[part] ?? none);
      }
      return answer;
    };
    if (hasNormalMode) void learn('link', () => ask(btAddr, sensorLink), NO_LINK);
    else keep('link', NO_LINK);
    void learn('links', () => askLinks(btAddr, 0)).then(links => void (links?.controlData.length === 0 && learn('called', () => askCalled(sensor))));
    await learn('illumination', () => askConstantIllumination(btAddr), [], illumination => {
      if (initSensorConstantIllumination([...illumination]).targetLux) void learn('lamps', () => askLinks(btAddr, 1));
    });
  }

  /** Another phone has set it. */
  forget(): void {
    this.told.set({});
    this.saved.set(undefined);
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

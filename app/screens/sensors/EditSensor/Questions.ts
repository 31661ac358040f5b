import { AppGlobals } from '../../../core/AppGlobals';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import type { SensorTarget } from '../../../core/types/vendor';
import type { LampWork } from '../../../home/sensors/lampWork';
import { everyLamp, type SensorUnit } from '../../../home/sensors/limits';
import { askLimits, limitOf, noLimit } from '../../../home/sensors/readLampWork';
import { answerOf, ask } from '../../../mesh/control/ask';
import { getControlTarget, getSensorTimeAndLevelSetting } from '../../../mesh/control/sensors';
import { unitsNow } from '../../../mesh/devices/units';
import { sensorLink } from '../../../mesh/frames/sensors';
import { readCalled, readSteps, type CalledSteps } from './reports';

/** What is missing has not been told. */
type Told = Partial<LampWork>;

/** Of a group that nobody answers for, so many lamps are asked. */
const WITNESSES = 3;
/** One that is still silent then has no scene. */
const LINK_QUESTIONS = 3;
const AGAIN_MS = 1000;

const IDLE: Told = { offTime: 0, interval: 0, limit: noLimit };

/** The lamps that know what the target does. */
const witnesses = ({ controlId, index, isGroup }: SensorTarget) => (isGroup
  ? unitsNow().group(Number(controlId)).filter(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE).slice(0, WITNESSES)
  : [{ controlId: String(controlId), index }]);

const linkedScene = (sceneId: number): SensorTarget => ({ controlId: sceneId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE });

/** An older sensor tells whom it calls, and its lamps what they do then: one question after the other. */
export class Questions {
  readonly told = observable<Told>({});
  private isAsking = false;

  /** `heard`: the sensor has answered, whatever was known of it. */
  constructor(private readonly page: Screen<object>, private readonly heard: () => void) {}

  private tell(news: Told): true {
    this.told.set({ ...this.told.get(), ...news });
    return true;
  }

  private async firstAnswer<Asked, Answer>(asked: readonly Asked[], question: (one: Asked) => Promise<Answer | undefined>): Promise<Answer | undefined> {
    for (const one of asked) {
      const answer = this.page.isMounted ? await question(one) : undefined;
      if (answer) return answer;
    }
    return undefined;
  }

  /** Until the sensor has told whom it calls. */
  async ask(sensor: SensorUnit): Promise<void> {
    const { page } = this;
    const { btAddr, unitIndex } = sensor;
    if (this.isAsking) return;
    this.isAsking = true;
    while (page.isMounted && !this.told.get().targets) {
      const called = await answerOf(btAddr, 'onClientControlTargetStatus', () => getControlTarget(btAddr, unitIndex), readCalled);
      if (!called || !page.isMounted) continue;
      this.heard();
      const link = this.firstAnswer(new Array<string>(LINK_QUESTIONS).fill(btAddr), one => ask(one, sensorLink))
        .then(told => told?.mode && this.tell({ targets: [linkedScene(told.sceneId)], offTime: 0, interval: 0 }));
      // A sensor that is linked to a scene calls every lamp.
      if (!called.some(({ controlId }) => controlId === everyLamp.controlId) || !(await link)) this.tell({ targets: called, ...(!called.length && IDLE) });
      await Promise.all([link, this.askLamps(sensor, called)]);
    }
    this.isAsking = false;
  }

  /** Until they have told everything: what one of them does not tell could not be written back. */
  private async askLamps(sensor: SensorUnit, called: readonly SensorTarget[]): Promise<void> {
    // What a lamp does in a scene lies with the scene, which stands in place of them all.
    const isUntold = (target: SensorTarget) => !!this.told.get().targets?.includes(target);
    for (const target of called) {
      const steps = isUntold(target) ? await this.firstAnswer(witnesses(target), unit => this.askSteps(unit)) : undefined;
      if (steps) this.learn(target, steps);
    }
    if (!this.told.get().limit) {
      const limits = await this.firstAnswer(called.flatMap(witnesses), ({ controlId, index }) => askLimits(controlId, index));
      if (limits) this.tell({ limit: limitOf(sensor, limits) ?? noLimit });
    }
    if (!this.told.get().limit || called.some(isUntold)) this.page.after('lamps', AGAIN_MS, () => void this.askLamps(sensor, called));
  }

  private learn(target: SensorTarget, { light, offTime, interval }: CalledSteps): void {
    const { targets, ...first } = this.told.get();
    this.told.set({ offTime, interval, ...first, targets: targets?.map(one => (one === target ? { ...one, ...light } : one)) });
  }

  private askSteps({ controlId, index }: { controlId: string; index: number }): Promise<CalledSteps | undefined> {
    return answerOf(controlId, 'onSensorMotionStepSettingChanged', () => getSensorTimeAndLevelSetting(controlId, index),
      report => (report.unitIndex === index ? readSteps(report) : undefined));
  }
}

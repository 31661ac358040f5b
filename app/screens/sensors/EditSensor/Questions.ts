import { AppGlobals } from '../../../core/AppGlobals';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import type { SensorTarget } from '../../../core/types/vendor';
import { isScene } from '../../../home/sensors/formerTargets';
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

const IDLE: Told = { offTime: 0, interval: 0, limit: noLimit };

/** The lamps that know what the target does. */
const witnesses = ({ controlId, index, isGroup }: SensorTarget) => (isGroup
  ? unitsNow().group(Number(controlId)).filter(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE).slice(0, WITNESSES)
  : [{ controlId: String(controlId), index }]);

const linkedScene = (sceneId: number): SensorTarget => ({ controlId: sceneId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE });

async function firstAnswer<Asked, Answer>(asked: readonly Asked[], question: (one: Asked) => Promise<Answer | undefined>): Promise<Answer | undefined> {
  for (const one of asked) {
    const answer = await question(one);
    if (answer) return answer;
  }
  return undefined;
}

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
      const link = ask(btAddr, sensorLink).then(told => told?.mode && this.tell({ targets: [linkedScene(told.sceneId)], offTime: 0, interval: 0 }));
      // A sensor that is linked to a scene calls every lamp.
      if (!called.some(({ controlId }) => controlId === everyLamp.controlId) || !(await link)) this.tell({ targets: called, ...(!called.length && IDLE) });
      await Promise.all([link, this.askLamps(sensor, called)]);
    }
    this.isAsking = false;
  }

  private async askLamps(sensor: SensorUnit, targets: readonly SensorTarget[]): Promise<void> {
    for (const target of targets) {
      if (!this.page.isMounted) return;
      // It lies with the scene what they do.
      if (this.told.get().targets?.some(isScene)) break;
      const steps = await firstAnswer(witnesses(target), unit => this.askSteps(unit));
      if (steps) this.learn(target, steps);
    }
    const limits = await firstAnswer(targets.flatMap(witnesses), ({ controlId, index }) => askLimits(controlId, index));
    if (limits) this.tell({ limit: limitOf(sensor, limits) ?? noLimit });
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

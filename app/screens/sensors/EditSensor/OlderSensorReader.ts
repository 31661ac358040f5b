import { AppGlobals } from '../../../core/AppGlobals';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import type { SensorTarget } from '../../../core/types/vendor';
import { isScene } from '../../../home/sensors/formerTargets';
import { isDeserted } from '../../../home/sensors/lampSteps';
import { everyLamp, type Limit, type SensorUnit } from '../../../home/sensors/limits';
import { askLimits, limitOf, noLimit } from '../../../home/sensors/loadSensorSettings';
import type { SensorSettings } from '../../../home/sensors/sensorSettings';
import { answerOf, ask } from '../../../mesh/control/ask';
import { getControlTarget, getSensorTimeAndLevelSetting } from '../../../mesh/control/sensors';
import { unitsNow } from '../../../mesh/devices/units';
import { sensorLink } from '../../../mesh/frames/sensors';
import { readCalled, readSteps, type CalledSteps } from './reports';

/** The number of lamps of a group that are asked, as the group itself doesn't answer. */
const WITNESSES = 3;
/** A sensor that hasn't answered by then has no scene. */
const LINK_QUESTIONS = 3;
const RETRY_MS = 1000;

export const IDLE: Omit<SensorSettings, 'targets'> = { offTime: 0, interval: 0, limit: noLimit };

/** The lamps that know what the target does. */
const lampsToAsk = ({ controlId, index, isGroup }: SensorTarget) => (isGroup
  ? unitsNow().group(Number(controlId)).filter(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE).slice(0, WITNESSES)
  : [{ controlId: String(controlId), index }]);

/** Whether the target's lamps have reported what they do. For a scene, the scene itself contains that. */
export const isReported = (target: SensorTarget): boolean => isScene(target) || target.level !== undefined || isDeserted(target);

/** Reads the setup of an older sensor, one request after another: its targets from the sensor, and what they do from the lamps. */
export class OlderSensorReader {
  /** Missing values have not been reported yet. */
  readonly reported = observable<Partial<SensorSettings>>({});

  /** `heard` is called when the sensor answers, even if it counted as offline. */
  constructor(private readonly page: Screen<object>, private readonly heard: () => void) {}

  private get untold(): readonly SensorTarget[] {
    return this.reported.get().targets?.filter(target => !isReported(target)) ?? [];
  }

  get areAnswered(): boolean {
    return !!this.reported.get().limit && !this.untold.length;
  }

  private report(news: Partial<SensorSettings>): void {
    this.reported.set({ ...this.reported.get(), ...news });
  }

  private async firstAnswer<Asked, Answer>(asked: readonly Asked[], question: (one: Asked) => Promise<Answer | undefined>): Promise<Answer | undefined> {
    for (const one of asked) {
      const answer = this.page.isMounted ? await question(one) : undefined;
      if (answer) return answer;
    }
    return undefined;
  }

  async ask(sensor: SensorUnit): Promise<void> {
    const { btAddr, unitIndex } = sensor;
    let called: SensorTarget[] | undefined;
    while (!called && this.page.isMounted) called = await answerOf(btAddr, 'onClientControlTargetStatus', () => getControlTarget(btAddr, unitIndex), readCalled);
    if (!called || !this.page.isMounted) return;
    this.heard();
    const link = this.askLink(btAddr);
    // A sensor with a scene also has all lamps as its target. Only the link tells the two cases apart.
    if (called.some(({ controlId }) => controlId === everyLamp.controlId)) await link;
    if (!this.reported.get().targets) this.report({ targets: called, ...(called.every(isDeserted) && IDLE) });
    void this.askLamps(sensor, called);
  }

  /** If the sensor is linked to a scene, the scene replaces all other targets. */
  private async askLink(btAddr: string): Promise<void> {
    const link = await this.firstAnswer(new Array<string>(LINK_QUESTIONS).fill(btAddr), one => ask(one, sensorLink));
    if (link?.mode) this.report({ targets: [{ controlId: link.sceneId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE }], offTime: 0, interval: 0 });
  }

  /** Repeats until all lamps have answered: a missing value could not be written back. */
  private async askLamps(sensor: SensorUnit, called: readonly SensorTarget[]): Promise<void> {
    for (const target of called) {
      const steps = this.untold.includes(target) && await this.firstAnswer(lampsToAsk(target), unit => this.askSteps(unit));
      if (steps) this.learn(target, steps);
    }
    if (!this.reported.get().limit) {
      const limit = await this.askLimit(sensor, called.flatMap(lampsToAsk));
      if (limit) this.report({ limit });
    }
    if (!this.areAnswered) this.page.after('lamps', RETRY_MS, () => void this.askLamps(sensor, called));
  }

  /** Whether the sensor and all target lamps answer. Each lamp stores itself what it does when the sensor triggers it. */
  async areThere({ btAddr, unitIndex }: SensorUnit, targets: readonly SensorTarget[]): Promise<boolean> {
    if (!(await answerOf(btAddr, 'onClientControlTargetStatus', () => getControlTarget(btAddr, unitIndex), () => true))) return false;
    for (const target of targets) {
      if (!isScene(target) && !isDeserted(target) && !(await this.firstAnswer(lampsToAsk(target), unit => this.askSteps(unit)))) return false;
    }
    return this.page.isMounted;
  }

  /** A lamp that was added after the sensor was set up has no limit stored, but another lamp may have it. */
  private async askLimit(sensor: SensorUnit, lamps: readonly Pick<SensorTarget, 'controlId' | 'index'>[]): Promise<Limit | undefined> {
    let hasAnswer = false;
    const limit = await this.firstAnswer(lamps, async ({ controlId, index }) => {
      const limits = await askLimits(String(controlId), index);
      hasAnswer ||= !!limits;
      return limitOf(sensor, limits);
    });
    return limit ?? (hasAnswer ? noLimit : undefined);
  }

  private learn(target: SensorTarget, { light, offTime, interval }: CalledSteps): void {
    const { targets, ...first } = this.reported.get();
    this.reported.set({ offTime, interval, ...first, targets: targets?.map(one => (one === target ? { ...one, ...light } : one)) });
  }

  private askSteps({ controlId, index }: { controlId: string; index: number }): Promise<CalledSteps | undefined> {
    return answerOf(controlId, 'onSensorMotionStepSettingChanged', () => getSensorTimeAndLevelSetting(controlId, index),
      report => (report.unitIndex === index ? readSteps(report) : undefined));
  }
}

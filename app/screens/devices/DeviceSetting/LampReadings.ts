import { GroupService } from '../../../cloud/services/GroupService';
import { LightUtil } from '../../../commands/LightUtil';
import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { Screen } from '../../../core/Screen';
import { demoGroup, demoUnit } from '../../../home/configuration/demoSettings';
import { MeshUtil } from '../../../home/MeshUtil';
import { answerOf, ask, keptInDemo } from '../../../mesh/control/ask';
import { driverProduct, outputCurrent, pinAssignment } from '../../../mesh/frames/lamps';
import { PowerUpType } from '../../../mesh/frames/powerUp';
import { ANSWER_VALUE } from '../../../mesh/frames/setting';
import { LiveSettings, toldBy } from '../../LiveSettings';
import { powerOn, powerOnText, readPowerOn, type PowerOn } from '../powerOn';
import type { Wiring } from '../wiring';
import type { Subject, Target } from './Subject';

/** In percent. */
export interface Range {
  min: number;
  max: number;
}

type Unit = Extract<Target, { isGroup: false }>;

type Told = {
  /** What a convertible driver runs as. */
  product: { pid: number };
  /** Milliamperes. */
  current: { current: number };
  range: Range;
  fade: { ms: number };
  powerOn: { type: number; text: string };
  wiring: { wiring: Wiring };
  power: { watts: number };
};

/** What a lamp keeps, as it tells it; of a group only how fast it fades, which the server keeps. */
export class LampReadings extends LiveSettings<Told> {
  private readonly asked = new Set<keyof Told>();

  constructor(page: Screen<object>, private readonly subject: Subject) {
    const { target } = subject;
    const btAddr = String(target.controlId);
    const unit = target as Unit;
    super(page, btAddr, {
      product: toldBy(async () => {
        const told = await ask(btAddr, driverProduct);
        // Somebody else has changed it, and this phone has not heard of it.
        if (told?.pid && told.pid !== subject.unit?.pid) MeshUtil.pingSingleDevice(btAddr);
        // In the virtual experience it may never have been chosen.
        return told && { pid: told.pid || subject.driver.pid };
      }),
      current: toldBy(() => ask(btAddr, outputCurrent)),
      range: toldBy(() => readRange(unit, subject.driver, this.values.get().current?.current ?? 0)),
      fade: toldBy(() => (target.isGroup ? readGroupFade(target.controlId) : readFade(target))),
      powerOn: toldBy(() => readPowerUp(unit)),
      wiring: toldBy(() => ask(btAddr, pinAssignment)),
      power: toldBy(() => readPower({ ...unit, index: subject.unit?.index ?? 0 })),
    });
  }

  /** For all that it has and that was not asked yet. Its page asks for the wiring. */
  ask(): void {
    const { model: product, fade, current, powerOn, power, range } = this.subject.has;
    const wanted = { product, current, range: range && !current, fade, powerOn, power };
    const names = (Object.keys(wanted) as (keyof typeof wanted)[]).filter(name => wanted[name] && !this.asked.has(name));
    for (const name of names) this.asked.add(name);
    this.load(names);
  }

  /** The driver is another product now, and nothing that it has told still holds. */
  runsAs(pid?: number): void {
    this.asked.clear();
    this.values.set(pid ? { product: { pid } } : {});
    this.ask();
  }

  override told<Name extends keyof Told>(name: Name, value: Told[Name]): void {
    super.told(name, value);
    // A driver's range is told in shares of its output.
    if (name === 'current' && !this.values.get().range) this.load(['range']);
  }
}

async function readRange(unit: Unit, { pid, cid, maxPower }: Subject['driver'], current: number): Promise<Range | undefined> {
  if (isDemo()) {
    const { minBrightness: min = 0, maxBrightness: max = 100 } = demoUnit(unit) ?? {};
    return { min, max };
  }
  const { controlId, index } = unit;
  return answerOf(controlId, 'onLightnessRangeChanged', () => MeshUtil.lightnessRangeGet(controlId, index), told => MeshUtil.readLightnessRange(told, pid, current, maxPower, cid));
}

async function readGroupFade(groupId: number): Promise<Told['fade'] | undefined> {
  const group = isDemo() ? demoGroup(groupId) : await GroupService.getGroup(groupId);
  return group?.error ? undefined : { ms: Number(group?.transitionTime ?? AppGlobals.SAVE_TRANSITION_TIME) };
}

async function readFade(unit: Unit): Promise<Told['fade'] | undefined> {
  if (isDemo()) return { ms: demoUnit(unit)?.transitionTime ?? AppGlobals.SAVE_TRANSITION_TIME };
  const { controlId, index } = unit;
  return answerOf(controlId, 'onLightDefaultTransitionTimeChanged', () => MeshUtil.lightnessTimeGet(controlId, index),
    ({ status, time }) => ((status & 0xff) === ANSWER_VALUE ? { ms: time } : undefined));
}

async function readPowerUp({ controlId, index }: Unit): Promise<Told['powerOn'] | undefined> {
  const state = isDemo()
    ? keptInDemo<PowerOn>(controlId, `powerOn ${index}`) ?? powerOn(PowerUpType.PREVIOUS)
    : await answerOf(controlId, 'onPowerupStateChanged', () => PowerActionUtil.getPowerSetting(controlId, index), ({ data }) => readPowerOn(data));
  return state && { type: state.type, text: powerOnText(state) };
}

async function readPower({ controlId, index }: Unit): Promise<Told['power'] | undefined> {
  if (isDemo()) return { watts: Number(keptInDemo<{ power: string }>(controlId, `power ${index}`)?.power ?? 0) };
  return answerOf(controlId, 'onVendorDataReceived', () => LightUtil.getLightPower(controlId), reply => {
    const watts = LightUtil.readLightPower(reply);
    return watts && { watts: watts[index] ?? 0 };
  });
}

import { LightUtil } from '../../../commands/LightUtil';
import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { isDemo, isProvider } from '../../../core/conditions';
import type { Screen } from '../../../core/Screen';
import type { UnitState } from '../../../core/types/mesh';
import { demoGroup, demoUnit } from '../../../home/configuration/demoSettings';
import { readGroup } from '../../../home/data/readGroup';
import { MeshUtil } from '../../../home/MeshUtil';
import { answerOf, ask, keptInDemo } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { driverProduct, outputCurrent, pinAssignment } from '../../../mesh/frames/lamps';
import { PowerUpType } from '../../../mesh/frames/powerUp';
import { ANSWER_VALUE } from '../../../mesh/frames/setting';
import { LiveSettings, readOnlySetting } from '../../LiveSettings';
import { powerOn, powerOnText, readPowerOn, type PowerOn } from '../powerOn';
import type { Wiring } from '../wiring';
import type { Subject } from './Subject';

/** In percent. */
export interface Range {
  min: number;
  max: number;
}

type Unit = Pick<UnitState, 'controlId' | 'index'>;

type Told = {
  /** The product that a convertible driver runs as. */
  model: { pid: number };
  /** Milliamperes. */
  current: { current: number };
  range: Range;
  fade: { ms: number };
  powerOn: { type: number; text: string };
  wiring: { wiring: Wiring };
  power: { watts: number };
};

const can = DeviceFunctionByPidCidUtil;

/** The settings that a lamp has, with the values that it reports. A group only has a fade time, which the server stores. */
export class LampSettings extends LiveSettings<Told> {
  private readonly asked = new Set<keyof Told>();

  constructor(page: Screen<object>, private readonly subject: Subject) {
    const { target } = subject;
    const btAddr = String(target.controlId);
    const unit = { controlId: btAddr, index: target.index };
    super(page, btAddr, {
      model: readOnlySetting(async () => {
        const reported = await ask(btAddr, driverProduct);
        // Another phone has changed the model, and this one wasn't notified.
        if (reported?.pid && reported.pid !== subject.unit?.pid) MeshUtil.pingSingleDevice(btAddr);
        // In the virtual experience, a model may never have been chosen.
        return reported && { pid: reported.pid || this.driver.pid };
      }),
      current: readOnlySetting(() => ask(btAddr, outputCurrent)),
      range: readOnlySetting(() => readRange(unit, this.driver, this.values.get().current?.current ?? 0)),
      fade: readOnlySetting(() => (target.isGroup ? readGroupFade(target.controlId) : readFade(unit))),
      powerOn: readOnlySetting(() => readPowerUp(unit)),
      wiring: readOnlySetting(() => ask(btAddr, pinAssignment)),
      power: readOnlySetting(() => readPower({ ...unit, index: subject.unit?.index ?? 0 })),
    });
  }

  /** The product as reported by the lamp, else by the mesh, else as the page was opened with it. */
  get driver() {
    const { target, unit, opened } = this.subject;
    const { pid, cid } = target.isGroup ? { pid: 0, cid: 0 } : { ...(unit ?? opened), ...this.values.get().model };
    return { pid, cid, maxPower: can.getMaxPower(pid, cid) };
  }

  get has() {
    const { subject: { target: { isGroup, index }, kind, opened, currentState }, driver: { pid, cid } } = this;
    const { isLevel, isCtl } = currentState();
    const isLight = kind === AppGlobals.LIGHT_TYPE;
    const isLamp = !isGroup && isLight;
    const range = (end: keyof Range) => !isGroup && isLevel && end;
    const model = isLamp && can.isLightChangePid(pid, cid);
    const current = isLamp && can.isCurrent(pid, cid);
    // A downloaded theme leaves out what only installers need.
    if (!AppGlobals.IS_THEME_IMAGE_LOCAL) {
      return { onOff: isLight, range: range('max'), fade: isLevel, model, current, rhythm: isCtl, groups: true, more: !isGroup };
    }
    return {
      onOff: isLight,
      // Some lamps only have a minimum brightness.
      range: range(can.isMinBrightness(pid, cid) ? 'min' : 'max'),
      fade: isLevel && !can.isFadeDuration(pid, cid),
      model,
      wiring: isLamp && isProvider() && !can.isLumenoDengdai(pid, cid) && (can.isOnlyCtl(pid, cid) || can.isOnlyLevel(pid, cid)),
      current,
      powerOn: isLamp && !can.isKorrant(pid, cid),
      power: isLamp && MeshUtil.getApperance(cid, pid) !== AppGlobals.APPEARANCE_MOTORIZED_SWITCH && ConfigStore.getValue('advancedSettings') === '1',
      rhythm: isCtl,
      keys: !isGroup && can.isKestova(pid, cid),
      loads: !isGroup && can.isMultipleLoads(pid, cid) && index === 0,
      groups: opened.tag !== 'SearchLightsSetting',
      timer: can.isSocket(pid, cid),
      links: true,
      more: !isGroup,
      help: isProvider() && !isDemo(),
    };
  }

  /** Requests all values that the lamp has and that weren't requested yet, except the wiring, which the page requests. */
  ask(): void {
    const { model, current, range, fade, powerOn, power } = this.has;
    const wanted = { model, current, range: range && !current, fade, powerOn, power };
    const names = (Object.keys(wanted) as (keyof typeof wanted)[]).filter(name => wanted[name] && !this.asked.has(name));
    for (const name of names) this.asked.add(name);
    this.load(names);
  }

  /** The driver now runs as another product, so the values that it has reported are no longer valid. */
  runsAs(pid?: number): void {
    this.asked.clear();
    this.values.set(pid ? { model: { pid } } : {});
    this.ask();
  }

  override received<Name extends keyof Told>(name: Name, value: Told[Name]): void {
    super.received(name, value);
    // The range is relative to the driver's output current, so it is read after that.
    if (name === 'current' && !this.values.get().range) this.load(['range']);
  }
}

async function readRange(unit: Unit, { pid, cid, maxPower }: LampSettings['driver'], current: number): Promise<Range | undefined> {
  if (isDemo()) {
    const { minBrightness: min = 0, maxBrightness: max = 100 } = demoUnit(unit) ?? {};
    return { min, max };
  }
  const { controlId, index } = unit;
  return answerOf(controlId, 'onLightnessRangeChanged', () => MeshUtil.lightnessRangeGet(controlId, index), told => MeshUtil.readLightnessRange(told, pid, current, maxPower, cid));
}

async function readGroupFade(groupId: number): Promise<Told['fade'] | undefined> {
  const group = isDemo() ? demoGroup(groupId) ?? {} : await readGroup(groupId);
  return group && { ms: Number(group.transitionTime ?? AppGlobals.SAVE_TRANSITION_TIME) };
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

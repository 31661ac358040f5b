import { qxPercent2Level } from '../../../app/mesh/BleUtil/levels';
import { VendorLumeno } from '../../../app/mesh/day/sunAndRhythm';
import { builtInScene } from '../../../app/mesh/frames/musicLamp';
import { VENDOR_OP_WELMORA } from '../../../app/mesh/frames/operations';
import { astroPoint } from '../../../app/mesh/frames/rhythm';
import { ANSWER_VALUE } from '../../../app/mesh/frames/setting';
import { MeshProfileConst } from '../../../app/mesh/profile';
import type { ScheduleEntry } from '../../../app/mesh/QxBleApi/types';
import type { Behaviour } from '../commands';
import type { Command } from '../relayFrames';
import type { Shown, Unit } from '../Unit';

/** The device's clock, its own timers and its daylight rhythm. */

const SLOTS = 20;
const SLOTS_IN_PART = 10;
const RUN_ONCE = 1;
const DAY_MINUTES = 24 * 60;

const emptySlot: ScheduleEntry = {
  scheduleType: 0, controlTargetType: 0, controlTarget: [0, 0, 0, 0, 0, 0, 0], action: 0, onoff: 0, dayOfWeek: 0, hour: 0, minute: 0,
  actionPara: 0, actionTransitionTime: 0,
};

const slotsOf = (unit: Unit) => unit.kept<ScheduleEntry[]>('schedule', Array.from({ length: SLOTS }, () => emptySlot));

function changeSlot(unit: Unit, id: number, entry: Partial<ScheduleEntry>): void {
  unit.keep('schedule', slotsOf(unit).map((slot, i) => (i === id ? { ...slot, ...entry } : slot)));
}

const WEEKLY = 3;
const { CLIENT_CONTROL_TYPE_ON, CLIENT_CONTROL_TYPE_OFF, CLIENT_CONTROL_TYPE_SCENE, CLIENT_CONTROL_TARGET_ONESELF } = MeshProfileConst;
const ALL_UNITS = -1;

function commandOf({ device, index }: Unit, { action, actionPara, actionTransitionTime, controlTargetType }: ScheduleEntry): Command | undefined {
  const { addressBytes } = device;
  if (action === CLIENT_CONTROL_TYPE_SCENE) {
    // For a music lamp, the flag marks one of its own scenes instead of one of the home's.
    return actionTransitionTime === 1
      ? ['vendorSend', addressBytes, ALL_UNITS, VENDOR_OP_WELMORA, builtInScene.make({ scene: actionPara, unused: 0 })]
      : ['sceneRecall', addressBytes, ALL_UNITS, actionPara];
  }
  const isSwitch = action === CLIENT_CONTROL_TYPE_ON || action === CLIENT_CONTROL_TYPE_OFF;
  return isSwitch && controlTargetType === CLIENT_CONTROL_TARGET_ONESELF ? ['onoffSet', addressBytes, index, Number(action === CLIENT_CONTROL_TYPE_ON)] : undefined;
}

/** Returns the commands of the unit's timers that are due in this minute. One-time timers are switched off. */
export function runDueTimers(unit: Unit, now: Date): Command[] {
  const due = [...slotsOf(unit).entries()].filter(([, { scheduleType, onoff, dayOfWeek, hour, minute }]) => (
    scheduleType && onoff && hour === now.getHours() && minute === now.getMinutes() && (scheduleType !== WEEKLY || (dayOfWeek >> now.getDay()) & 1)
  ));
  for (const [id, { scheduleType }] of due) if (scheduleType === RUN_ONCE) changeSlot(unit, id, { onoff: 0 });
  return due.map(([, slot]) => commandOf(unit, slot)).filter(command => command !== undefined);
}

/** The app's rhythm test shows a whole day within a minute, in a hundred steps. */
const TEST_STEPS = 100;
const TEST_STEP_S = 0.6;

/** A point of the rhythm, as the app sends it. */
interface Point {
  offsetMinute: number;
  funcPara: number[];
}

const minuteOf = (now: Date): number => 60 * now.getHours() + now.getMinutes();

/** What a lamp shows with these points. The curve runs two minutes ahead of them. */
function lightAt(minute: number, points: readonly (readonly [at: number, lightness: number, temperature: number])[]): Shown {
  const values = points.map(([, lightness, temperature]) => ({ lightness, temperature }));
  const { lightness: level, temperature } = VendorLumeno.lumenoCaclDynamic(points.map(([at]) => at + 2), values, 60 * minute, { sunRiseTime: 0, sunSetTime: 0 });
  return { level, temperature };
}

/** What a lamp shows with its stored rhythm; undefined without one. */
function rhythmAt(unit: Unit, minute: number): Shown | undefined {
  const points = unit.kept('isRhythmOpen', 0) ? unit.kept<Point[]>('rhythm', []) : [];
  return points.length ? lightAt(minute, points.map(({ offsetMinute, funcPara }) => {
    const { level, temperature } = astroPoint.read(funcPara)!;
    return [offsetMinute, level, temperature] as const;
  })) : undefined;
}

/** For scenes that follow the daylight, if the lamp has no rhythm of its own: minute of the day, level and white, both in percent. */
const usualDay = ([[360, 50, 0], [720, 100, 100], [1080, 50, 0], [1378, 30, 0], [1380, 5, 0], [358, 5, 0]] as const)
  .map(([at, level, white]) => [at, qxPercent2Level(level), qxPercent2Level(white)] as const);

export function dayNow(unit: Unit): Shown {
  const minute = minuteOf(unit.device.mesh!.clock.now());
  return rhythmAt(unit, minute) ?? lightAt(minute, usualDay);
}

/** A lamp follows its rhythm until someone changes its brightness, and again once it is switched on with its last brightness. */
export function followRhythm(unit: Unit, now: Date): void {
  if (!unit.kept('isRhythmOpen', 0)) return;
  if (!unit.isOn) return unit.keep('rhythmLevel', unit.state.restoreLevel);
  const shown = rhythmAt(unit, minuteOf(now));
  if (!shown || unit.kept('rhythmLevel', unit.state.level) !== unit.state.level) return;
  unit.changeByHand(shown);
  unit.keep('rhythmLevel', unit.state.level);
}

function beginRhythm(unit: Unit): void {
  unit.keep('rhythmLevel', undefined);
  if (unit.device.mesh) followRhythm(unit, unit.device.mesh.clock.now());
}

/** Runs through a whole day, starting now. */
function testRhythm(unit: Unit, step: number): void {
  const { clock } = unit.device.mesh ?? {};
  if (!clock || !unit.kept('isTested', 0)) return;
  const shown = rhythmAt(unit, (minuteOf(clock.now()) + (step * DAY_MINUTES) / TEST_STEPS) % DAY_MINUTES);
  if (shown) unit.changeByHand(shown);
  if (step < TEST_STEPS) clock.after(TEST_STEP_S, () => testRhythm(unit, step + 1));
  else endTest(unit);
}

function endTest(unit: Unit): void {
  unit.keep('isTested', 0);
  beginRhythm(unit);
}

export const day: Behaviour = {
  units: {
    timeSet(unit, year, month, date, hour, minute, second) {
      unit.keep('clockAheadMs', new Date(year, month - 1, date, hour, minute, second).getTime() - Date.now());
    },
    timeGet(unit) {
      const now = new Date(Date.now() + unit.kept('clockAheadMs', 0));
      unit.answer('onTimeStatus', {
        year: now.getFullYear(), month: now.getMonth() + 1, day: now.getDate(), hour: now.getHours(), minute: now.getMinutes(),
        runningSecond: Math.floor(process.uptime()),
      });
    },

    scheduleGet(unit) {
      const slots = slotsOf(unit);
      for (const part of [0, 1]) unit.answer('onScheduleList', { part, scheduleList: slots.slice(part * SLOTS_IN_PART, (part + 1) * SLOTS_IN_PART) });
    },
    scheduleSet(unit, id, onoff, scheduleType, dayOfWeek, hour, minute, controlTargetType, controlTarget, action, actionPara, actionTransitionTime) {
      changeSlot(unit, id, {
        onoff, scheduleType: scheduleType || RUN_ONCE, dayOfWeek, hour, minute, controlTargetType, controlTarget: [...controlTarget], action, actionPara,
        actionTransitionTime,
      });
    },
    scheduleDel: (unit, id) => changeSlot(unit, id, emptySlot),
    scheduleOnoff: (unit, id, onoff) => changeSlot(unit, id, { onoff }),

    dynamicDayNightSet: (unit, ...times) => unit.keep('sunTimes', times.slice(0, 6)),
    dynamicSet(unit, _isOff, isOpen) {
      unit.keep('isRhythmOpen', isOpen);
      unit.answer('onDynamicStatus', { status: 0, enable: isOpen });
      beginRhythm(unit);
    },
    dynamicFastSet(unit, isFast) {
      if (!isFast) return endTest(unit);
      if (unit.kept('isTested', 0)) return;
      unit.keep('isTested', 1);
      testRhythm(unit, 0);
    },
    dynamicGet: unit => unit.answer('onDynamicStatus', { status: ANSWER_VALUE, enable: unit.kept('isRhythmOpen', 0) }),
    astroRegSet(unit, points) {
      const astroList = points.map(point => JSON.parse(point) as Point);
      unit.keep('rhythm', astroList);
      unit.answer('onAstroRegStatus', { status: 0, astroList });
      beginRhythm(unit);
    },
    astroRegGet: unit => unit.answer('onAstroRegStatus', { status: ANSWER_VALUE, astroList: unit.kept('rhythm', []) }),
  },
};

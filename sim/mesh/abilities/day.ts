import { builtInScene } from '../../../app/mesh/frames/musicLamp';
import { VENDOR_OP_WELMORA } from '../../../app/mesh/frames/operations';
import { ANSWER_VALUE } from '../../../app/mesh/frames/setting';
import { MeshProfileConst } from '../../../app/mesh/profile';
import type { ScheduleEntry } from '../../../app/mesh/QxBleApi/types';
import type { Behaviour } from '../commands';
import type { Command } from '../relayFrames';
import type { Unit } from '../Unit';

/** The device's clock, its own timers and its daylight rhythm. */

const SLOTS = 20;
const SLOTS_IN_PART = 10;
const RUN_ONCE = 1;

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
    // A music lamp tells its own scenes from those of the home by the flag.
    return actionTransitionTime === 1
      ? ['vendorSend', addressBytes, ALL_UNITS, VENDOR_OP_WELMORA, builtInScene.make({ scene: actionPara, unused: 0 })]
      : ['sceneRecall', addressBytes, ALL_UNITS, actionPara];
  }
  const isSwitch = action === CLIENT_CONTROL_TYPE_ON || action === CLIENT_CONTROL_TYPE_OFF;
  return isSwitch && controlTargetType === CLIENT_CONTROL_TARGET_ONESELF ? ['onoffSet', addressBytes, index, Number(action === CLIENT_CONTROL_TYPE_ON)] : undefined;
}

/** What the unit's own timers ask for in this minute. */
export const dueCommands = (unit: Unit, now: Date): Command[] => slotsOf(unit)
  .filter(({ scheduleType, onoff, dayOfWeek, hour, minute }) => (
    scheduleType && onoff && hour === now.getHours() && minute === now.getMinutes() && (scheduleType !== WEEKLY || (dayOfWeek >> now.getDay()) & 1)
  ))
  .map(slot => commandOf(unit, slot))
  .filter(command => command !== undefined);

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
    },
    dynamicGet: unit => unit.answer('onDynamicStatus', { status: ANSWER_VALUE, enable: unit.kept('isRhythmOpen', 0) }),
    astroRegSet(unit, points) {
      const astroList = points.map(point => JSON.parse(point) as { offsetMinute: number; funcPara: number[] });
      unit.keep('rhythm', astroList);
      unit.answer('onAstroRegStatus', { status: 0, astroList });
    },
    astroRegGet: unit => unit.answer('onAstroRegStatus', { status: ANSWER_VALUE, astroList: unit.kept('rhythm', []) }),
  },
};

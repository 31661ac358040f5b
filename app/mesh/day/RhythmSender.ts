import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { Timers } from '../../core/Timers';
import { answerOf } from '../control/ask';
import { ANSWER_ACCEPTED, ANSWER_VALUE } from '../frames/setting';
import type { SunTimesOfYear } from '../QxBleApi';
import type { Rhythm } from './nodes';
import { astroPoints, astroRegGroupSet, astroRegSet, rhythmGroupSet, rhythmSet } from './rhythm';

/** `index` may be `UNIT_MASK_ALL`, for all units of the device. */
export type RhythmTarget = { isGroup: false; controlId: string; index: number } | { isGroup: true; controlId: number; index: 0 };

/** For all units, an answer from any of them counts. */
export const speaksFor = (index: number, unitIndex = index): boolean => index === AppGlobals.UNIT_MASK_ALL || unitIndex === index;

/** Devices accept the nodes only some time after the rhythm was switched on. */
const NODES_AFTER_MS = 500;

/** Sends rhythms to a lamp or a group. Once a rhythm was switched on, its nodes follow even if the page has closed. */
export class RhythmSender {
  private readonly timers = new Timers();

  constructor(private readonly target: RhythmTarget) {}

  send({ isOn, nodes }: Rhythm, sunTimes: SunTimesOfYear): void {
    const { target, timers } = this;
    const isSameMesh = sameMeshCheck();
    if (target.isGroup) rhythmGroupSet(target.controlId, Number(isOn), ...sunTimes);
    else rhythmSet(target.controlId, target.index, Number(isOn), ...sunTimes);
    timers.cancel('nodes');
    if (!isOn) return;
    timers.after('nodes', NODES_AFTER_MS, () => {
      if (!isSameMesh()) return;
      if (target.isGroup) astroRegGroupSet(target.controlId, astroPoints(nodes));
      else astroRegSet(target.controlId, target.index, astroPoints(nodes));
    });
  }

  /** Whether the lamp has accepted the rhythm and its nodes. Groups never answer, so they count as accepted. */
  async give(rhythm: Rhythm, sunTimes: SunTimesOfYear): Promise<boolean> {
    const { target } = this;
    const send = () => this.send(rhythm, sunTimes);
    if (target.isGroup) {
      send();
      return true;
    }
    const { controlId, index } = target;
    const verdict = (name: 'onDynamicStatus' | 'onAstroRegStatus', say = () => {}) => answerOf(controlId, name, say, ({ status, unitIndex }) => (
      (status & 0xff) === ANSWER_VALUE || !speaksFor(index, unitIndex) ? undefined : status === ANSWER_ACCEPTED
    ));
    const verdicts = await Promise.all([rhythm.isOn ? verdict('onAstroRegStatus') : true, verdict('onDynamicStatus', send)]);
    return verdicts.every(isTaken => isTaken);
  }
}

import { MeshTimerUtil, otherSlots, type SceneTimer, sceneTimers } from '../../mesh/day/MeshTimerUtil';
import type { BridgeEvents } from '../../mesh/QxBleApi';

const PARTS = [0, 1];

/**
 * What the slots of all devices hold, as far as they have told it, each in two parts. Timers that begin a scene are the same
 * in all; what a device keeps for itself stays as it is.
 */
export class MeshSlots {
  private told = new Map<number, SceneTimer>();
  /** Slots that devices use for something else, and which devices keep them for themselves. What was once told is spared from then on. */
  private readonly others = new Map<number, ReadonlySet<string>>();
  private parts = new Set<number>();

  ask(): void {
    this.told = new Map();
    this.parts = new Set();
    MeshTimerUtil.getMeshTimers();
  }

  hear({ part, scheduleList }: BridgeEvents['onScheduleList']): void {
    const slots = PARTS.map(other => (other === part ? scheduleList : undefined));
    for (const timer of sceneTimers(slots)) this.told.set(timer.id, timer);
    for (const { id, keeper } of otherSlots(slots)) this.others.set(id, new Set([...this.keepersOf(id), ...(keeper ? [keeper] : [])]));
    this.parts.add(part);
  }

  /** Some device has told both parts. */
  get isTold(): boolean {
    return this.parts.size === PARTS.length;
  }

  /** Those that begin a scene, by their slots. */
  get timers(): readonly SceneTimer[] {
    return [...this.told.values()].sort((one, other) => one.id - other.id);
  }

  /** The slots that any device uses, as far as they have answered by now. */
  get taken(): readonly number[] {
    return [...new Set([...this.told.keys(), ...this.others.keys()])];
  }

  /** Devices that use the slot for themselves: they were off when the timer was made, or have come later. */
  keepersOf(id: number): readonly string[] {
    return [...this.others.get(id) ?? []];
  }
}

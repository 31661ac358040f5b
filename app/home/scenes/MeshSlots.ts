import { MeshTimerUtil, otherSlots, type SceneTimer, sceneTimers } from '../../mesh/day/MeshTimerUtil';
import type { BridgeEvents } from '../../mesh/QxBleApi';

const PARTS = [0, 1];

/**
 * The timer slots of all devices, as far as they have been reported, in two parts. Timers that start a scene are the same
 * in all devices; timers that a device keeps for itself are left alone.
 */
export class MeshSlots {
  private told = new Map<number, SceneTimer>();
  /** Slots with other content, and the devices that keep a timer of their own there. Once reported, a slot stays reserved. */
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

  /** Both parts have been reported. */
  get isTold(): boolean {
    return this.parts.size === PARTS.length;
  }

  /** Timers that start a scene, in slot order. */
  get timers(): readonly SceneTimer[] {
    return [...this.told.values()].sort((one, other) => one.id - other.id);
  }

  /** Slots in use on any device that has answered so far. */
  get taken(): readonly number[] {
    return [...new Set([...this.told.keys(), ...this.others.keys()])];
  }

  /** Devices that keep a timer of their own in the slot: they were off when the scene timer was created, or were added later. */
  keepersOf(id: number): readonly string[] {
    return [...this.others.get(id) ?? []];
  }
}

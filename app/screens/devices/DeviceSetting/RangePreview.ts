import { sameMeshCheck } from '../../../core/conditions';
import { observable } from '../../../core/observable';
import { MeshUtil } from '../../../home/MeshUtil';
import { unitNow, type OnOffLevel } from '../../../mesh/devices/unitStates';
import { levelTile } from '../../lights/tiles/control';
import type { LampSettings, Range } from './LampSettings';
import type { Subject } from './Subject';

const whole: Range = { min: 0, max: 100 };

/** Shows on the lamp where its new range ends. Meanwhile the lamp is set to the full range. */
export class RangePreview {
  /** The user's new range, and the reported one (`of`) that it is based on. */
  readonly chosen = observable<{ of?: Range; range?: Range }>({});
  /** The lamp's state before it was set to the full range. */
  private before?: OnOffLevel;
  private readonly isSameMesh = sameMeshCheck();

  constructor(private readonly subject: Subject, private readonly lamp: LampSettings) {}

  /** Undefined until the lamp has reported it. */
  get range(): Range | undefined {
    const told = this.lamp.values.get().range;
    const { of, range } = this.chosen.get();
    return of === told ? range ?? told : told;
  }

  /** Commands go to a desk lamp as a whole. */
  private get told() {
    const { unit, target: { index } } = this.subject;
    return unit && { ...unit, isGroup: false as const, index };
  }

  move(end: keyof Range, percent: number): void {
    // At 0 the lamp would be off, and the end of the range couldn't be seen.
    const level = Math.max(1, percent);
    if (this.show(end, level)) levelTile(this.told!, level, 0);
  }

  release(end: keyof Range, percent: number): void {
    if (this.show(end, percent)) levelTile(this.told!, percent, 1);
  }

  private show(end: keyof Range, percent: number): boolean {
    const { range, lamp, subject: { unit } } = this;
    if (!range || !unit) return false;
    const { min, max } = range;
    this.chosen.set({ of: lamp.values.get().range, range: end === 'max' ? { min: Math.min(min, percent), max: percent } : { min: percent, max: Math.max(max, percent) } });
    if (!this.before) {
      this.before = unitNow(unit);
      this.write(whole);
    }
    return true;
  }

  private write({ min, max }: Range): void {
    const { subject: { target: { controlId, index } }, lamp: { driver: { pid, cid, maxPower } } } = this;
    MeshUtil.lightnessRangeSet(String(controlId), index, min, max, pid, this.lamp.values.get().current?.current ?? 0, maxPower, cid);
  }

  /** Saves the shown range to the lamp, and returns it. */
  save(): Range | undefined {
    const { range } = this;
    this.before = undefined;
    if (range) this.write(range);
    return range;
  }

  /** Puts back the lamp's own range and its light, as nothing was saved. */
  end(): void {
    const { before } = this;
    const { unit } = this.subject;
    const { range } = this.lamp.values.get();
    this.before = undefined;
    if (!before || !range || !unit || !this.isSameMesh()) return;
    this.write(range);
    // Unless the user has switched it off since.
    if (unitNow(unit).onOff) levelTile(this.told!, before.onOff ? before.level : 0, 1);
  }
}

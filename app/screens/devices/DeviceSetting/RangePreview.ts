import { stillHere } from '../../../core/conditions';
import { observable } from '../../../core/observable';
import { MeshUtil } from '../../../home/MeshUtil';
import { unitNow, type Standing } from '../../../mesh/devices/unitStates';
import { levelTile } from '../../lights/tiles/control';
import type { LampSettings, Range } from './LampSettings';
import type { Subject } from './Subject';

const whole: Range = { min: 0, max: 100 };

/** The lamp shows where its new range ends, for which it needs its whole range meanwhile. */
export class RangePreview {
  /** What the person has made of the range that the lamp had told. */
  readonly chosen = observable<{ of?: Range; range?: Range }>({});
  /** How the lamp stood before it got its whole range. */
  private before?: Standing;
  private readonly isHere = stillHere();

  constructor(private readonly subject: Subject, private readonly lamp: LampSettings) {}

  /** Undefined until the lamp has told it. */
  get range(): Range | undefined {
    const told = this.lamp.values.get().range;
    const { of, range } = this.chosen.get();
    return of === told ? range ?? told : told;
  }

  /** A desk lamp is told as a whole. */
  private get told() {
    const { unit, target: { index } } = this.subject;
    return unit && { ...unit, isGroup: false as const, index };
  }

  move(end: keyof Range, percent: number): void {
    // Nobody would see where it is.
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

  /** The lamp keeps what is shown, which it answers. */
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
    if (!before || !range || !unit || !this.isHere()) return;
    this.write(range);
    // Unless the person has switched it off since.
    if (unitNow(unit).onOff) levelTile(this.told!, before.onOff ? before.level : 0, 1);
  }
}

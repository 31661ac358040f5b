import { clampFraction, fractionToValue, releaseValue, snapFraction, valueToFraction, type Scale } from './scale';

export interface SlideSettings extends Scale {
  defaultValue?: number;
  width: number;
  thumbSize: number;
  clickLocationMode?: boolean;
  /** The owner shows accepted values at once, so an unchanged value after a release means that it was refused. */
  isAnsweredAtOnce?: boolean;
  /** Page x of the slider, used until it has been measured. */
  spareFixX?: number;
  onChange?: (value: number) => void;
  onAfterChange2?: (value: number) => void;
}

/**
 * The thumb's position, set by the finger and by incoming values. After a release most owners still pass
 * the old value for a while: it is ignored until a different one arrives.
 */
export class SlideMotion {
  /** 0 at the left end, 1 at the right. */
  process: number;
  isMove = false;
  /** Page x of the slider's left edge. */
  fix_X = 0;

  private shouldFilter = false;
  private valueAtTouch: number | undefined;

  constructor(
    private settings: SlideSettings,
    private readonly redraw: () => void,
  ) {
    this.process = this.fractionOf(settings.defaultValue, false);
  }

  private get processWidth(): number {
    return this.settings.width - this.settings.thumbSize;
  }

  /** A touch anywhere moves the thumb there at once. */
  get isClickLocation(): boolean {
    return !!this.settings.clickLocationMode;
  }

  /** Called when the owner has re-rendered the slider. */
  takeIn(settings: SlideSettings): void {
    this.settings = settings;
    // Incoming values are ignored while the finger holds the thumb.
    if (this.isMove) return;
    const { defaultValue } = settings;
    if (this.shouldFilter) {
      if (this.isAsAtTouch(defaultValue)) return;
      this.shouldFilter = false;
    }
    this.moveTo(this.fractionOf(defaultValue, true));
  }

  /** For the event `changeProcess`, which moves every slider to the same value. */
  jumpTo(value: number): void {
    this.moveTo(value / this.settings.max);
  }

  grant(pageX: number): void {
    this.isMove = true;
    this.valueAtTouch = fractionToValue(this.settings, this.process);
    if (this.settings.clickLocationMode) this.moveTo(clampFraction(this.fractionAt(pageX)));
    this.redraw();
  }

  move(pageX: number): void {
    const fraction = clampFraction(this.fractionAt(pageX));
    this.moveTo(snapFraction(this.settings, fraction));
    this.settings.onChange?.(fractionToValue(this.settings, fraction));
  }

  release(pageX: number): void {
    this.isMove = false;
    // An owner that has followed the drag passes the old value only if the new one was refused.
    this.shouldFilter = !this.settings.isAnsweredAtOnce && this.isAsAtTouch(this.settings.defaultValue);
    this.redraw();
    this.settings.onAfterChange2?.(releaseValue(this.settings, this.fractionAt(pageX)));
  }

  /** Called when the slider unmounts. If a finger still holds it, no release event will arrive. */
  end(): void {
    if (!this.isMove) return;
    this.isMove = false;
    this.settings.onAfterChange2?.(fractionToValue(this.settings, this.process));
  }

  private isAsAtTouch(value = 0): boolean {
    return this.valueAtTouch !== undefined && Math.round(value) === Math.round(this.valueAtTouch);
  }

  private fractionAt(pageX: number): number {
    const { thumbSize, spareFixX = 0 } = this.settings;
    if (this.processWidth <= 0) return 0;
    return (pageX - (this.fix_X || spareFixX) - thumbSize / 2) / this.processWidth;
  }

  private fractionOf(value: number | undefined, isClamped: boolean): number {
    if (typeof value !== 'number' || Number.isNaN(value)) return isClamped || !this.settings.needMirrorMode ? 0 : 1;
    const fraction = valueToFraction(this.settings, value);
    return isClamped ? clampFraction(fraction) : fraction;
  }

  private moveTo(process: number): void {
    if (process === this.process) return;
    this.process = process;
    this.redraw();
  }
}

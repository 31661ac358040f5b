const LONGEST_PAUSE_MS = 2000;
const TAPS = 3;

/** Three taps on a title open functions that aren't meant for everybody. */
export class TripleTap {
  private count = 0;
  private lastTapMs?: number;

  /** True for the last of the taps. A tap that comes too late resets the count. */
  tap(): boolean {
    const now = Date.now();
    const isLate = this.lastTapMs !== undefined && now - this.lastTapMs >= LONGEST_PAUSE_MS;
    this.count = isLate ? 0 : this.count + 1;
    this.lastTapMs = this.count ? now : undefined;
    if (this.count < TAPS) return false;
    this.count = 0;
    this.lastTapMs = undefined;
    return true;
  }
}

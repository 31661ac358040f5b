const BRIGHT_LUX = 320;
const DARK_LUX = 5;
const MINUTE_MS = 60_000;
/** A timer may run out a moment early, still within the minute before. */
const LATE_MS = 5;

const MINUTES = 60;

/** Part of a day. It may include midnight. */
export interface Hours {
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
}

/** Time and daylight in the simulated homes. Both can be changed. */
export class Clock {
  /** Bright until the clock is set, so that a home behaves the same at any time of the day. */
  lux = BRIGHT_LUX;

  private aheadMs = 0;
  private readonly turned: (() => void)[] = [];

  /** `secondMs`: real duration of one second of the sensors. */
  constructor(private readonly secondMs = 1000) {}

  now(): Date {
    return new Date(Date.now() + this.aheadMs);
  }

  get isDay(): boolean {
    const hour = this.now().getHours();
    return hour >= 7 && hour < 19;
  }

  isWithin({ startHour, startMinute, endHour, endMinute }: Hours): boolean {
    const [start, end, now] = [startHour * MINUTES + startMinute, endHour * MINUTES + endMinute, this.now().getHours() * MINUTES + this.now().getMinutes()];
    return start <= end ? now >= start && now < end : now >= start || now < end;
  }

  turnTo(hour: number, minute = 0): void {
    const wanted = this.now();
    wanted.setHours(hour, minute, 0, 0);
    this.aheadMs = wanted.getTime() - Date.now();
    this.lux = this.isDay ? BRIGHT_LUX : DARK_LUX;
    for (const listener of this.turned) listener();
  }

  /** Calls `step` at the start of every minute, and at once when the clock is set. */
  everyMinute(step: (now: Date) => void): () => void {
    let next: NodeJS.Timeout;
    const wait = () => {
      clearTimeout(next);
      next = setTimeout(run, MINUTE_MS - (this.now().getTime() % MINUTE_MS) + LATE_MS);
    };
    const run = () => {
      wait();
      step(this.now());
    };
    wait();
    this.turned.push(run);
    return () => {
      clearTimeout(next);
      this.turned.splice(this.turned.indexOf(run), 1);
    };
  }

  /** Calls `step` later. The returned function cancels it. */
  after(seconds: number, step: () => void): () => void {
    const timer = setTimeout(step, seconds * this.secondMs).unref();
    return () => clearTimeout(timer);
  }
}

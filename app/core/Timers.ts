/** Steps that wait, each in a named slot. */
export class Timers {
  private readonly slots = new Map<string, ReturnType<typeof setTimeout>>();

  /** Arming a slot again replaces the step that waits in it. */
  after(slot: string, delayMs: number, step: () => void): void {
    this.cancel(slot);
    this.slots.set(slot, setTimeout(() => {
      this.slots.delete(slot);
      step();
    }, delayMs));
  }

  cancel(slot: string): void {
    clearTimeout(this.slots.get(slot));
    this.slots.delete(slot);
  }

  isPending(slot: string): boolean {
    return this.slots.has(slot);
  }

  end(): void {
    for (const timer of this.slots.values()) clearTimeout(timer);
    this.slots.clear();
  }
}

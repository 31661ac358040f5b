export function initiallyOpen(count: number, open: readonly number[]): boolean[] {
  return Array.from({ length: count }, (_, index) => open.includes(index));
}

/** Toggles a group, and may close all others. */
export function toggled(flags: readonly boolean[], group: number, closesOthers: boolean): boolean[] {
  return flags.map((isOpen, index) => (index === group ? !isOpen : isOpen && !closesOthers));
}

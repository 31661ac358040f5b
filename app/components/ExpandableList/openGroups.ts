/** Which groups are open when a list first shows. */
export function initiallyOpen(count: number, open: readonly number[]): boolean[] {
  return Array.from({ length: count }, (_, index) => open.includes(index));
}

/** Opens a closed group or closes an open one, and may close all others. */
export function toggled(flags: readonly boolean[], group: number, closesOthers: boolean): boolean[] {
  return flags.map((isOpen, index) => (index === group ? !isOpen : isOpen && !closesOthers));
}

export interface Span {
  left: number;
  width: number;
}

interface TabMotion {
  /** Scroll offset of the row of tabs. */
  scrollX: number;
  underlineLeft: number;
}

/**
 * Scroll offset and underline for a page position such as 1.5, halfway between the tabs 1 and 2. Undefined while a
 * measurement is missing, or if the position lies beyond the tabs.
 */
export function follow(position: number, tabs: readonly (Span | undefined)[], barWidth: number | undefined, underlineWidth: number): TabMotion | undefined {
  const index = Math.floor(position);
  const part = position - index;
  const isLast = index === tabs.length - 1;
  const here = tabs[index];
  if (position < 0 || position > tabs.length - 1 || !here || barWidth === undefined) return undefined;
  const next = isLast ? { left: here.left, width: 0 } : tabs[index + 1];
  if (!next) return undefined;

  const middle = (barWidth - (1 - part) * here.width - part * next.width) / 2;
  const spanLeft = isLast ? here.left : part * next.left + (1 - part) * here.left;
  const spanRight = isLast ? here.left + here.width : part * (next.left + next.width) + (1 - part) * (here.left + here.width);
  return {
    scrollX: Math.max(0, here.left + part * here.width - middle),
    underlineLeft: spanLeft + (spanRight - spanLeft - underlineWidth) / 2,
  };
}

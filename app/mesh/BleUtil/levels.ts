/** Mesh levels run from 0 to 65535; the full level may also arrive or be sent as -1, all bits set. */

const FULL = 65535;
const PER_PERCENT = 655;

/** Percentage shown for a reported level. Any level other than 0 shows at least 1. */
export function qxLevel2Percent(level: number): number {
  if (level === 0) return 0;
  if (level === FULL || level === -1) return 100;
  return level < PER_PERCENT ? 1 : Math.trunc(level / PER_PERCENT + 0.5);
}

/** For relative changes, which may be negative. */
export function qxLevelPercent(level: number): number {
  // Adding 0 turns -0 into 0.
  return Math.abs(level) === FULL ? 100 * Math.sign(level) : Math.trunc(level / PER_PERCENT) + 0;
}

/** Level as sent to the mesh: 100 % is -1. */
export function percent2Level(percent: number): number {
  return percent >= 100 ? -1 : PER_PERCENT * percent;
}

export function qxPercent2Level(percent: number): number {
  return percent >= 100 ? FULL : PER_PERCENT * percent;
}

/** Not rounded, for the colour wheel's saturation. */
export function level2Percent(level: number): number {
  return (level / FULL) * 100;
}

export function percentToLevel(percent: number): number {
  return (percent / 100) * FULL;
}

/** On a scale from 10 to 100. */
export function level2PercentRobot(level: number): number {
  return level === FULL ? 100 : Math.trunc((level / FULL) * 90 + 10.5);
}

export function percentToLevelRobot(percent: number): number {
  return percent === 0 ? 0 : ((percent - 10) / 90) * FULL;
}

/** Converts a level to kelvin within the lamp's range. Any level above 0 gives at least one step above the minimum. */
export function tem2K(level: number, minK: number, maxK: number, step: number): number {
  if (level === 0) return minK;
  if (level === FULL) return maxK;
  const kelvin = Math.trunc((level * (maxK - minK)) / FULL + minK);
  return Math.max(minK + step, Math.ceil(kelvin / step) * step);
}

/** Converts 16-bit mesh levels to and from the steps in which partner lamps show colour temperature and Duv. */

const FULL = 65535;

const step = (level: number, steps: number): number => Math.trunc((steps * level) / FULL + 0.5);

/** 1 to 61. */
export function lumenoRuveriz191Tem2Txt(level: number): number {
  return 1 + step(level, 60);
}

export function lumenoRuveriz191Txt2Tem(shown: number | string): number {
  return Math.trunc((FULL * (Number(shown) - 1)) / 60);
}

/** 1 to 5. */
export function lumenoRuveriz191DeltaUv2Txt(level: number): number {
  return 1 + step(level, 4);
}

export function lumenoRuveriz191Txt2DeltaUv(shown: number | string): number {
  return Number(shown) === 5 ? FULL : 16385 * (Number(shown) - 1);
}

export function korrantTem2Txt(level: number): number {
  return level <= 0 ? 1 : step(level, 61);
}

export function korrantTxt2Tem(shown: number | string): number {
  return Number(shown) <= 1 ? 0 : Math.trunc((FULL * Number(shown)) / 61);
}

export function korrantDeltaUv2Txt(level: number): number {
  return level <= 0 ? 1 : step(level, 5);
}

export function korrantTxt2DeltaUv(shown: number | string): number {
  return Number(shown) <= 1 ? 0 : Math.trunc((FULL * Number(shown)) / 5);
}

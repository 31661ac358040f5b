import { BleUtil } from '../BleUtil';
import { DeviceFunctionByPidCidUtil } from './DeviceFunctionByPidCidUtil';

/** How lamps display and accept their colour temperature. The mesh holds raw values from 0 to 65535. */

export interface Scale {
  min: number;
  max: number;
  step: number;
  shown(raw: number): number;
  raw(shown: number): number;
}

export interface White extends Scale {
  /** Kelvin, a percent of the lamp's range, or the lamp's own steps. */
  unit: 'K' | '%' | 'step';
  /** Distance from the black-body line, towards green or magenta. */
  duv?: Scale & {
    /** The lamp's names for its steps, starting at `min`. */
    names?: readonly string[];
  };
}

type Range = Pick<Scale, 'min' | 'max' | 'step'>;

const { isPellard, isKorrant, isLumenoRuveriz191, isTemKNew, isTemK, getMinTem, getMaxTem, getTemStep } = DeviceFunctionByPidCidUtil;
const FULL = 65535;
/** For lamps whose catalogue entry has no range. */
const usual: Range = { min: 1800, max: 6400, step: 100 };
/** The widest range that these lamps accept. */
export const pellardLimits = { min: 1000, max: 10000 };
/** Duv of these lamps, in ten-thousandths. */
const pellardDuv: Range = { min: -200, max: 200, step: 1 };

const within = (value: number, { min, max }: Pick<Range, 'min' | 'max'>): number => Math.min(Math.max(value, min), max);
/** Rounds to the nearest ten, halves up. */
const tens = (kelvin: number): number => Math.floor((kelvin + 5) / 10) * 10;

/** Raw values are quarter kelvins above 1000 K. */
const quarters = { shown: (raw: number) => 1000 + Math.floor(raw / 4), raw: (kelvin: number) => 4 * (kelvin - 1000) };

const kelvinOf = (range: Range): White => ({
  unit: 'K', ...range,
  shown: raw => BleUtil.tem2K(raw, range.min, range.max, range.step),
  raw: kelvin => Math.trunc((FULL * (kelvin - range.min)) / (range.max - range.min)),
});

const pellard = (range: Range, limits: Pick<Range, 'min' | 'max'>): White => ({
  unit: 'K', ...range,
  shown: raw => tens(within(quarters.shown(raw), limits)),
  raw: quarters.raw,
  duv: { ...pellardDuv, shown: raw => within((raw > 32767 ? raw - 65536 : raw) / 2, pellardDuv), raw: duv => 2 * duv },
});

/** The lowest raw values round to 0, which is no step. */
const korrant: White = {
  unit: 'step', min: 1, max: 61, step: 1, shown: raw => Math.max(BleUtil.korrantTem2Txt(raw), 1), raw: BleUtil.korrantTxt2Tem,
  duv: { min: 1, max: 5, step: 1, shown: raw => Math.max(BleUtil.korrantDeltaUv2Txt(raw), 1), raw: BleUtil.korrantTxt2DeltaUv, names: ['6', '3', '0', '-3', '-6'] },
};

const ruveriz191: White = {
  unit: 'step', min: 1, max: 61, step: 1, shown: BleUtil.lumenoRuveriz191Tem2Txt, raw: BleUtil.lumenoRuveriz191Txt2Tem,
  duv: { min: 1, max: 5, step: 1, shown: BleUtil.lumenoRuveriz191DeltaUv2Txt, raw: BleUtil.lumenoRuveriz191Txt2DeltaUv, names: ['-6', '-3', '0', '3', '6'] },
};

const percent: White = { unit: '%', min: 0, max: 100, step: 1, shown: BleUtil.qxLevel2Percent, raw: BleUtil.qxPercent2Level };

export function whiteOf(pid: number, cid: number): White {
  const range = isTemK(pid, cid) ? { min: getMinTem(pid, cid), max: getMaxTem(pid, cid), step: getTemStep(pid, cid) } : undefined;
  if (isPellard(pid, cid)) return pellard(range ?? usual, range ?? pellardLimits);
  if (isKorrant(pid, cid)) return korrant;
  if (isLumenoRuveriz191(pid, cid)) return ruveriz191;
  if (isTemKNew(pid, cid)) return { unit: 'K', ...(range ?? usual), ...quarters };
  return range ? kelvinOf(range) : percent;
}

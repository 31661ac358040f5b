import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { BleUtil } from '../../mesh/BleUtil';
import { PowerUpType, readPowerUpState } from '../../mesh/frames/powerUp';

/** What a lamp does when its power returns, as a user reads it. */

export interface PowerOn {
  /** A `PowerUpType`. */
  type: number;
  isHsl: boolean;
  isCtl: boolean;
  /** Mesh values; -1 for the colour if the lamp was last set to a white, and the other way round. */
  hue: number;
  saturation: number;
  temperature: number;
  deltaUv: number;
  /** Percent. */
  level: number;
}

export const powerOnNames: Readonly<Record<number, MessageKey>> = {
  [PowerUpType.PREVIOUS]: 'power_on_default_action_tips1',
  [PowerUpType.OFF]: 'power_on_default_action_tips2',
  [PowerUpType.ON]: 'power_on_default_action_tips5',
  [PowerUpType.CUSTOM]: 'power_on_default_action_tips3',
};

/** "Customize(Temp50% Level80%)" */
export function powerOnText({ type, isHsl, isCtl, hue, temperature, level }: PowerOn): string {
  const t = MessageCatalog.t;
  if (type !== PowerUpType.CUSTOM) return t(powerOnNames[type]);
  const percent = BleUtil.qxLevel2Percent;
  const colour = isHsl ? `${percent(hue)}% ` : isCtl ? `${t('temperature')}${percent(temperature)}% ` : '';
  return `${t(powerOnNames[type])}(${colour}${t('level')}${level}%)`;
}

export const powerOn = (type: number): PowerOn =>
  ({ type, isHsl: false, isCtl: false, hue: 0, saturation: 0, temperature: 0, deltaUv: 0, level: type === PowerUpType.ON ? 100 : 0 });

/** As `PowerActionUtil` sends it. */
export const powerOnCommand = ({ type, isHsl, isCtl, hue, saturation, temperature, deltaUv, level }: PowerOn) =>
  [type, isHsl, isCtl, true, hue, saturation, temperature, deltaUv, BleUtil.percent2Level(level), level > 0] as const;

/** Whether the lamp's own report says the same. */
export function isPowerOn({ type, hue, saturation, temperature, level }: PowerOn, data: readonly number[]): boolean {
  const reported = readPowerUpState(data);
  const percent = BleUtil.qxLevel2Percent;
  const isSame = (chosen: number, known = chosen) => percent(known) === percent(chosen);
  return reported?.type === type && isSame(BleUtil.percent2Level(level), reported.level)
    && isSame(temperature, reported.temperature) && isSame(hue, reported.hue) && isSame(saturation, reported.saturation);
}

/** Reads the lamp's own report; undefined if the data is something else. */
export function readPowerOn(data: readonly number[]): PowerOn | undefined {
  const reported = readPowerUpState(data);
  if (!reported) return undefined;
  const { type, level, hue, saturation = 0, temperature, deltaUv = 0 } = reported;
  if (type !== PowerUpType.CUSTOM) return powerOn(type);
  return {
    type, isHsl: hue !== undefined, isCtl: temperature !== undefined, hue: hue ?? 0, saturation, temperature: temperature ?? 0, deltaUv,
    level: BleUtil.qxLevel2Percent(level ?? 0),
  };
}

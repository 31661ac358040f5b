import type { AirUnit } from '../core/types/air';
import { AppGlobals } from '../core/AppGlobals';
import { vendorAnswerOf } from '../mesh/control/ask';
import { controlAddress } from '../mesh/control/addressing';
import { airStatusGet } from '../mesh/frames/airPanels';
import { VENDOROP_TC } from '../mesh/frames/operations';
import { QxBleApi } from '../mesh/QxBleApi';
import { unitAfterReply } from './airReports';
import { AirUtil, MODE_OFF, panelMode } from './AirUtil';

/** What a user sets on an air unit; mode 8 switches it off, and every other one on. */
export type AirValue = 'mode' | 'windSpeed' | 'settingTemperature';

/** A panel reports a change by itself, but nothing if the value was the same. */
const REPORT_MS = 1500;

const { TYPE_FH, TYPE_FA } = AirUtil;

function tell(btAddr: string, { airIndex, airType, mode: before }: AirUnit, name: AirValue, value: number): void {
  if (name === 'settingTemperature') return AirUtil.setAcTemperature(btAddr, 10 * value, airType, airIndex);
  if (name === 'windSpeed') return airType === TYPE_FA ? AirUtil.faWindSpeed(btAddr, value) : AirUtil.acWindSpeed(btAddr, value, airIndex);
  const power = Number(value !== MODE_OFF);
  if (airType === TYPE_FH) return AirUtil.fhOnOff(btAddr, power);
  if (airType === TYPE_FA) return AirUtil.faOnOff(btAddr, power);
  if (power) AirUtil.acMode(btAddr, panelMode(value), airIndex);
  if (!power || before === MODE_OFF) AirUtil.acOnOff(btAddr, power, airIndex);
}

function askBack(btAddr: string): void {
  if (AirUtil.isAirIraccGateway(btAddr)) AirUtil.getAirIraccSetting(btAddr);
  else QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, VENDOROP_TC, airStatusGet());
}

/** Sends a new value. Resolves with true if the panel reports that its unit has it. */
export async function changePanelUnit(unit: AirUnit, name: AirValue, value: number): Promise<boolean> {
  const btAddr = String(unit.id);
  let current = unit;
  const isSo = (data: number[]) => {
    const reported = unitAfterReply(current, data);
    // Power and mode may be reported separately.
    if (reported) current = reported;
    return reported?.[name] === value || undefined;
  };
  const hears = (say: () => void, silenceMs?: number) => vendorAnswerOf(btAddr, VENDOROP_TC, say, isSo, silenceMs);
  return (await hears(() => tell(btAddr, unit, name, value), REPORT_MS)) ?? (await hears(() => askBack(btAddr))) ?? false;
}

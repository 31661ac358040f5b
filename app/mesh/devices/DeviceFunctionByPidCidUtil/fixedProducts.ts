import { PidCidCache } from '../PidCidCache';
import type { ProductTest } from './catalogueTest';

/** Products recognised by their ids. These tests need no catalogue and compare the whole ids. */

export const SET_SWITCH_BG_COLOR_PID = [27, 50, 66, 153, 154, 156, 157, 162];
export const SET_MIN_BRIGHTNESS_PID = [1];
export const VQ_SWITCH_PID = [166, 167, 168, 169];

const COMPANY = 32771;

const of = (company: number, products: readonly number[]): ProductTest => (pid, cid) => cid === company && products.includes(pid);
const products = (...pids: number[]): ProductTest => of(COMPANY, pids);

export const isAmbrel = products(6);
export const isKorrant = products(129);
export const isSocket = products(139);
export const isCurtainNoWithClearStroke = products(140);
export const isTemRhythmic = products(151);
export const isSunRiseSetLight = products(178);

// air panels
export const isAirLock = products(122);
export const isAirMotion = products(122);
export const isBgDuration = products(122);
export const isAirIracc = products(211);

export function isAirBgLevel(pid: number, cid: number): boolean {
  return !isBgDuration(pid, cid);
}

/** Maximum time that the backlight stays on. */
export function airBgDuration(pid: number, cid: number): number {
  return isBgDuration(pid, cid) ? 60 : 65535;
}

// desk lamps
export const isLumenoRuveriz159 = products(159, 191, 197, 198, 199);
export const isLumenoRuveriz191 = products(191);
export const isLumenoRuveriz197 = products(197);
export const isLumenoRuveriz198 = products(198);
export const isLumenoRuveriz199 = products(199);
export const isLumenoRuveriz200 = products(200);
export const isLumenoDengdai = products(197, 198, 199, 200);

// devices with several loads
export const isMultipleLoads = products(200);
/** Devices with several loads that appear as one unit. */
export const isMultipleLoadsShowOne = products(6, 45, 63, 64, 65, 71, 81, 151, 163, 164);
export const isMultipleLoadsSensor = products(6, 163, 164);

// sensors
export const isSeptumSensor = products(163);
export const isAmbrelSensorNew = products(164);

// panels and buttons
export const isLowPowerButton11 = products(123);
export const isLumenoMusicControler = products(161, 212);
export const isLumenoMusicControlerNew = products(212);
export const isSwitchWithVibrateMotion = products(162);
export const isSwitchBtnType = products(215);
export const isSwitchBgColor = of(COMPANY, SET_SWITCH_BG_COLOR_PID);
export const isVQSwitch = of(COMPANY, VQ_SWITCH_PID);

// lamps with their own colour-temperature demonstrations and ranges
export const isTempDemo1 = products(0x2001);
export const isTempDemo2 = products(0x2002);
export const isTemKNew = products(0x2003);

export const isVerrow = of(PidCidCache.VERROW_CID[0], PidCidCache.VERROW_PID);

export function isTempPoint(pid: number, cid: number): boolean {
  return PidCidCache.TEMP_POINT_PID[PidCidCache.TEMP_POINT_CID.indexOf(cid)] === pid;
}

/** Unlike the other tests, takes the company id first. */
export function isTesMireTemp(cid: number, pid: number): boolean {
  return PidCidCache.TESMIRE_TEMP_CID.some((company, i) => company === cid && PidCidCache.TESMIRE_TEMP_PID[i] === pid);
}

// other companies
export const isMinBrightness = of(32776, SET_MIN_BRIGHTNESS_PID);
export const isWelmora = of(32778, [107]);
export const isLumenoRuvEriz = of(32778, [106]);

export function isKestova(pid: number, cid: number): boolean {
  return cid === 32781 && pid >= 256 && pid <= 511;
}

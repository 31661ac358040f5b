import { AppGlobals } from '../../core/AppGlobals';
import type { RhythmPoint } from '../../core/types/cloud';
import { BleUtil } from '../BleUtil';
import { astroPoint } from '../frames/rhythm';
import type { BridgeEvents } from '../QxBleApi/types';
import { hasPosition, minuteOfDay, zoneHours } from './rhythmNow';
import { VendorLumeno } from './sunAndRhythm';

/**
 * The six nodes of a daylight rhythm: sunrise, noon, sunset, fall asleep, night light, and the end of the night
 * light, which users can't set directly.
 */
export type DayNode = Pick<RhythmPoint, 'key' | 'level' | 'temp' | 'time' | 'flag'>;

/** Both in percent. */
export type Light = Pick<DayNode, 'level' | 'temp'>;

export interface Rhythm {
  isOn: boolean;
  nodes: readonly DayNode[];
}

const NodeKey = { SUNRISE: 0, NOON: 1, SUNSET: 2, SLEEP: 3, NIGHT: 4, NIGHT_END: 5 } as const;

const { clockTime } = BleUtil;

/** Used when the home's position is unknown. */
const usualSun = { sunRiseTime: 6 * 60 + 30, sunSetTime: 18 * 60 };

/** The night light starts this many minutes after "fall asleep" and ends as many before sunrise. */
const GAP = 2;

/** On a day when the sun never sets, sunrise is at minute 0, which has no minute before it. */
const before = (minute: number) => Math.max(minute - GAP, 0);

/** Default times for nodes without a time. */
function usualTimes(): string[] {
  const { LONGITUDE, LATITUDE } = AppGlobals;
  const now = new Date();
  const { sunRiseTime, sunSetTime } = hasPosition()
    ? VendorLumeno.lumenoSunRiseSet(LONGITUDE, LATITUDE, zoneHours(now), now.getMonth() + 1, now.getDate())
    : usualSun;
  return [sunRiseTime, 12 * 60, sunSetTime, 22 * 60, 22 * 60 + GAP, before(Math.trunc(sunRiseTime))].map(clockTime);
}

/** Returns all six nodes; defaults replace missing records. */
export function recordedNodes(records: readonly DayNode[] = []): DayNode[] {
  const times = usualTimes();
  return AppGlobals.SAVE_RHYTHM_DATA.map(usual => {
    const { key, level, temp, time, flag } = records.find(record => record.key === usual.key) ?? usual;
    return { key, level, temp, flag, time: minuteOfDay(time) === undefined ? times[key] : time };
  });
}

/** The nodes that a device reports. Whatever it was never given comes from the records. */
export function reportedNodes(reported: BridgeEvents['onAstroRegStatus']['astroList'], records?: readonly DayNode[]): DayNode[] {
  const nodes = recordedNodes(records);
  if (!reported.some(({ offsetMinute }) => offsetMinute > 0)) return nodes;
  const times = usualTimes();
  return nodes.map((node, index) => {
    const point = reported[index] && astroPoint.read(reported[index].funcPara);
    if (!point) return node;
    const { offsetMinute } = reported[index];
    // Devices can't distinguish midnight from no time.
    const time = offsetMinute > 0 ? clockTime(offsetMinute) : minuteOfDay(node.time) === 0 ? node.time : times[index];
    return { ...node, level: BleUtil.qxLevel2Percent(point.level), temp: BleUtil.qxLevel2Percent(point.temperature), time };
  });
}

/** Moves a node; the night light keeps its distance to the neighbouring nodes. */
export function moveNode(nodes: readonly DayNode[], key: number, minute: number): DayNode[] {
  const minutes = new Map([[key, minute]]);
  if (key === NodeKey.SUNRISE) minutes.set(NodeKey.NIGHT_END, before(minute));
  if (key === NodeKey.SLEEP) minutes.set(NodeKey.NIGHT, minute + GAP);
  return nodes.map(node => ({ ...node, time: minutes.has(node.key) ? clockTime(minutes.get(node.key)!) : node.time }));
}

/** Sets the light of a node; the night light stays the same until its end. */
export function lightNode(nodes: readonly DayNode[], key: number, light: Light): DayNode[] {
  return nodes.map(node => (node.key === key || (key === NodeKey.NIGHT && node.key === NodeKey.NIGHT_END) ? { ...node, ...light } : node));
}

import { AirSystemConsts, windSpeeds } from '../../../cloud/AirSystemConsts';
import { MODE_OFF } from '../../../commands/AirUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';

/** One row of a dynamic scene: a target, and what happens to it when. */
export interface DynamicSceneItem {
  key: string;
  isGroup: boolean;
  name: string;
  /** Address text, group id, number of an air unit, or scene id. */
  controlId: string | number;
  index: number;
  appearanceType: string;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  onOff: boolean;
  /** Percent. */
  level: number;
  /** Percent of the lamp's range; -1 while it shows a hue. */
  temperature: number;
  /** Mesh value; -1 while it shows a colour temperature. */
  hue: number;
  /** The delay before the action, and the time that it takes, in milliseconds. */
  delay: number;
  time: number;
  pid?: number;
  cid?: number;

  // air units
  mode?: number;
  settingTemperature?: number;
  windSpeed?: number;
  /** "iracc" or "ovd8"; behind a panel 1 air conditioner, 2 floor heating, 3 fresh air. */
  airType?: string | number;
}

export type ItemPart = 'hue' | 'temperature' | 'level' | 'position' | 'state' | 'mode' | 'settingTemperature' | 'windSpeed' | 'delay' | 'actionTime' | 'time';

/** What is shown of an item and can be set, in this order. The first matching line counts. */
export function partsOf({ appearanceType, isHsl, isCtl, isLevel }: DynamicSceneItem): readonly ItemPart[] {
  const { SYSTEM_AIR, AIR_HVAC_TYPE, CURTAIN_TYPE, SCENE_TYPE } = AppGlobals;
  if (appearanceType === SYSTEM_AIR || appearanceType === AIR_HVAC_TYPE) return ['mode', 'settingTemperature', 'windSpeed', 'delay'];
  if (isHsl) return ['hue', 'temperature', 'level', 'delay', 'time'];
  if (isCtl) return ['temperature', 'level', 'delay', 'time'];
  if (isLevel && appearanceType !== CURTAIN_TYPE) return ['level', 'delay', 'time'];
  if (appearanceType === SCENE_TYPE) return ['state', 'actionTime'];
  return [appearanceType === CURTAIN_TYPE ? 'position' : 'state', 'delay'];
}

export const partNames: Record<ItemPart, MessageKey> = {
  hue: 'device_unit_name_txt1', temperature: 'temperature', level: 'level', position: 'status', state: 'status',
  mode: 'mode', settingTemperature: 'air_temperature', windSpeed: 'wind_speed', delay: 'delay_action', actionTime: 'action_time', time: 'transition_time',
};

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "01:05:500": minutes, seconds and milliseconds. */
export const delayText = (ms: number): string => `${twoDigits(Math.trunc(ms / 60_000))}:${secondsText(ms % 60_000)}`;
/** "05:500" */
export const secondsText = (ms: number): string => `${twoDigits(Math.trunc(ms / 1000))}:${ms % 1000 || '00'}`;

/** The part's value in words. A hue is shown as a colour. */
export function partText(item: DynamicSceneItem, part: ItemPart): string {
  const text = (key: MessageKey | undefined) => (key ? MessageCatalog.t(key) : '');
  switch (part) {
    case 'hue': return '';
    case 'temperature': return `${Math.max(0, item.temperature)}%`;
    case 'level':
    case 'position': return `${item.level}%`;
    case 'state': return text(item.onOff ? 'on' : 'off');
    case 'mode': return text(AirSystemConsts.MODE[item.mode!]);
    case 'settingTemperature': return `${item.settingTemperature}℃`;
    case 'windSpeed': return text(windSpeeds(item.airType)[item.windSpeed!]);
    case 'delay':
    case 'actionTime': return delayText(item.delay);
    case 'time': return secondsText(item.time);
  }
}

const FLOOR_HEATING = 2;
const FRESH_AIR = 3;

/** The values that an air unit accepts, from left to right; undefined for parts without steps. */
function stepsOf({ airType }: DynamicSceneItem, part: ItemPart): readonly number[] | undefined {
  switch (part) {
    case 'mode': return airType === FLOOR_HEATING ? [1, 8] : airType === FRESH_AIR ? [0, 8] : [0, 1, 2, 7, 8];
    case 'settingTemperature': return airType === FRESH_AIR ? [] : Array.from({ length: 17 }, (_, i) => 16 + i);
    case 'windSpeed': return airType === FLOOR_HEATING ? [] : Object.entries(windSpeeds(airType)).flatMap(([speed, name]) => (name === 'auto' ? [] : Number(speed)));
    default: return undefined;
  }
}

/** For a scene only the time can be set; floor heating has no fan, and fresh air no temperature. */
export const canSet = (item: DynamicSceneItem, part: ItemPart): boolean =>
  stepsOf(item, part)?.length !== 0 && (part !== 'state' || item.appearanceType !== AppGlobals.SCENE_TYPE);

/** Moves one step to the left or right. With only two modes, either direction changes to the other; an unknown value stays. */
export function step(item: DynamicSceneItem, part: 'mode' | 'settingTemperature' | 'windSpeed', by: -1 | 1): Partial<DynamicSceneItem> {
  const steps = stepsOf(item, part)!;
  const before = item[part]!;
  // Panels also report half degrees.
  if (part === 'settingTemperature') return { settingTemperature: Math.min(Math.max(before + by, steps[0]), steps.at(-1)!) };
  const index = steps.indexOf(before);
  const value = index < 0 ? before : (steps.length === 2 ? steps[1 - index] : steps[index + by]) ?? before;
  return part === 'mode' ? { mode: value, onOff: value !== MODE_OFF } : { [part]: value };
}

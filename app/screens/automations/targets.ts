import { AirSystemConsts, windSpeeds, type Codes } from '../../cloud/AirSystemConsts';
import { AirUtil, MODE_OFF, panelMode, panelModes } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import { traitsOf } from '../../core/deviceKinds';
import { readHome } from '../../core/homeDocuments';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnit, SceneRecord } from '../../core/types/cloud';
import type { AdvancedSceneAction } from '../../core/types/gateway';
import type { HomeAirDevice } from '../../core/types/home';
import type { AirUnitView } from '../../core/types/mesh';
import { panelUnitName } from '../../home/climate/associatedUnits';
import { loadHome } from '../../home/data/loadHome';
import { ServerUtil } from '../../home/data/ServerUtil';
import { BleUtil } from '../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { airUnitView } from '../../mesh/devices/unitViews';
import { gatewayUnit, type AirTarget } from '../choice/AirUnits';
import { groupTarget, keyOf, recordedUnit, sharedPlaces, type RoomOrGroup, type Target } from '../choice/targets';

/** A target of a timer with its values, as passed between the automations list, its editor and the pickers. */
export type TimerTarget = Target | AirTarget;

/** The home's records that a timer can name. */
export interface HomeLists {
  scenes: readonly SceneRecord[];
  units: readonly Omit<DeviceUnit, 'attr' | 'sort' | 'quick' | 'visible'>[];
  groups: readonly RoomOrGroup[];
  airSystems: readonly HomeAirDevice[];
}

/** For guests, names only come from the mesh and the share code. */
const sharedLists = (): HomeLists => ({
  scenes: AppGlobals.VISITER_SCENES,
  units: AppGlobals.ALL_DEVICES_UNITS.map(({ controlId: bdAddr, index: unit, apperanceType: appearanceType, name, group, pid, cid, appId }) => ({ bdAddr, unit, appearanceType, name, group, pid, cid, appId })),
  groups: sharedPlaces(),
  airSystems: [],
});

/** The lists that are stored on the phone. */
export const storedLists = (): HomeLists => (isVisitor() ? sharedLists() : {
  scenes: readHome('homeScene')?.scenes ?? [],
  units: readHome('homeDeviceUnitGroups')?.deviceUnits ?? [],
  groups: readHome('homeGroup')?.groups ?? [],
  airSystems: readHome('homeAirSystemDevices')?.airSystems ?? [],
});

/** Asks the server for those that the phone lacks. */
export async function loadLists(): Promise<HomeLists> {
  await Promise.all([
    readHome('homeScene') ?? loadHome('homeScene'),
    readHome('homeGroup') ?? loadHome('homeGroup'),
    readHome('homeDeviceUnitGroups') ?? ServerUtil.loadHomeUnits(),
    readHome('homeAirSystemDevices') ?? ServerUtil.loadHomeAirSystems(),
  ]);
  return storedLists();
}

const { ACTION_TCMESH, ACTION_TCMESHS, ACTION_AIR_CONDITION, ACTION_AIR_CONDITION_SYSTEM2, IRACC_SYSTEM1, IRACC_SYSTEM2 } = AirSystemConsts;
const { TYPE_AC, TYPE_FH, TYPE_FA, TYPE_AC_ONOFF, TYPE_AC_MODE, TYPE_AC_SPEED, TYPE_AC_TEMPERATURE, TYPE_FH_ONOFF, TYPE_FH_TEMPERATURE, TYPE_FA_ONOFF, TYPE_FA_SPEED } = AirUtil;
const { LIGHT_TYPE, SENSOR_TYPE, AIR_HVAC_TYPE, SYSTEM_AIR, SYSTEM_ORVANE } = AppGlobals;

type Settings = Pick<AdvancedSceneAction, 'type' | 'target' | 'action' | 'parameter'>;

// lamps, curtains and sensors

const isControlled = ({ appearanceType }: Pick<DeviceUnit, 'appearanceType'>) => !!traitsOf(appearanceType).isControlled;

const addressOf = (target: string) => BleUtil.str2BtAddr(target.slice(0, 12)) ?? '';

/** The target is an address, followed by the unit as a bit mask. */
function unitTarget({ target }: Settings, { units }: HomeLists): Target {
  const bdAddr = addressOf(target);
  const mask = Number(target.slice(15));
  const unit = Math.max(0, 31 - Math.clz32(mask & -mask));
  const record = units.find(one => one.bdAddr === bdAddr && one.unit === unit && (isControlled(one) || one.appearanceType === SENSOR_TYPE));
  return recordedUnit(record ?? { bdAddr, unit, name: bdAddr, appearanceType: '', pid: 0, cid: 0, appId: 0 });
}

function placeTarget({ target }: Settings, { units, groups }: HomeLists): Target {
  const groupId = Number(target);
  const place = groups.find(group => group.groupId === groupId) ?? { groupId, name: MessageCatalog.t('group') + target, sort: 0 };
  return groupTarget(place, units.filter(unit => isControlled(unit) && unit.group?.includes(groupId)).map(recordedUnit));
}

/** A timer and a dynamic scene keep only the hue of a colour. */
export const FULL_SATURATION = 65535;

const percent = (level: number) => `${BleUtil.qxLevel2Percent(level)}%`;

/** The target's values, also as text. What it can do follows from the action, as the home may have no record of it. */
function lampValues({ action, parameter: [first, second] }: Settings, kind: string): Partial<Target> & { controlInfo: string } {
  const { t } = MessageCatalog;
  const uncoloured = { temperature: -1, hue: -1 };
  const dimmed = { onOff: first > 0, level: BleUtil.qxLevel2Percent(first), ...uncoloured };
  const levelText = t('level') + percent(first);
  switch (action) {
    case 'level': return { ...dimmed, isLevel: true, controlInfo: kind === LIGHT_TYPE ? levelText : t('status') + percent(first) };
    case 'ctl': return { ...dimmed, isCtl: true, temperature: second, hue: -1, controlInfo: `${levelText},${t('temperature')}${percent(second)}` };
    case 'hsl': return { ...dimmed, isHsl: true, temperature: -1, hue: second, saturation: FULL_SATURATION, controlInfo: `${levelText},RGB` };
    default: return { onOff: first === 1, level: 0, ...uncoloured, controlInfo: t(first === 1 ? 'on' : 'off') };
  }
}

function lampSettings({ isGroup, controlId, index, onOff, level, temperature, hue, isHsl, isCtl, isLevel }: Target, isOnlySwitched: boolean): Settings {
  const rawLevel = BleUtil.qxPercent2Level(level);
  // -1 means that no white or colour was chosen: the lamp keeps its own.
  const isGiven = (tone: number) => (isHsl || isCtl) && tone >= 0;
  const [action, ...parameter]: [string, ...number[]] = isOnlySwitched || !(isHsl || isCtl || isLevel) ? ['onoff', Number(onOff)]
    : isGiven(temperature) ? ['ctl', rawLevel, temperature, 0]
    : isGiven(hue) ? ['hsl', rawLevel, hue, FULL_SATURATION]
    : ['level', rawLevel];
  return { type: isGroup ? 'group' : 'single', target: isGroup ? String(controlId) : `${BleUtil.btAddr2Str(controlId)}000${2 ** index}`, action, parameter };
}

// climate

type Climate = Pick<AirTarget, 'onOff' | 'mode' | 'settingTemperature' | 'windSpeed'>;

export const CLIMATE_OFF: Climate = { onOff: false, mode: MODE_OFF, settingTemperature: 16, windSpeed: 1 };

/** The product whose panels have numbered units behind them. */
const iraccPanel = { pid: 211, cid: 32771 };

/** The target is the panel's address; IRACC panels append the unit's number. For others, the first item selects one of three systems. */
function panelTarget({ target, action, parameter: [item] }: Settings, { units }: HomeLists): AirUnitView {
  const isIracc = action === ACTION_TCMESHS;
  const airType = item === TYPE_FH_ONOFF ? TYPE_FH : item === TYPE_FA_ONOFF ? TYPE_FA : TYPE_AC;
  const index = isIracc ? parseInt(target.slice(14), 16) : airType - 1;
  const controlId = addressOf(target);
  const records = units.filter(({ bdAddr, appearanceType }) => bdAddr === controlId && appearanceType === AIR_HVAC_TYPE);
  const record = records.find(({ unit }) => unit === index);
  const { group = [], pid = 0, cid = 0, appId = 0 } = { ...record, ...(isIracc && iraccPanel) };
  const name = panelUnitName(records, index, isIracc) ?? controlId;
  return airUnitView({ controlId, pid, cid, appId, version: '', bright: 0, motionOnOff: false }, { name, group, index, airIndex: index, airType });
}

/** The parameters are pairs of an item and its value: the on/off state first, then the other settings. */
function panelClimate({ parameter: [item, isOn, ...rest] }: Settings): Climate {
  if (!isOn) return CLIMATE_OFF;
  const climate = { ...CLIMATE_OFF, onOff: true };
  if (item === TYPE_FH_ONOFF) climate.mode = 1;
  if (item === TYPE_FA_ONOFF) climate.mode = 0;
  for (let index = 0; index < rest.length; index += 2) {
    const value = rest[index + 1];
    switch (rest[index]) {
      case TYPE_AC_MODE: climate.mode = panelModes[value] ?? value; break;
      case TYPE_AC_SPEED:
      case TYPE_FA_SPEED: climate.windSpeed = value; break;
      case TYPE_AC_TEMPERATURE:
      case TYPE_FH_TEMPERATURE: climate.settingTemperature = Math.trunc(value / 10); break;
    }
  }
  return climate;
}

function panelSettings({ controlId, index, pid, cid, airType, onOff, mode, settingTemperature, windSpeed }: AirUnitView): Settings {
  const isIracc = DeviceFunctionByPidCidUtil.isAirIracc(pid, cid);
  const [item, ...rest] = airType === TYPE_FH ? [TYPE_FH_ONOFF, TYPE_FH_TEMPERATURE, 10 * settingTemperature]
    : airType === TYPE_FA ? [TYPE_FA_ONOFF, TYPE_FA_SPEED, windSpeed]
    : [TYPE_AC_ONOFF, TYPE_AC_MODE, panelMode(mode), TYPE_AC_TEMPERATURE, 10 * settingTemperature, TYPE_AC_SPEED, windSpeed];
  return {
    type: 'single', target: BleUtil.btAddr2Str(controlId) + (isIracc ? `80${BleUtil.tenTo16(index)}` : '0001'),
    action: isIracc ? ACTION_TCMESHS : ACTION_TCMESH, parameter: onOff ? [item, 1, ...rest] : [item, 0],
  };
}

type GatewayUnit = ReturnType<typeof gatewayUnit>;

/** A unit behind an air gateway. Second-generation units are stored under their gateway's name. */
function airTarget({ type, target, action }: Settings, { airSystems }: HomeLists): GatewayUnit {
  const isSecond = action === ACTION_AIR_CONDITION_SYSTEM2;
  const unknown = gatewayUnit({
    uid: '', index: Number(target), name: target, systemType: type === 'ovd8' ? SYSTEM_ORVANE : SYSTEM_AIR, groupId: 0,
    ...(isSecond ? { versionType: IRACC_SYSTEM2, airSystemName: type } : { versionType: IRACC_SYSTEM1 }),
  });
  return airSystems.map(gatewayUnit).find(unit => keyOf(unit) === keyOf(unknown)) ?? unknown;
}

const airSettings = ({ versionType, airSystemName, airType, controlId, onOff, mode, settingTemperature, windSpeed }: GatewayUnit, isOnlySwitched: boolean): Settings => ({
  ...(versionType === IRACC_SYSTEM2 ? { type: airSystemName, action: ACTION_AIR_CONDITION_SYSTEM2 } : { type: airType, action: ACTION_AIR_CONDITION }),
  target: String(controlId), parameter: [Number(onOff), ...(isOnlySwitched ? [-1, -1, -1] : [mode, Math.trunc(settingTemperature), windSpeed])],
});

const nameOf = (key: Codes[number]) => (key ? MessageCatalog.t(key) : '');

function climateText({ onOff, mode, settingTemperature, windSpeed }: Climate, speeds: Codes): string {
  const { t } = MessageCatalog;
  const modeText = `${t('mode')}:${nameOf(AirSystemConsts.MODE[mode])}`;
  return onOff ? `${modeText} ${t('air_temperature')}:${settingTemperature}℃ ${t('wind_speed')}:${nameOf(speeds[windSpeed])}` : modeText;
}

/** "Cooling 26℃ Medium" */
export function shortClimateText({ onOff, mode, settingTemperature, windSpeed, airType }: AirTarget): string {
  const modeText = nameOf(AirSystemConsts.MODE[mode]);
  return onOff ? `${modeText} ${settingTemperature}℃ ${nameOf(windSpeeds(airType)[windSpeed])}` : modeText;
}

// conversion in both directions

/** The target and the values of a timer's action. */
export function timerTarget(action: Settings, lists: HomeLists): TimerTarget & { controlInfo: string } {
  const withClimate = <Unit extends AirTarget>(unit: Unit, climate: Climate) => ({ ...unit, ...climate, controlInfo: climateText(climate, windSpeeds(unit.airType)) });
  const [isOn, mode, settingTemperature, windSpeed] = action.parameter;
  switch (action.action) {
    case ACTION_TCMESH:
    case ACTION_TCMESHS: return withClimate(panelTarget(action, lists), panelClimate(action));
    case ACTION_AIR_CONDITION:
    case ACTION_AIR_CONDITION_SYSTEM2: return withClimate(airTarget(action, lists), isOn ? { onOff: true, mode, settingTemperature, windSpeed } : CLIMATE_OFF);
    default: {
      const target = action.type === 'group' ? placeTarget(action, lists) : unitTarget(action, lists);
      return { ...target, ...lampValues(action, target.apperanceType) } as Target & { controlInfo: string };
    }
  }
}

const settingsOf = (target: TimerTarget, isOnlySwitched: boolean): Settings =>
  'versionType' in target ? airSettings(target, isOnlySwitched) : 'airTypeData' in target ? panelSettings(target) : lampSettings(target, isOnlySwitched);

/** The action that the gateway stores. Targets that are off get no other values, nor do lamps at level 0, which return to their own. */
export const timerAction = (target: TimerTarget): AdvancedSceneAction => ({ time: 0, ...settingsOf(target, !target.onOff || ('level' in target && !target.level)), transitionTime: 0 });

/** Like `timerAction`, for dynamic scenes. Targets that are off keep their values: lamps fade out, air units remember their settings. */
export const sceneAction = (target: TimerTarget, time: number, transitionTime: number): AdvancedSceneAction => ({ time, ...settingsOf(target, false), transitionTime });

import { block, frame, list } from '../../../app/core/frame';
import {
  type AirItem, airItems, airItemSet, airItemTypes as Types, airStatus, airStatusGet, indoorSetting, indoorUnitChanged, indoorUnits, indoorUnitSet,
  indoorUnitsGet, indoorUnitsSet, EVERY_INDOOR_UNIT, IS_ON, KEEPS_HALF, KEEPS_TEMPERATURE, panelBindings, POWER_COUNTS,
} from '../../../app/mesh/frames/airPanels';
import { VENDOROP_TC, vendorOpcode } from '../../../app/mesh/frames/operations';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import type { Device } from '../Device';
import type { Unit } from '../Unit';

type Climate = Record<number, number>;

const COOLING = 0;
const airConditioner: Climate = {
  [Types.TYPE_AC_ONOFF]: 0, [Types.TYPE_AC_MODE]: COOLING, [Types.TYPE_AC_SPEED]: 2, [Types.TYPE_AC_TEMPERATURE]: 240, [Types.TYPE_ENV_TEMP]: 225,
};
/** A panel for all three air types. */
const freshPanel: Climate = {
  [Types.TYPE_WORK_MODE]: 0x0700, ...airConditioner,
  [Types.TYPE_FH_ONOFF]: 0, [Types.TYPE_FH_TEMPERATURE]: 210, [Types.TYPE_FA_ONOFF]: 0, [Types.TYPE_FA_SPEED]: 1,
  [Types.TYPE_COMP_TEMP]: 0, [Types.TYPE_BG_DURATION]: 30, [Types.TYPE_BG_LIGHTNESS]: 60 << 8, [Types.TYPE_LOCK]: 0, [Types.TYPE_MOTION]: 1,
};
const INDOOR_UNITS = 4;
/** Either index stands for all indoor units; scenes and timers use the second one. */
const EVERY_UNIT: readonly number[] = [EVERY_INDOOR_UNIT, 255];

const climateOf = ({ state }: Device): Climate => (state.settings.climate ??= { ...freshPanel }) as Climate;
const indoorOf = ({ state }: Device): Climate[] =>
  (state.settings.indoorUnits ??= Array.from({ length: INDOOR_UNITS }, () => ({ ...airConditioner }))) as Climate[];

const itemsOf = (climate: Climate): AirItem[] => Object.entries(climate).map(([type, value]) => ({ type: Number(type), value }));

const statusOf = (device: Device): number[] => airStatus.make({ items: itemsOf(climateOf(device)) });

const indexesOf = (device: Device, index: number): number[] => (EVERY_UNIT.includes(index) ? [...indoorOf(device).keys()] : [index]);

function takeIndoor(device: Device, index: number, items: readonly AirItem[]): void {
  const climate = indoorOf(device)[index];
  if (!climate) return;
  for (const { type, value } of items) climate[type] = value;
  device.answerVendor(vendorOpcode(VENDOROP_TC), indoorUnitChanged.make({ unused: [], items: [{ type: Types.TYPE_INDEX, value: index }, ...itemsOf(climate)] }));
}

type IndoorSetting = NonNullable<ReturnType<typeof indoorUnitsSet.read>>;

function takeSetting(device: Device, { airIndex, temperature, modeAndSpeed }: IndoorSetting): void {
  const [degrees, mode, windSpeed] = [temperature & KEEPS_TEMPERATURE, modeAndSpeed & 15, modeAndSpeed >> 4];
  const isOff = (temperature & POWER_COUNTS) !== 0 && !(temperature & IS_ON);
  const items: AirItem[] = [];
  if (temperature & POWER_COUNTS) items.push({ type: Types.TYPE_AC_ONOFF, value: isOff ? 0 : 1 });
  if (degrees !== KEEPS_TEMPERATURE) items.push({ type: Types.TYPE_AC_TEMPERATURE, value: 10 * degrees });
  if (mode !== KEEPS_HALF && !isOff) items.push({ type: Types.TYPE_AC_MODE, value: mode });
  if (windSpeed !== KEEPS_HALF && !isOff) items.push({ type: Types.TYPE_AC_SPEED, value: windSpeed });
  for (const index of indexesOf(device, airIndex)) takeIndoor(device, index, items);
}

const hasIndoorUnits = ({ state }: Device): boolean => state.special === 'indoorUnits';

export const panelScene = frame([], { items: airItems });
export const gatewayScene = frame([], { settings: list(block(indoorSetting)) });

function takeItems(device: Device, items: readonly AirItem[]): void {
  for (const { type, value } of items) climateOf(device)[type] = value;
  device.answerVendor(vendorOpcode(VENDOROP_TC), statusOf(device));
}

/** Applies the panel's part of a scene. */
export function bringClimate({ device }: Unit, parameter: readonly number[]): void {
  if (hasIndoorUnits(device)) for (const setting of gatewayScene.read(parameter)?.settings ?? []) takeSetting(device, setting);
  else takeItems(device, panelScene.read(parameter)?.items ?? []);
}

/** Simulates a change at the panel itself, or with the remote control of an indoor unit. */
export function changeClimate(device: Device, { airIndex = 0, ...item }: AirItem & { airIndex?: number }): void {
  if (hasIndoorUnits(device)) takeIndoor(device, airIndex, [item]);
  else takeItems(device, [item]);
}

const controlled: Behaviour = { vendor: { [VENDOROP_TC]: [keeps('bindings', panelBindings, { bindings: [] })] } };

/** Controls an air conditioner, floor heating and fresh air. */
export const airPanel: Behaviour = together(controlled, {
  vendor: {
    [VENDOROP_TC]: [
      (device, data) => (data[0] === airStatusGet()[0] ? statusOf(device) : undefined),
      (device, data) => {
        const item = airItemSet.read(data);
        if (item) takeItems(device, [item]);
        return item && [];
      },
    ],
  },
});

/** Controls the indoor units of an air system. */
export const airGateway: Behaviour = together(controlled, {
  vendor: {
    [VENDOROP_TC]: [
      (device, data) => (data[0] !== indoorUnitsGet()[0] ? undefined : indoorUnits.make({
        units: indoorOf(device).map((climate, index) => ({
          index, onOff: climate[Types.TYPE_AC_ONOFF], mode: climate[Types.TYPE_AC_MODE], windSpeed: climate[Types.TYPE_AC_SPEED],
          settingTemperature: climate[Types.TYPE_AC_TEMPERATURE], environmentTemperature: climate[Types.TYPE_ENV_TEMP],
        })),
      })),
      (device, data) => {
        const reported = indoorUnitSet.read(data);
        if (reported) for (const index of indexesOf(device, reported.index)) takeIndoor(device, index, [{ type: reported.type, value: reported.value }]);
        return reported && [];
      },
      (device, data) => {
        const setting = indoorUnitsSet.read(data);
        if (setting) takeSetting(device, setting);
        return setting && [];
      },
    ],
  },
});

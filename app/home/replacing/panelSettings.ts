import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceButtonRecord, DeviceUnit } from '../../core/types/cloud';
import { setLumenoW9BgLevel, setSwitchBgLedTime } from '../../mesh/control/panels';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { buttonNames } from '../adding/buttonNames';
import { buttonAt, targetsOf } from '../configuration/buttonRecord';
import { updateDeviceName } from '../configuration/configurationDevices';
import { sendButtonSetting } from '../configuration/configurationButtons';
import { loadHomeUnits } from '../data/ServerUtil/unitGroups';
import { isLoad, isPanelItself } from '../panels/panelParts';
import { Steps } from '../data/Steps';
import { createUnit, defaultAttributes, LAST_PLACE } from '../sync/newUnits';
import { addMissingButtons, ofReply } from '../sync/registerUnit';
import { arePlaced, membership, productOf, readOldDevice, scenes, sensorLinks, type OldSettings } from './oldSettings';
import type { Replacement } from './Replacement';
import { builtInSensor } from './sensorSettings';

/** Firmware with four loads, whatever the catalogue says of the product. */
const WITH_FOUR_LOADS: readonly (number | undefined)[] = [61937, 16492];

const NEW_LOAD = 1000;

interface Product {
  pid: number;
  cid: number;
}

/** Unit number of a panel's own record, which comes after its loads. */
function ownUnit({ pid, cid, appId, units }: Replacement['found']): number {
  if (WITH_FOUR_LOADS.includes(appId)) return 4;
  if (DeviceFunctionByPidCidUtil.isSwitchNoWithLoad(pid, cid)) return 0;
  return units || DeviceFunctionByPidCidUtil.getSwitchLoadNum(pid, cid) - 1;
}

/** Writes what the panel's keys do, from the home's records. */
function keys(btAddr: string, { pid, cid }: Product, records: readonly DeviceButtonRecord[]): (() => void)[] {
  return records.flatMap(({ index, cmds }) => {
    const button = buttonAt(index, pid, cid);
    return button === undefined ? [] : cmds.filter(({ dests }) => dests.length).map(({ function: func, dests }) => {
      const [{ destType, sceneId = 0, notAuto }] = dests;
      const isScene = destType === 'scene';
      const para = isScene ? sceneId : dests.at(-1)!.percent;
      return () => sendButtonSetting(btAddr, targetsOf(dests), button, func, para, !isScene || !notAuto);
    });
  });
}

function ownSettings(btAddr: string, { pid, cid }: Product, { name, attr }: DeviceUnit): (() => void)[] {
  const { isBackgroundBrightness, isTimeSetAndBackgroundBrightness, isLumenoRuvEriz } = DeviceFunctionByPidCidUtil;
  const { bgLevel, bgStartHour = 0, bgStartMinute = 0, bgEndHour = 0, bgEndMinute = 0 } = attr?.panel ?? {};
  const hasHours = isTimeSetAndBackgroundBrightness(pid, cid) && !isLumenoRuvEriz(pid, cid);
  return [
    // 0 means that nobody has saved the brightness: a new panel then keeps its own.
    ...(bgLevel && isBackgroundBrightness(pid, cid) ? [() => setLumenoW9BgLevel(btAddr, bgLevel)] : []),
    ...(attr?.panel && hasHours ? [() => setSwitchBgLedTime(btAddr, bgStartHour, bgStartMinute, bgEndHour, bgEndMinute)] : []),
    () => updateDeviceName(btAddr, name),
  ];
}

type OwnRecord = Parameters<typeof membership>[0];

/**
 * If the number of loads differs, the panel's own record moves to another unit number, and the old one is deleted last.
 * `others`: unit numbers of loads and sensors.
 */
async function moveOwnRecord({ btAddr, unit, record, groups }: Omit<OwnRecord, 'pid' | 'cid'>, others: readonly number[], index: number): Promise<boolean> {
  if (index === unit) return true;
  const steps = new Steps();
  const remove = (gone: readonly number[]) => steps.needed(DeviceUnitService.deleteDeviceUnits({ deviceUnits: gone.map(unit => ({ bdAddr: btAddr, unit })) }));
  /** A refusal is no error: the record exists if the new panel has been listed meanwhile. */
  const make = async (made: DeviceUnit) => steps.accepted(ofReply(await createUnit(made)) !== 'silent');
  return steps.attempt(async () => {
    const surplus = others.filter(other => other >= index);
    if (surplus.length) await remove(surplus);
    await make({ ...record, unit: index, sort: LAST_PLACE, visible: true, quick: false });
    await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, index, { name: record.name, attr: record.attr }));
    await steps.needed(DeviceUnitService.updateDeviceUnitGroups(btAddr, index, [...groups]));
    await remove([unit]);
    for (let load = unit; load < index; load++) {
      await make({ ...record, unit: load, appearanceType: AppGlobals.LIGHT_TYPE, sort: NEW_LOAD, visible: false, quick: false, attr: defaultAttributes(AppGlobals.LIGHT_TYPE) });
    }
    await steps.needed(DeviceUtil.updateDevice(btAddr, { units: index || 1 }));
    await loadHomeUnits();
  });
}

/** What the home knows of a wall panel, for another that may have more loads or fewer. */
export async function readPanelSettings(btAddr: string, found: Replacement['found']): Promise<OldSettings> {
  const [old, buttons] = await Promise.all([readOldDevice(btAddr), DeviceButtonService.getDeviceButtonList(btAddr, AppGlobals.UUID)]);
  if (old.error !== undefined) return old;
  const itself = old.units.find(({ record }) => isPanelItself(record));
  if (!itself || (buttons.error && buttons.failure)) return { error: buttons.error || '' };
  const { units, records } = old;
  const loads = units.filter(({ record }) => isLoad(record));
  const sensors = units.filter(({ record }) => record.appearanceType === AppGlobals.SENSOR_TYPE);
  // The mesh doesn't list the sensors of a panel that is a switch. A new panel that can also be a sensor has the same ones.
  const keepsPlace = sensors.length > 0 && DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(found.pid, found.cid);
  const place = () => (keepsPlace ? itself.unit : ownUnit(found));
  const isKept = (unit: number) => unit < place();
  const hasOwnRooms = DeviceFunctionByPidCidUtil.isSwitchNoWithLoad(found.pid, found.cid);
  const { product, convert } = productOf(found, itself.record);
  const placed = () => [...loads.filter(({ unit }) => isKept(unit)), ...(hasOwnRooms ? [itself] : [])];
  return {
    writes: [
      ...convert,
      // How many loads the new panel has is known only when it is linked to.
      ...loads.flatMap(unit => [membership, scenes, sensorLinks]
        .flatMap(setting => setting({ ...unit, ...product }, records))
        .map(write => () => void (isKept(unit.unit) && write()))),
      ...sensors.flatMap(unit => builtInSensor({ ...unit, ...product }, records)),
      ...(hasOwnRooms ? membership({ ...itself, ...product }, records) : []),
      ...ownSettings(btAddr, product, itself.record),
      ...keys(btAddr, product, buttons.deviceButtons ?? []),
    ],
    isPlaced: device => arePlaced(placed(), device),
    settle: async () => (await Promise.all([
      moveOwnRecord(itself, units.filter(unit => unit !== itself).map(({ unit }) => unit), place()),
      // It may have more keys than the old one.
      addMissingButtons(btAddr, buttonNames(product.pid, product.cid), buttons.deviceButtons ?? []),
    ])).every(isDone => isDone),
  };
}

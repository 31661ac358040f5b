import { addAirScene } from '../../commands/airScene';
import { AirUtil } from '../../commands/AirUtil';
import { KorrantUtil } from '../../commands/KorrantUtil';
import { AppGlobals } from '../../core/AppGlobals';
import type { SceneItem } from '../../core/types/cloud';
import { BleUtil } from '../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsNow } from '../../mesh/devices/units';
import { isOnBluetooth } from '../../mesh/road/road';
import { airItemOf, airSettings, hasSlats, isAirRow, itemOf, SLATS, type SceneGroupRow, type SceneRow, type SceneUnitRow } from './sceneRows';
import { sceneAddWithParameter } from './sceneStoring';
import { FIRST_MODE, FIRST_RHYTHM, storeRhythm } from './storeShownScene';

/** Second unit of a sensor that comes with loads. */
const LOAD = 1;
const unlit = { isHsl: false, isCtl: false, isLevel: false, hue: 0, level: 0, temperature: 0 };

type Values = Pick<SceneUnitRow, 'pid' | 'cid' | 'isHsl' | 'isCtl' | 'isLevel' | 'hue' | 'saturation' | 'level' | 'temperature' | 'onOff' | 'transitionTime' | 'delayTime'>;

function storeValues(sceneId: number, btAddr: string, unit: number, values: Values, isGroup = false): void {
  const { pid, cid, isHsl, isCtl, isLevel, hue, saturation, level, temperature, onOff, transitionTime, delayTime } = values;
  sceneAddWithParameter(btAddr, unit, pid, cid, sceneId, isHsl, isCtl, isLevel, hue, level, temperature, onOff, transitionTime, delayTime, isGroup, saturation);
}

function storeGroup(sceneId: number, row: SceneGroupRow): void {
  const { controlId, transitionTime, delayTime } = row;
  const rhythm = BleUtil.rhythmStringToValue(row.rhythmType);
  if (rhythm >= FIRST_MODE && rhythm < FIRST_RHYTHM) return KorrantUtil.sceneAddModeKorrant(true, '', 0, controlId, rhythm, sceneId, transitionTime, delayTime);
  for (const member of unitsNow().group(controlId)) {
    if (rhythm < FIRST_MODE) storeValues(sceneId, member.controlId, member.index, { ...row, pid: member.pid, cid: member.cid }, true);
    else storeRhythm(sceneId, member, row, AppGlobals.ACK_TYPE_NONE);
  }
}

function storeUnit(sceneId: number, row: SceneUnitRow): void {
  const { controlId, index, pid, cid, transitionTime, delayTime } = row;
  const rhythm = BleUtil.rhythmStringToValue(row.rhythmType);
  if (row.apperanceType === AppGlobals.SENSOR_TYPE) {
    storeValues(sceneId, controlId, DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid) ? LOAD : 0, { ...row, ...unlit });
  } else if (rhythm < FIRST_MODE) {
    storeValues(sceneId, controlId, index, row);
  } else if (rhythm < FIRST_RHYTHM) {
    KorrantUtil.sceneAddModeKorrant(false, controlId, index, 0, rhythm, sceneId, transitionTime, delayTime);
  } else {
    storeRhythm(sceneId, row, row, AppGlobals.ACK_TYPE_NONE);
  }
  for (const slats of slatsOf(row)) storeValues(sceneId, controlId, SLATS, slats);
}

/** Without an angle the scene leaves them as they are. */
const slatsOf = (row: SceneUnitRow): SceneUnitRow[] => (hasSlats(row) && row.angle !== undefined ? [{ ...row, level: row.angle, rhythmType: '' }] : []);

/** Such a part has no offset of its colour temperature. */
const withoutOffset = ({ deltaUV: _, ...item }: SceneItem): SceneItem => item;

/** Every member keeps under the scene's number what was set for it, and stays as it is. Nobody confirms that. Answers the items. */
export function storeSetScene(sceneId: number, rows: readonly SceneRow[]): SceneItem[] {
  if (isOnBluetooth()) AppGlobals.IS_CONTROL_BTADDR = false;
  try {
    // A unit keeps what it was told last, and its own part goes before its group's.
    for (const row of rows) if (!isAirRow(row) && row.isGroup) storeGroup(sceneId, row);
    const items = rows.flatMap(row => {
      if (isAirRow(row)) return [airItemOf(row)];
      if (!row.isGroup) storeUnit(sceneId, row);
      return [itemOf(row), ...(row.isGroup ? [] : slatsOf(row).map(slats => itemOf(slats, undefined, SLATS)))];
    });
    for (const [btAddr, units] of airSettings(rows)) addAirScene(btAddr, sceneId, units);
    AirUtil.changeSceneRoom();
    return items.map(withoutOffset);
  } finally {
    AppGlobals.IS_CONTROL_BTADDR = true;
  }
}

import { SensorModeConst } from '../../commands/SensorModeConst';
import { askLinks } from '../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { SceneOrGroupId, UnfinishedRecord } from '../../core/types/home';
import type { ButtonSetting, ButtonTargetItem, SensorTarget } from '../../core/types/vendor';
import { unitsNow } from '../../mesh/devices/units';
import { cachedCloudUnits } from '../data/cloudUnits';
import { cleanUpKeys } from '../deletions/cleanUp';
import { pendingDeletions } from '../deletions/pendingDeletions';
import { askKey } from '../replies/askKey';
import { buttonAt } from './buttonRecord';
import { finishRecord, giveUp, isOpen, openRecords } from './unfinishedRecords';

/** Saves records of keys and sensors that the server has not accepted yet, unless another phone has changed the key or sensor meanwhile. */

const { BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_KEY_ACTION, SCENE_TYPE } = AppGlobals;
const { SENSOR_MODE_EXIT_SERVER, SENSOR_MODE_NO_ONE_SERVER } = SensorModeConst;
/** Scenes that are stored in devices have lower ids, those of the gateway higher ones. */
const SCENES_END = 256;

type Target = SceneOrGroupId & { bdAddr?: string };

const nameOf = ({ sceneId, groupId, bdAddr }: Target): string => (sceneId !== undefined ? `scene ${sceneId}` : groupId !== undefined ? `group ${groupId}` : bdAddr ?? '');
const namesOf = (targets: readonly Target[]): string => [...new Set(targets.map(nameOf))].sort().join();

function recorded(record: UnfinishedRecord): Target[] {
  if ('index' in record) {
    return (record.button.cmds ?? []).flatMap(({ dests }) => dests).map(({ destType, sceneId, groupId, bdAddr }) => (
      destType === 'scene' ? { sceneId: Number(sceneId) } : destType === 'group' ? { groupId: Number(groupId) } : { bdAddr }
    ));
  }
  return record.actions.map(({ destType, destScene, destGroup, destBdAddr }) => (
    destType === 'scene' ? { sceneId: Number(destScene) } : destType === 'group' ? { groupId: Number(destGroup) } : { bdAddr: destBdAddr }
  ));
}

const toTarget = (target: ButtonTargetItem | SensorTarget): Target => {
  if ('sceneId' in target) return { sceneId: target.sceneId };
  const { controlId, isGroup, apperanceType } = target;
  return apperanceType === SCENE_TYPE ? { sceneId: Number(controlId) } : isGroup ? { groupId: Number(controlId) } : { bdAddr: String(controlId) };
};

function targetsOf({ func, scene, controlData = [] }: ButtonSetting): Target[] | undefined {
  if (!func || func === BTN_FUNC_KEY_ACTION) return undefined;
  return func === BTN_FUNC_SCENE || func === BTN_FUNC_SCENE_TOGGLE ? [{ sceneId: scene }] : controlData.map(toTarget);
}

/** The targets that the device itself controls now; undefined if it doesn't answer. */
async function askPresent(home: string, record: UnfinishedRecord): Promise<Target[] | undefined> {
  const { bdAddr } = record;
  const device = unitsNow().device(bdAddr);
  // The device still has targets to delete, which its record no longer contains.
  if (!device || pendingDeletions.read(home).some(one => one.bdAddr === bdAddr && one.button !== undefined)) return undefined;
  if ('index' in record) {
    const { pid, cid } = device;
    const key = record.button.cmds && buttonAt(record.index, pid, cid);
    const setting = key === undefined ? undefined : await askKey(bdAddr, pid, key);
    return setting && targetsOf(setting);
  }
  // In the other modes the sensor has slots. If it is linked to a scene, it reports no targets.
  if (record.sensorMode !== SENSOR_MODE_EXIT_SERVER && record.sensorMode !== SENSOR_MODE_NO_ONE_SERVER) return undefined;
  const links = await askLinks(bdAddr, 0);
  return links?.controlData.length ? links.controlData.map(toTarget) : undefined;
}

/** The targets that no longer exist in the home. */
function gone(targets: readonly Target[]): SceneOrGroupId[] {
  const scenes = readHome('homeScene')?.scenes.map(({ sceneId }) => Number(sceneId));
  const groups = readHome('homeGroup')?.groups.map(({ groupId }) => Number(groupId));
  return targets.filter(({ sceneId, groupId }) => (
    sceneId !== undefined ? sceneId < SCENES_END && scenes?.includes(sceneId) === false : groupId !== undefined && groups?.includes(groupId) === false
  ));
}

const underWay = new Set<string>();

async function finish(home: string, record: UnfinishedRecord): Promise<void> {
  const present = await askPresent(home, record);
  // The user may have changed it meanwhile.
  if (AppGlobals.UUID !== home || !isOpen(home, record)) return;
  const targets = recorded(record);
  if (present && namesOf(present) !== namesOf(targets)) return giveUp(home, record);
  await finishRecord(home, record);
  // Whoever deleted these targets could not know of this record.
  const numbers = gone(targets);
  if (numbers.length && AppGlobals.UUID === home && !isOpen(home, record)) await cleanUpKeys(numbers);
}

/** Call this when the mesh reports its devices, as after each start. Records of devices that have left the home are dropped. */
export function finishRecords(): void {
  const home = AppGlobals.UUID;
  const known = cachedCloudUnits()?.ofDevice;
  if (!home || !known) return;
  for (const record of openRecords(home)) {
    const key = `${home} ${JSON.stringify(record)}`;
    if (!known.has(record.bdAddr)) giveUp(home, record);
    else if (!underWay.has(key)) {
      underWay.add(key);
      void finish(home, record).finally(() => underWay.delete(key));
    }
  }
}

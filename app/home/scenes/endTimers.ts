import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { firstAnswer, MORE } from '../../mesh/control/ask';
import { askSceneTimers, confirmMeshSlot, MeshTimerUtil, type SceneTimer } from '../../mesh/day/MeshTimerUtil';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshSlots } from './MeshSlots';

/** After the last report, wait this long for further devices. */
const QUIET_MS = 2000;
const TIMES = 3;

const isMusicLamp = ({ pid, cid }: Pick<DeviceUnitRecord, 'pid' | 'cid'>): boolean => DeviceFunctionByPidCidUtil.isWelmora(pid, cid);

/** All devices store these timers, so only one is asked: the music lamp on whose page the timer was created, if it has power. */
function witness(): string | undefined {
  const units = AppGlobals.ALL_DEVICES_UNITS;
  return (units.find(isMusicLamp) ?? units.find(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE))?.controlId;
}

/** Reads the slots of all devices, as some may keep a timer of their own there by now, which must not be deleted. */
async function askAll(): Promise<MeshSlots> {
  const slots = new MeshSlots();
  await firstAnswer<never>(hear => QxBleApi.on('onScheduleList', reported => {
    slots.hear(reported);
    hear(MORE);
  }), () => slots.ask(), QUIET_MS);
  return slots;
}

/** For homes with a music lamp. Deletes a deleted scene's timers from the devices; otherwise they would start the next scene with that number. */
export async function endTimers(sceneId: number, goesOn: () => boolean): Promise<void> {
  const btAddr = witness();
  const isIts = ({ begins }: SceneTimer) => begins.sceneId === sceneId && begins.flag !== 1;
  if (!btAddr || !(await askSceneTimers(btAddr))?.some(isIts) || !goesOn()) return;
  const slots = await askAll();
  for (const { id } of slots.timers.filter(isIts)) {
    const remove = () => MeshTimerUtil.deleteMeshTimer(id, slots.keepersOf(id));
    for (let time = 0; time < TIMES && goesOn(); time++) {
      if (await confirmMeshSlot(btAddr, id, remove, timer => !timer || !isIts(timer))) break;
    }
  }
  events.emit('ended_timers', sceneId);
}

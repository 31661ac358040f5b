import { traitsOf } from '../../core/deviceKinds';
import { events } from '../../core/events';
import type { LocalDevice } from '../../core/types/localHome';
import type { GroupView, UnitView } from '../../core/types/mesh';
import { DeviceFunctionTable } from '../devices/DeviceFunctionTable';
import { putDemoUnits } from '../devices/units';
import { openLocalMesh } from './localMesh';

/** Builds the lists of the virtual experience from its home document. */

function deviceView(device: LocalDevice): UnitView {
  const { btAddr, name, index, group, appId, apperanceType, isLoad, unitCount, pid, cid, sort, transitionTime, maxBrightness } = device;
  return {
    controlId: btAddr, name, index, group, type: 0, isGroup: false, appId, apperanceType,
    onOff: !!device.onOff, isHsl: !!device.isHsl, isCtl: !!device.isCtl, isLevel: !!device.isLevel, isSensor: !!device.isSensor,
    isChecked: false, isSetting: 0,
    level: device.level ?? 0, temperature: (device.temperature ?? 0) & 0xffff, hue: device.hue ?? 0, saturation: device.saturation ?? 0, functionId: device.functionId,
    groupName: '', isLoad, unitCount, isLine: 1, pid, cid, sort, transitionTime, maxBrightness,
    version: '0.2',
    deviceFunction: [DeviceFunctionTable.ONE_CMD_MULTI_DEVICES, DeviceFunctionTable.SCENE_ADD_WITH_PARAMETERS],
    isRhythm: device.isRhythmOpen,
  };
}

const groupView = (controlId: number, name: string): GroupView => ({
  controlId, name, onOff: false, group: [], isGroup: true, index: 0, apperanceType: '', type: 1, isChecked: false, isSetting: 0,
  level: 0, temperature: 0, hue: 0, saturation: 0, isHsl: false, isCtl: false, isLevel: false,
});

/** Does nothing without a demo home. */
export function publishDemoLists(): void {
  const home = openLocalMesh();
  if (!home) return;
  const { devices, groups, rooms } = home.mesh;
  const views = devices.map(deviceView);
  putDemoUnits(views);
  events.emit('room_devices', views);
  events.emit('all_devices', views.filter(({ apperanceType }) => traitsOf(apperanceType).isControlled).map(({ sort: _, ...view }) => view));
  events.emit('groups_info', groups.map(({ groupId, name, sort, isRhythmOpen }) => ({ ...groupView(groupId, name), isLine: 1, sort, isRhythm: isRhythmOpen })));
  if (rooms.length) events.emit('rooms_info', rooms.map(({ roomId, name }) => groupView(roomId, name)));
}

import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import type { DeviceKind } from '../../core/deviceKinds';
import { events, type RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { write } from '../../mesh/control/ask';
import { getHomeKitKey } from '../../mesh/control/gateways';
import { StorageUtil } from '../../mesh/control/storedNames';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { gatewayBroker } from '../../mesh/frames/gateways';
import { updateDeviceName } from '../configuration/configurationDevices';
import { addDeviceGroups, updateGroupName } from '../configuration/configurationGroups';
import { createRoom } from '../configuration/createRoom';
import { bindGateWay } from '../gateway/gatewayBinding';
import { GateWayUtil } from '../gateway/GateWayUtil';
import { addAirHvac } from '../lists/RoomDataUtil/hvac';
import { getRoomDeviceAndScene } from '../lists/RoomDataUtil/panelList';
import { deviceUnitName } from '../lists/RoomDataUtil/unitNames';
import { baseRoom, roomKindOf } from '../lists/roomLists';
import { transferToScreen } from '../panels/ScreenTransfer';
import { createUnit, LAST_PLACE, newUnit, SENSOR_PLACE } from '../sync/newUnits';
import { registerDevice, registerUnit } from '../sync/registerUnit';

/** A room that is still to be made has a name only. */
export type WantedRoom = RoomRef | { groupId?: undefined; name: string };

/** Sort position of new lights, after all that the user has put in order. */
const LIGHT_PLACE = 1000;
const PANEL_UNIT = 4;
const { isPower, isSwitchWithLoad, isSwitchSensorChangePid, isLumenoRuveriz159, isWelmora, isGatewayWithWIFIAndEthernetGateway } = DeviceFunctionByPidCidUtil;

/** The parts of a desk lamp are told apart by their names. */
function nameOfUnit({ pid, cid, index }: DeviceUnitRecord, name: string): string {
  return isLumenoRuveriz159(pid, cid) ? `${name}(${deviceUnitName(pid, cid, index)})` : name;
}

/** Stores the room in the devices themselves, so that it can be read later without the cloud. */
function placeOnMesh(units: readonly DeviceUnitRecord[], name: string, room: RoomRef, groups: number[]): void {
  const [{ controlId, pid, cid, apperanceType }] = units;
  if (isPower(pid, cid)) return StorageUtil.updateLowGroupName(controlId, 0, 0, 0, cid, pid, room.groupId, name);
  // A panel that is used as a sensor has no unit of its own for groups.
  if (apperanceType === AppGlobals.SENSOR_TYPE && isSwitchSensorChangePid(pid, cid)) return;
  if (isSwitchWithLoad(pid, cid)) StorageUtil.updateSwitchGroups(controlId, units[units.length - 1].index, groups);
  for (const { index } of units) addDeviceGroups(controlId, index, groups);
  if (isWelmora(pid, cid)) addDeviceGroups(controlId, AppGlobals.UNIT_MASK_ALL, groups);
  // The group of all devices has no name of its own.
  if (groups.length > 1) void updateGroupName(room.groupId, room.name, false);
}

/** Shows the room's devices and scenes on a new touch panel. */
function fillTouchPanel({ controlId, pid, cid }: DeviceUnitRecord, room: RoomRef): void {
  const isTouchPanel = SwitchLayoutConst.getSwitchButtons(pid, cid) === 0 && SwitchLayoutConst.getSwitchLayout(pid, cid) === SwitchLayoutConst.SWITCH_LAYOUT_QVR;
  if (!isTouchPanel) return;
  void transferToScreen(controlId, getRoomDeviceAndScene(room.groupId, room.name));
}

/** A switch that can also be a sensor has units for both. Those of the unused function stay hidden, except for a sensor's loads. */
function addOtherUnits(first: DeviceUnitRecord, name: string, isSameMesh: () => boolean): void {
  const { controlId: bdAddr, pid, cid, appId, apperanceType } = first;
  if (!isSwitchSensorChangePid(pid, cid)) return;
  const { SENSOR_TYPE, LIGHT_TYPE, SWITCH_TYPE } = AppGlobals;
  if (apperanceType === SENSOR_TYPE) {
    const add = (index: number, kind: DeviceKind) =>
      void registerUnit({ ...first, index, apperanceType: kind, name, group: [] }, { sort: LIGHT_PLACE, isNew: true }, isSameMesh);
    for (const load of [0, 1]) add(load, LIGHT_TYPE);
    add(PANEL_UNIT, SWITCH_TYPE);
  } else {
    const sensor = { bdAddr, name, appearanceType: SENSOR_TYPE, sort: SENSOR_PLACE, pid, cid, appId };
    for (const unit of [2, 3]) void createUnit({ ...newUnit({ ...sensor, unit }), visible: false });
  }
}

export interface Registration {
  /** The room that the device is in now. */
  room: RoomRef;
  /** Error message for the user. The device works nevertheless. */
  error?: string;
  /** The cloud lacks records of it. They are made later, when the mesh reports the device. */
  isIncomplete?: boolean;
}

/** Gives a new device its name and its room, and the cloud its records. `units` are all of one device. */
export async function registerNewDevice(units: readonly DeviceUnitRecord[], name: string, wanted: WantedRoom): Promise<Registration> {
  const isSameMesh = sameMeshCheck();
  const [first] = units;
  const { controlId, pid, cid } = first;
  if (!isPower(pid, cid)) updateDeviceName(controlId, name);

  const kind = roomKindOf(first.apperanceType);
  const base = baseRoom(kind);
  let room: RoomRef = { groupId: base, name: MessageCatalog.t('room0') };
  let error: string | undefined;
  if (wanted.groupId !== undefined) {
    room = wanted;
  } else {
    const created = await createRoom(wanted.name, { kind });
    if (created.error === undefined) room = { groupId: created.groupId, name: wanted.name };
    else error = created.error;
  }
  if (!isSameMesh()) return { room };
  const groups = room.groupId === base ? [base] : [base, room.groupId];
  placeOnMesh(units, name, room, groups);
  fillTouchPanel(first, room);

  const isKnown = await registerDevice({ ...first, name: controlId });
  for (const unit of units) {
    if (!isSameMesh()) return { room };
    const record = { ...unit, name: nameOfUnit(unit, name), group: groups };
    if (units.length > 1) StorageUtil.updateDeviceUnitName(controlId, unit.index, record.name);
    const outcome = isKnown ? await registerUnit(record, { sort: kind === 'sensor' ? SENSOR_PLACE : LIGHT_PLACE, isNew: true }, isSameMesh) : 'silent';
    if (outcome !== 'done') return { room, error: error ?? MessageCatalog.t('toast29'), isIncomplete: true };
  }
  addOtherUnits(first, name, isSameMesh);
  return { room, error };
}

/** Climate panels belong to a light room. Resolves with an error message, if any. */
export async function registerAirPanel(panel: DeviceUnitRecord, name: string, roomId: number): Promise<string | undefined> {
  const { controlId, pid, cid } = panel;
  const isSameMesh = sameMeshCheck();
  const isMade = (await registerDevice({ ...panel, name: controlId })) && isSameMesh() && (await addAirHvac(controlId, name, [AppGlobals.CURTAIN_GROUP_NUM, roomId], pid, cid));
  return isMade ? undefined : MessageCatalog.t('toast29');
}

/** Registers a module on a wired bus, which is in no room. Resolves with an error message, if any. */
export async function registerSerialModule(module: DeviceUnitRecord, name: string): Promise<string | undefined> {
  const isSameMesh = sameMeshCheck();
  updateDeviceName(module.controlId, name);
  const isKnown = await registerDevice({ ...module, name: module.controlId });
  const isMade = isKnown && isSameMesh() && (await registerUnit({ ...module, name, group: [] }, { sort: LAST_PLACE, isNew: true }, isSameMesh)) === 'done';
  return isMade ? undefined : MessageCatalog.t('toast29');
}

/** Tells the gateway which home it serves, and creates its records. True if all were created. */
async function recordGateway(gateway: DeviceUnitRecord, isSameMesh: () => boolean): Promise<boolean> {
  GateWayUtil.setWifiHomeUid(gateway.controlId, AppGlobals.UUID);
  events.emit('add_homeKit', 1);
  const record = { ...gateway, name: MessageCatalog.t('gateway'), group: [] };
  const isKnown = await registerDevice(record);
  return isKnown && isSameMesh() && (await registerUnit(record, { sort: 0, isNew: true }, isSameMesh)) === 'done';
}

/** Assigns a gateway to the home as a whole, on the device and on the server. Resolves with an error message, if any. */
export async function registerGateway(gateway: DeviceUnitRecord): Promise<string | undefined> {
  const { controlId, pid, cid } = gateway;
  const isSameMesh = sameMeshCheck();
  const binding = bindGateWay(controlId);
  const isMade = await recordGateway(gateway, isSameMesh);
  // Other gateways were asked for their HomeKit key when their records were created.
  if (isMade && isSameMesh() && isGatewayWithWIFIAndEthernetGateway(pid, cid)) getHomeKitKey(controlId);
  return (await binding) && isMade ? undefined : MessageCatalog.t('toast29');
}

/** A bridge connects an area's mesh to the home's gateway and needs no server address. Resolves with an error message, if any. */
export async function registerBridge(bridge: DeviceUnitRecord): Promise<string | undefined> {
  void write(bridge.controlId, gatewayBroker, { host: '', port: '' });
  return (await recordGateway(bridge, sameMeshCheck())) ? undefined : MessageCatalog.t('toast29');
}

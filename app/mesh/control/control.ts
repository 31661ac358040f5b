import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { refuse } from '../../core/guards';
import { log } from '../../core/log';
import { BleUtil } from '../BleUtil';
import type { Gesture } from '../BleUtil/gestures';
import { demoSwitch, editDemoGroup, editDemoUnit } from '../demo/demoControl';
import { unitsAt } from '../devices/units';
import { askGroup, askUnit, atLevel, type RequestedState, unitNow } from '../devices/unitStates';
import { QxBleApi } from '../QxBleApi';
import { areGiven, controlAddress, isAddressText, whole } from './addressing';
import { firstAnswer } from './ask';
import { controlGroup, controlUnit, groupAck, lightLevel, type Pace, sendsGroupStates } from './gesture';
import { OneCmdMultiDevicesUtil } from './OneCmdMultiDevicesUtil';
import { senderAddress } from './sender';

/** Switches and dims one unit or one group. Takes percentages and sends mesh levels. */

const statuses = ['onOnoffStatus', 'onLevelStatus', 'onCTLStatus', 'onHSLStatus'] as const;

/** Shows an error if a single lamp doesn't answer and therefore returns to its old state. Curtains don't report while they move. */
async function awaitLamp(btAddr: string, index: number, requested: RequestedState): Promise<void> {
  // Without a connection to the mesh, a missing answer says nothing about the lamp.
  if (AppGlobals.JOIN_MESH !== 1) return askUnit(btAddr, index, requested);
  const answer = firstAnswer<true>(hear => {
    const ends = statuses.map(name => QxBleApi.on(name, status => hear(senderAddress(status) === btAddr || undefined)));
    ends.push(QxBleApi.on('onMeshStatus', () => hear(true)));
    return () => ends.forEach(end => end());
  }, () => askUnit(btAddr, index, requested));
  const isHeard = await answer;
  const [unit] = unitsAt(btAddr, index);
  // Once the request is no longer pending, the screen already shows what the mesh reports, so no error is needed.
  if (!isHeard && unit?.apperanceType === AppGlobals.LIGHT_TYPE && unitNow(unit).onOff !== unit.onOff) refuse('toast21');
}

export function onOff(btAddr: string, index: number, isOn: boolean): void {
  if (!isAddressText(btAddr) || !areGiven(index, isOn)) return;
  log('MeshUtilonOff:', btAddr, index, isOn);
  if (isDemo()) return editDemoUnit(btAddr, index, demoSwitch(isOn), true);
  const { TRANSITION_TIME, DELAY, ACK_TYPE_ALL } = AppGlobals;
  const address = controlAddress(btAddr);
  if (sendsGroupStates()) {
    const groups = OneCmdMultiDevicesUtil.getGroupsOnOff(btAddr, index, isOn);
    QxBleApi.onoffSetWithGroups(address, index, isOn, TRANSITION_TIME, DELAY, ACK_TYPE_ALL, true, groups);
  } else {
    QxBleApi.onoffSetWithAuto(address, index, isOn, TRANSITION_TIME, DELAY, ACK_TYPE_ALL);
  }
  void awaitLamp(btAddr, index, { onOff: isOn });
}

export function onOffGroup(groupId: number | string, isOn: boolean): void {
  if (!areGiven(groupId, isOn)) return;
  log('MeshUtilonOffGroup:groupId:', groupId, isOn);
  const id = whole(groupId);
  if (isDemo()) return editDemoGroup(id, demoSwitch(isOn), true, true);
  const { TRANSITION_TIME, DELAY, ACK_TYPE_NONE } = AppGlobals;
  if (sendsGroupStates()) {
    const groups = OneCmdMultiDevicesUtil.getGroupsOnOffGroup(id, isOn);
    QxBleApi.onoffSetGroupWithGroups(id, isOn, TRANSITION_TIME, DELAY, groupAck(), true, groups);
  } else {
    QxBleApi.onoffSetWithAutoGroup(id, isOn, TRANSITION_TIME, DELAY, ACK_TYPE_NONE);
  }
  askGroup(id, { onOff: isOn });
}

/** When the slider is released, a light is also told which groups end up on or off. */
export function sendLevel(btAddr: string, index: number, percent: number, { ack, transition, isReleased }: Pace): void {
  const address = controlAddress(btAddr);
  const isLight = OneCmdMultiDevicesUtil.getAppearanceType(btAddr, index) === AppGlobals.LIGHT_TYPE;
  if (isReleased && isLight && sendsGroupStates()) {
    const groups = OneCmdMultiDevicesUtil.getGroupsOnOff(btAddr, index, percent > 0);
    QxBleApi.levelSetWithGroups(address, index, lightLevel(percent), transition, AppGlobals.DELAY, ack, groups);
  } else {
    QxBleApi.levelSet(address, index, lightLevel(percent), transition, AppGlobals.DELAY, ack);
  }
}

export function level(btAddr: string, index: number, percent: number, type: Gesture): void {
  log('MeshUtillevel:', btAddr, index, percent, type);
  if (!areGiven(index, percent, type)) return;
  controlUnit(btAddr, index, type, atLevel(percent), { isPublished: true }, (_, pace) => {
    sendLevel(btAddr, index, percent, pace);
    if (pace.isReleased) void awaitLamp(btAddr, index, atLevel(percent));
  });
}

export function levelGroup(groupId: number | string, percent: number, type: Gesture): void {
  log('MeshUtillevelGroup:', groupId, percent, type);
  if (!areGiven(groupId, percent, type)) return;
  controlGroup(groupId, type, atLevel(percent), { isPublished: true, hasOwnState: true }, (id, { ack, transition, isReleased }) => {
    if (isReleased && sendsGroupStates()) {
      const groups = OneCmdMultiDevicesUtil.getGroupsOnOffGroup(id, percent > 0);
      QxBleApi.levelSetGroupWithGroups(id, lightLevel(percent), transition, AppGlobals.DELAY, ack, groups);
    } else {
      QxBleApi.levelSetGroup(id, lightLevel(percent), transition, AppGlobals.DELAY, ack);
    }
    if (isReleased) askGroup(id, atLevel(percent));
  });
}

/** `percent` is how far the curtains are open. */
export function levelGroupCurtain(groupId: number | string, percent: number, type: Gesture): void {
  log('MeshUtillevelGroupCurtain:', groupId, percent, type);
  if (!areGiven(groupId, percent, type)) return;
  controlGroup(groupId, type, atLevel(percent), { isPublished: true, hasOwnState: true }, (id, { ack, transition, isReleased }) => {
    const position = lightLevel(percent);
    if (isReleased && position === 0) return onOffGroup(id, false);
    QxBleApi.levelSetGroup(id, position, transition, AppGlobals.DELAY, ack);
    if (isReleased) askGroup(id, atLevel(percent));
  });
}

/** Sets the backlight of a gateway unit, always with a fade. */
export function gatewaySetBgLevel(btAddr: string, index: number, percent: number, type: Gesture): void {
  log('MeshUtilgatewaySetBgLevel:', btAddr, index, percent, type);
  if (!areGiven(index, percent, type)) return;
  controlUnit(btAddr, index, type, { level: percent }, { sendsEveryStep: true, isPublished: true }, (address, { ack }) => {
    const raw = Math.trunc(BleUtil.percent2Level(percent));
    QxBleApi.levelSet(address, index, raw, AppGlobals.TRANSITION_TIME_PROCESS, AppGlobals.DELAY, ack);
  });
}

/** The partner's 2.4 GHz sensor. */
export function ambrelSensorOnOff(btAddr: string, index: number, isOn: boolean): void {
  log('MeshUtilambrelSensorOnOff:', btAddr, index, isOn);
  if (!areGiven(index, isOn)) return;
  const { TRANSITION_TIME, DELAY, ACK_TYPE_ALL } = AppGlobals;
  QxBleApi.onoffSet(controlAddress(btAddr), index, isOn, TRANSITION_TIME, DELAY, ACK_TYPE_ALL);
}

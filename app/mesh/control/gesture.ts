import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { BleUtil } from '../BleUtil';
import type { Gesture } from '../BleUtil/gestures';
import { type DemoChange, editDemoGroup, editDemoUnit } from '../demo/demoControl';
import { DeviceFunctionTable } from '../devices/DeviceFunctionTable';
import { ControlUtil } from '../transport/gatewayFirmware';
import { PingUtil } from '../transport/PingUtil';
import { isOwnLink } from '../transport/transport';
import { controlAddress, type DeviceAddress, isAddressText, whole } from './addressing';

/** How a command is sent: the acknowledgement type, and the transition that fits the gesture. */
export interface Pace {
  ack: number;
  transition: number;
  isReleased: boolean;
}

/** Options that differ between the kinds of controls. */
export interface ControlRules {
  /** Send every slider step, as partner lamps need. Otherwise a slow connection carries only the release. */
  sendsEveryStep?: boolean;
  /** The demo home also follows the slider while it moves. */
  demoFollows?: boolean;
  /** Publish the lists for the screens again after an edit of the demo home. */
  isPublished?: boolean;
  /** The group's own record in the demo home has a state too. */
  hasOwnState?: boolean;
}

/** 1 % is sent as level 1, the lamp's minimum, not as a hundredth of the scale. */
export function lightLevel(percent: number): number {
  return percent === 1 ? 1 : Math.trunc(BleUtil.percent2Level(percent));
}

/** Whether a command can also tell lights which groups end up on or off. */
export function sendsGroupStates(): boolean {
  return DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS && (isOwnLink() || ControlUtil.gateWayDeviceFunction());
}

/** Groups are only asked for acknowledgements while devices are missing from the list, and not before the number of devices is known. */
export function groupAck(): number {
  return AppGlobals.ALL_DEVICES_NUM > 0 && PingUtil.awaitsDevices() ? AppGlobals.ACK_TYPE_REMOTE : AppGlobals.ACK_TYPE_NONE;
}

/** Undefined if this step should not be sent. */
function paceOf(type: Gesture, sendsEveryStep: boolean, releaseAck: number): Pace | undefined {
  const isReleased = type === 1;
  // Ignore status reports while the slider moves, so that they don't pull it back.
  AppGlobals.SLIDER_IS_MOVE = !isReleased;
  if (isReleased) return { ack: releaseAck, transition: AppGlobals.TRANSITION_TIME_STOP, isReleased };
  if (!sendsEveryStep && !isOwnLink()) return undefined;
  return { ack: AppGlobals.ACK_TYPE_NONE, transition: AppGlobals.TRANSITION_TIME_PROCESS, isReleased };
}

const demoTakes = (type: Gesture, { demoFollows }: ControlRules) => type === 1 || !!demoFollows;
const demoPublishes = (type: Gesture, { isPublished }: ControlRules) => type === 1 && !!isPublished;

export function controlUnit(
  btAddr: string, index: number, type: Gesture, change: DemoChange, rules: ControlRules,
  send: (address: DeviceAddress, pace: Pace) => void,
): void {
  if (!isAddressText(btAddr)) return;
  if (isDemo()) {
    if (demoTakes(type, rules)) editDemoUnit(btAddr, index, change, demoPublishes(type, rules));
    return;
  }
  const pace = paceOf(type, !!rules.sendsEveryStep, AppGlobals.ACK_TYPE_ALL);
  if (pace) send(controlAddress(btAddr), pace);
}

export function controlGroup(
  groupId: number | string, type: Gesture, change: DemoChange, rules: ControlRules,
  send: (groupId: number, pace: Pace) => void,
): void {
  const id = whole(groupId);
  if (isDemo()) {
    if (demoTakes(type, rules)) editDemoGroup(id, change, !!rules.hasOwnState, demoPublishes(type, rules));
    return;
  }
  const pace = paceOf(type, !!rules.sendsEveryStep, groupAck());
  if (pace) send(id, pace);
}

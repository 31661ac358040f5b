import { LumenoSwitchBtnConfig } from '../../../commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { log } from '../../../core/log';
import type { ButtonDeviceTarget } from '../../../core/types/vendor';
import { reversedAddress } from '../../../mesh/control/addressing';
import { buttonVerdict, fitsPacket, sendButton } from '../../../mesh/control/buttonWriting';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { destinations } from '../buttonRecord';
import { keepRecord } from '../unfinishedRecords';

/** What the buttons of a new battery panel do until the user changes them. */

/** Sets a button, and records it once the panel has accepted it. These panels expect no closing frame. */
async function program(btAddr: string, button: number, targets: ButtonDeviceTarget[], func: number, para: number, frame: number[], isRecorded = true): Promise<boolean | undefined> {
  const isSameMesh = sameMeshCheck();
  const isTaken = fitsPacket(frame) && (await buttonVerdict(btAddr, () => sendButton(reversedAddress(btAddr), frame)));
  if (isTaken && isRecorded && isSameMesh()) {
    const dests = destinations(targets, func, para).map(dest => ({ ...dest, notAuto: false }));
    // The server may reject it, as it has no records of the buttons around a remote's big key.
    void keepRecord({ bdAddr: btAddr, index: button, button: { cmds: [{ dests, function: func }], actionTime: 0 } });
  }
  return isTaken;
}

/** Resolves with whether the panel has accepted the button; undefined on timeout. */
export function setLowerButton123(btAddr: string, buttonIndex: number, targets: ButtonDeviceTarget[], func: number, para: number, isRecorded?: boolean): Promise<boolean | undefined> {
  log('LowPowerUtilsetLowerButton123:', btAddr, buttonIndex, targets, func, para);
  return program(btAddr, buttonIndex, targets, func, para, LumenoSwitchBtnConfig.oneCmdDevicesGroups(buttonIndex, targets, func, para, false), isRecorded);
}

/** Each target gets its own level and colour temperature. */
export function setLowerButtonDefaultSetting(btAddr: string, buttonIndex: number, targets: ButtonDeviceTarget[]): void {
  log('LowPowerUtilsetLowerButtonDefaultSetting:', btAddr, buttonIndex, targets);
  void program(btAddr, buttonIndex, targets, AppGlobals.BTN_FUNC_CUSTOM, 0, LumenoSwitchBtnConfig.multiCmdDevicesGroup(buttonIndex, targets));
}

type Job = [button: number, func: number, para: number] | { button: number; level: number; temperature: number };

const {
  BTN_FUNC_ON: ON, BTN_FUNC_OFF: OFF, BTN_FUNC_ONOFF_TOGGLE: TOGGLE, BTN_FUNC_LEVEL: LEVEL, BTN_FUNC_TEMPERATURE: TEMPERATURE,
  BTN_FUNC_TEMPERATURE_TOGGLE: TEMPERATURE_TOGGLE, BTN_FUNC_RHYTHM_MODE: RHYTHM,
} = AppGlobals;

/** By step. */
const elevenKeys: Record<number, Job> = {
  0: [0, TOGGLE, 3],
  1: [1, TEMPERATURE_TOGGLE, 65535],
  2: [2, LEVEL, 6550],
  3: [3, LEVEL, -6550],
  5: [5, TEMPERATURE, 6550],
  6: [6, TEMPERATURE, -6550],
};
const sixKeys: Record<number, Job> = {
  0: { button: 0, level: 50, temperature: 32767 },
  1: { button: 1, level: 100, temperature: 0 },
  2: { button: 2, level: 50, temperature: 0 },
  3: { button: 3, level: 100, temperature: 65535 },
  4: [4, RHYTHM, 3],
  5: [5, TOGGLE, 3],
  6: [6, LEVEL, -6550],
  7: [7, LEVEL, 6550],
  8: [8, TEMPERATURE, -6550],
  9: [9, TEMPERATURE, 6550],
};
const sixKeysOnOff: Record<number, Job> = {
  0: [0, ON, 3],
  1: [1, TEMPERATURE, -6550],
  2: [2, OFF, -6550],
  3: [3, TEMPERATURE, 6550],
  4: [4, LEVEL, 3275],
  5: [5, LEVEL, -3275],
};
const fourKeys: Record<number, Job> = {
  0: [0, TOGGLE, 3],
  1: { button: 0, level: 50, temperature: 32767 },
  2: { button: 1, level: 100, temperature: 65535 },
};

function jobsOf(pid: number, cid: number): Record<number, Job> {
  if (DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid)) return elevenKeys;
  switch (SwitchLayoutConst.getSwitchLayout(pid, cid)) {
    case SwitchLayoutConst.SWITCH6_LAYOUT1: return sixKeys;
    case SwitchLayoutConst.SWITCH6_LAYOUT3: return sixKeysOnOff;
    case SwitchLayoutConst.SWITCH4_LAYOUT3:
    case SwitchLayoutConst.SWITCH4_LAYOUT3V2: return fourKeys;
    default: return {};
  }
}

/** The step after this one; undefined once all buttons are set. */
export function nextButtonStep(step: number, pid: number, cid: number): number | undefined {
  return Object.keys(jobsOf(pid, cid)).map(Number).sort((a, b) => a - b).find(other => other > step);
}

/** Sets one button per step, to control the lamps of the room. Send the next step after the panel's `button_setting_status`. */
export function sendButtonSetting(btAddr: string, step: number, roomId: number | string, pid: number, cid: number): void {
  const job = jobsOf(pid, cid)[step];
  if (!job) return;
  const room = { isGroup: true, controlId: Number(roomId), index: 0 };
  // Eleven-key panels only have records for the five keys that the user can set.
  const isRecorded = !DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid);
  if (Array.isArray(job)) return void setLowerButton123(btAddr, job[0], [room], job[1], job[2], isRecorded);
  const { button, level, temperature } = job;
  setLowerButtonDefaultSetting(btAddr, button, [{ ...room, isHsl: false, isCtl: true, isLevel: true, onOff: true, level, temperature }]);
}

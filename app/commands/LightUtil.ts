import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { areGiven, controlAddress, reversedAddress } from '../mesh/control/addressing';
import { controlGroup, controlUnit } from '../mesh/control/gesture';
import { sendSetting } from '../mesh/control/sendSetting';
import { DeviceFunctionByPidCidUtil } from '../mesh/devices/DeviceFunctionByPidCidUtil';
import { discoverableLevel, lightFrequency, lightPower } from '../mesh/frames/lamps';
import { lightModeMix, type LightModeStep } from '../mesh/frames/lightModes';
import { OP_SETTING_GET, OP_SETTING_RET, OP_SETTING_SET, vendorOperation } from '../mesh/frames/operations';
import { kestovaKeys } from '../mesh/frames/partnerDevices';
import { MeshProfileConst } from '../mesh/profile';
import { QxBleApi } from '../mesh/QxBleApi';

/** Settings of lamps and their drivers, and what a lamp remembers. Answers come as events. */

// drivers

/** `frequency` of the PWM in Hz. */
function setLightFreq(btAddr: string, frequency: number): void {
  log('LightUtilsetLightFreq:', btAddr, frequency);
  sendSetting(btAddr, lightFrequency.set({ frequency }));
}

function getLightFreq(btAddr: string): void {
  sendSetting(btAddr, lightFrequency.get());
}

/** `power` in watts, as the user typed it. The driver's other units only keep theirs if `known` contains it. */
function setLightPower(btAddr: string, unitIndex: number, power: number | string, known?: readonly number[]): void {
  log('LightUtilsetLightPower:', btAddr, unitIndex, power);
  const watts = parseInt(String(power), 10);
  if (Number.isNaN(watts)) return;
  QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, vendorOperation(OP_SETTING_SET), lightPower.set(unitIndex, watts, known));
}

function getLightPower(btAddr: string): void {
  QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, vendorOperation(OP_SETTING_GET), lightPower.get());
}

/** Power of each unit; undefined for a reply about something else. */
const readLightPower = ({ opcode, data }: { opcode: number; data: readonly number[] }): number[] | undefined =>
  ((opcode & 0xffff) === OP_SETTING_RET ? lightPower.read(data) : undefined);

// the partner's panel with many keys

/** One byte for each key. */
function setKestovaKey(btAddr: string, keys: number[]): void {
  log('LightUtilsetKestovaKey:', btAddr, keys);
  sendSetting(btAddr, kestovaKeys.set({ keys }));
}

function getKestovaKey(btAddr: string): void {
  sendSetting(btAddr, kestovaKeys.get());
}

// what a lamp remembers

function getLightTime(btAddr: string, unitIndex: number): void {
  QxBleApi.timeGet(reversedAddress(btAddr), unitIndex);
}

function getStatusChangeHistory(btAddr: string): void {
  QxBleApi.getStatusChangeHistory(controlAddress(btAddr));
}

function getDeviceScenes(btAddr: string, unitIndex: number): void {
  QxBleApi.sceneRegGet(controlAddress(btAddr), unitIndex);
}

// light

const HALF_LEVEL = 0x7fff;

/** Switches a device that a scan has found, and that is in no mesh yet, so that the user can recognise it. */
function controlScanDevices(btAddr: string, onOff: boolean): void {
  log('LightUtilcontrolScanDevices:', btAddr, onOff);
  const level = discoverableLevel.make({ level: onOff ? HALF_LEVEL : 0 });
  QxBleApi.discoverableControl(reversedAddress(btAddr), MeshProfileConst.QX_PROFILE_CORE_OP_LEVEL_SET_UNACK, level);
}

/** In the demo home whatever is dimmed this deep shows 1 %, also while the slider moves. */
const deepInDemo = { level: 1, onOff: true };
const deepRules = { demoFollows: true, isPublished: true, hasOwnState: true };

/** `level` is a mesh level, for the lowest part of the range. `type` 0: the slider is still moving. */
function deepControl(isGroup: boolean, controlId: number | string, unitIndex: number, level: number, type: 0 | 1): void {
  log('LightUtildeepControl:', isGroup, controlId, unitIndex, level, type);
  if (!areGiven(controlId, level, type)) return;
  if (isGroup) {
    controlGroup(controlId, type, deepInDemo, deepRules, (id, { transition }) => {
      QxBleApi.levelSetGroup(id, level, transition, AppGlobals.DELAY, AppGlobals.ACK_TYPE_NONE);
    });
  } else {
    controlUnit(String(controlId), unitIndex, type, deepInDemo, deepRules, (address, { ack, transition }) => {
      QxBleApi.levelSet(address, unitIndex, level, transition, AppGlobals.DELAY, ack);
    });
  }
}

// the demonstration of sunrise and sunset

const NUMBERS_IN_STEP = 6;
/** A longer programme is stored as several configurations. */
const STEPS_IN_CONFIGURATION = 5;

function partsOf<Item>(items: readonly Item[], length: number): Item[][] {
  return Array.from({ length: Math.ceil(items.length / length) }, (_, i) => items.slice(i * length, (i + 1) * length));
}

function demonstrationSteps(pid: number, cid: number): LightModeStep[] {
  return partsOf(DeviceFunctionByPidCidUtil.getAutoColorTemperatureDemo(pid, cid), NUMBERS_IN_STEP)
    .filter(step => step.length === NUMBERS_IN_STEP)
    .map(([func, first, second, third, transitionTime, waitTime]) => ({ func, value: [first, second, third], transitionTime, waitTime }));
}

/** Stores the product's programme in the lamp and starts it. The range in kelvin is the programme's own. */
function startSunRiseSetLight(btAddr: string, pid: number, cid: number, minimum: number, maximum: number): void {
  log('LightUtilstartSunRiseSetLight:', btAddr, pid, cid, minimum, maximum);
  const address = reversedAddress(btAddr);
  const { ACK_TYPE_REMOTE } = AppGlobals;
  const configurations = partsOf(demonstrationSteps(pid, cid), STEPS_IN_CONFIGURATION);
  configurations.forEach((steps, i) => {
    QxBleApi.lightModeConfigSet(address, i + 1, 0, steps.map(step => JSON.stringify(step)), ACK_TYPE_REMOTE);
  });
  const mix = lightModeMix.make({ configurations: configurations.map((_, i) => i + 1) });
  QxBleApi.lightModeConfigMixSet(address, 0, 255, mix, ACK_TYPE_REMOTE);
  QxBleApi.lightModeControl(address, 1, 0, ACK_TYPE_REMOTE);
}

export const LightUtil = {
  setLightFreq, getLightFreq, setLightPower, getLightPower, readLightPower, setKestovaKey, getKestovaKey,
  getLightTime, getStatusChangeHistory, getDeviceScenes, controlScanDevices, deepControl, startSunRiseSetLight,
};

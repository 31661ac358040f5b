import { LightUtil } from '../../../commands/LightUtil';
import { PinUtil } from '../../../commands/PinUtil';
import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { inTurn } from '../../../home/data/inTurn';
import { saveLight } from '../../../home/data/lightRecord';
import { MeshUtil } from '../../../home/MeshUtil';
import { awaitProduct } from '../../../home/sync/changedProducts';
import { senderAddress } from '../../../mesh/control/sender';
import { answersAs, verdicts } from '../../../mesh/control/sendToAll';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsAt } from '../../../mesh/devices/units';
import { driverProduct, outputCurrent, pinAssignment } from '../../../mesh/frames/lamps';
import { QxBleApi } from '../../../mesh/QxBleApi';
import type { UnitTarget } from '../../choice/targets';
import type { RunWork } from '../../run/Run';
import { resetFade, saveModel } from '../changeModel';
import { isPowerOn, powerOnCommand, type PowerOn } from '../powerOn';

interface Current {
  router: 'CurrentSelect';
  /** Milliamperes. */
  settingPara: number;
}

/** A driver's new model, or its new wiring. */
interface Driver {
  router: 'ModelSelect' | 'PinSetting';
  /** Codes of the outputs; empty for drivers whose wiring can't be changed. */
  pinData: number[];
}

interface PowerUp {
  router: 'PowerAction';
  type: 'powerAction';
  settingInfo: PowerOn;
}

interface Power {
  router: 'PowerAction';
  type: 'power';
  /** In watts. */
  powerTxt: string;
}

/** A setting, named after the page on which it was made, with the product of the light that has it. */
export type LightSetting = (Current | Driver | PowerUp | Power) & { pid: number; cid: number };

type Copying = Omit<RunWork<Pick<UnitTarget, 'controlId' | 'index'>>, 'done'>;

/** How a setting is sent to a light, and how the light confirms it. Then the server's records are updated, one after another. */
export function copying(setting: LightSetting): Copying {
  switch (setting.router) {
    case 'CurrentSelect': return copyCurrent(setting);
    case 'ModelSelect': return copyModel(setting);
    case 'PinSetting': return { send: ({ controlId }) => PinUtil.setPin(controlId, setting.pinData), listen: verdicts(pinAssignment, { pins: setting.pinData }) };
    case 'PowerAction': return setting.type === 'power' ? copyPower(setting) : copyPowerUp(setting);
  }
}

function copyCurrent({ settingPara: current, pid, cid }: Current & LightSetting): Copying {
  const maxPower = DeviceFunctionByPidCidUtil.getMaxPower(pid, cid);
  return {
    send: ({ controlId }) => MeshUtil.setCurrent(controlId, current),
    listen: verdicts(outputCurrent, { current }),
    accepted: units => void inTurn(units, async ({ controlId, index }) => {
      // The light's own maximum brightness depends on the current, so its range is sent again.
      const light = await saveLight(controlId, index, { current });
      if (light) MeshUtil.lightnessRangeSet(controlId, index, light.minBrightness ?? 0, light.maxBrightness ?? 100, pid, current, maxPower, cid);
    }),
  };
}

function copyModel({ pid, cid, pinData }: Driver & LightSetting): Copying {
  const maxPower = DeviceFunctionByPidCidUtil.getMaxPower(pid, cid);
  return {
    send({ controlId, index }) {
      if (pinData.length) PinUtil.setPin(controlId, pinData);
      if (maxPower) MeshUtil.lightnessRangeSet(controlId, index, 0, 100, pid, maxPower, maxPower, cid);
      awaitProduct(controlId, pid);
      MeshUtil.setPwm5Pid(controlId, pid);
      resetFade(controlId, index);
    },
    listen: verdicts(driverProduct, { pid }),
    accepted: units => void inTurn(units, ({ controlId, index }) => saveModel(controlId, index, pid)),
  };
}

const copyPowerUp = ({ settingInfo }: PowerUp): Copying => ({
  send({ controlId, index }) {
    PowerActionUtil.powerSet(controlId, index, ...powerOnCommand(settingInfo));
    PowerActionUtil.getPowerSetting(controlId, index);
  },
  listen: answersAs('onPowerupStateChanged', ({ data }) => isPowerOn(settingInfo, data) || undefined),
});

/** The frame sets the power of all units of a driver at once, so that of the others is read first. */
function copyPower({ powerTxt }: Power): Copying {
  const wanted = Number(powerTxt);
  /** Units to which the power is still to be sent, by address. */
  const due = new Map<string, number[]>();
  return {
    send({ controlId, index }) {
      due.set(controlId, [...due.get(controlId) ?? [], index]);
      LightUtil.getLightPower(controlId);
    },
    listen: take => QxBleApi.on('onVendorDataReceived', reply => {
      const watts = LightUtil.readLightPower(reply);
      if (!watts) return;
      const btAddr = senderAddress(reply);
      const [unit, ...others] = due.get(btAddr) ?? [];
      if (unit === undefined) {
        for (const { index } of unitsAt(btAddr, AppGlobals.UNIT_MASK_ALL)) if ((watts[index] ?? 0) === wanted) take(btAddr, true, index);
        return;
      }
      due.delete(btAddr);
      for (const other of others) watts[other] = wanted;
      LightUtil.setLightPower(btAddr, unit, powerTxt, watts);
      LightUtil.getLightPower(btAddr);
    }),
  };
}

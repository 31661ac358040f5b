import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { createQueue } from '../../core/createQueue';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { Timers } from '../../core/Timers';
import { write } from '../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { driverProduct } from '../../mesh/frames/lamps';
import { backlightHours } from '../../mesh/frames/panels';
import { FirstButtons } from '../adding/FirstButtons';
import { updateDeviceName } from '../configuration/configurationDevices';
import { LowPowerUtil } from '../configuration/LowPowerUtil';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { Steps } from '../data/Steps';
import { buttonNumbers } from '../sync/newUnits';
import { addMissingButtons } from '../sync/registerUnit';
import { leaveScenes, tellSensorSteps } from './loads';
import { isLoad, type PanelChanges } from './panelParts';
import { saveParts, wantedParts } from './saveParts';

const { isLowPowerButton11, isPowerSwitch, isSwitchChangePid, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;

/** Sends changes first to the panel, then to the server. */
async function save(wanted: PanelChanges, steps: Steps, mayTeach: () => boolean): Promise<void> {
  const { btAddr, pid, cid, model, name, isRenamed, hours, isBlank } = wanted;
  const hasHours = !!hours && (await steps.attempt(() => steps.accepted(write(btAddr, backlightHours, hours))));
  if (isRenamed && !isPowerSwitch(pid, cid) && steps.isSameMesh()) updateDeviceName(btAddr, name);
  const isChanged = model !== pid && (await steps.attempt(() => steps.accepted(write(btAddr, driverProduct, { pid: model }))));
  const changes = { ...wanted, model: isChanged ? model : pid };
  await steps.attempt(() => recordModel(changes, steps));
  await steps.attempt(async () => {
    const { roomId, parts } = await wantedParts(changes, steps);
    await saveParts({ ...changes, hours: hasHours ? hours : undefined }, roomId, parts, steps);
    events.emit('home_device_unit_group', { action: 'update' });
    const loads = parts.filter(({ record }) => isLoad(record)).map(({ record, isHidden }) => ({ unit: Number(record.unit), isHidden }));
    await steps.attempt(() => leaveScenes(btAddr, loads, steps));
    await steps.attempt(() => tellSensorSteps(btAddr, loads, steps));
    // Some of this remote's keys can't be set by users, and control its room. Its former room may be deleted, and the number reused.
    const followsRoom = isLowPowerButton11(pid, cid) && !!roomId && !steps.hasFailed;
    if (steps.isSameMesh()) firstKeys.setSwitchDefaultSetting({ btAddr, pid, cid, roomId }, (isBlank || followsRoom) && mayTeach());
  });
}

async function recordModel({ btAddr, pid, cid, model }: PanelChanges, steps: Steps): Promise<void> {
  if (!isSwitchChangePid(model, cid) && !isSwitchSensorChangePid(model, cid)) return;
  if (model !== pid) {
    await steps.attempt(async () => {
      await steps.needed(DeviceUtil.updateDevice(btAddr, { pid: model }));
      SaveLocalUtil.saveDevicePid({ bdAddr: btAddr, pid: model });
    });
  }
  const keys = buttonNumbers(SwitchLayoutConst.getSwitchButtons(model, cid));
  const { deviceButtons } = await steps.needed(DeviceButtonService.getDeviceButtonList(btAddr, AppGlobals.UUID));
  // An earlier save may have failed here.
  await steps.accepted(addMissingButtons(btAddr, keys, deviceButtons));
}

const timers = new Timers();
const firstKeys = new FirstButtons({
  on: (name, handler) => void events.on(name, handler), addCleanup: () => {},
  after: (slot, delayMs, step) => timers.after(slot, delayMs, step), cancel: slot => timers.cancel(slot),
});
firstKeys.listen();

/** The panel whose page opened last. */
let visited = { btAddr: '' };

/** Call this when the panel's page opens. From then on the user sets the keys, and an earlier save that is still running doesn't. */
export function visitPanel(btAddr: string): void {
  visited = { btAddr };
  firstKeys.reset();
}

const enqueue = createQueue();

/** Continues after the page has closed. Stops when the user leaves the home. */
export function savePanel(changes: PanelChanges): Promise<void> {
  const steps = new Steps();
  const visit = visited;
  return withProgress(enqueue(async () => {
    await save(changes, steps, () => visited === visit);
    steps.tellSuccess();
  }));
}

/** Sends the panel to sleep once all writes to it are done, unless its page is open again by then. */
export function letSleep(btAddr: string): void {
  const visit = visited;
  void enqueue(async () => {
    const isBack = visited !== visit && visited.btAddr === btAddr;
    if (!isBack && !firstKeys.isBusyWith(btAddr)) LowPowerUtil.setLowPowerSleep(btAddr);
  });
}

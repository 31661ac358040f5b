import { atEndOf } from '../../core/lifetimes';
import type { Screen } from '../../core/Screen';
import { senderAddress } from '../../mesh/control/sender';
import { sensorControlSet } from '../../mesh/control/sensors';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { QxBleApi } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { LowPowerUtil } from '../configuration/LowPowerUtil';

const { SWITCH4_LAYOUT3, SWITCH4_LAYOUT3V2, SWITCH6_LAYOUT1, SWITCH6_LAYOUT3, getSwitchLayout } = SwitchLayoutConst;
const FIRST_STEP = 0;
/** A panel sleeps again after this time. */
const WAKE_MS = 20_000;
/** Number of wake-ups without a reply after which the panel is given up. */
const MOST_WAKES = 15;
const TIMER = 'firstButtons';

interface Panel {
  btAddr: string;
  pid: number;
  cid: number;
  roomId: number;
}

/** True if the panel's keys must be set one by one. Panels with four keys control their room without that. */
function needsKeysSet({ pid, cid }: Pick<Panel, 'pid' | 'cid'>): boolean {
  const layout = getSwitchLayout(pid, cid);
  return DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid) || layout === SWITCH6_LAYOUT1 || layout === SWITCH6_LAYOUT3;
}

/** Sets the buttons of a new battery panel to control the lamps of its room, one after another. Continues after the panel was added. */
export class FirstButtons {
  private panel?: Panel;
  private step = FIRST_STEP;

  constructor(private readonly page: Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'cancel'>) {}

  /** True while the panel's buttons are being set, for which it has to stay awake. */
  isBusyWith(btAddr: string): boolean {
    return this.panel?.btAddr === btAddr;
  }

  listen(): void {
    this.page.addCleanup(atEndOf('mesh', () => this.reset()));
    this.page.on('button_setting_status', reply => senderAddress(reply) === this.panel?.btAddr && this.goOn());
    // Starts again, as commands sent before the phone had joined the mesh were lost.
    this.page.addCleanup(QxBleApi.on('onMeshStatus', status => {
      if (status === MeshState.JOINED && this.panel && this.step === FIRST_STEP) this.begin(this.panel);
    }));
  }

  /** Keeps the panel awake while the user chooses its name and room. */
  prepare(panel: Omit<Panel, 'roomId'>): void {
    if (needsKeysSet(panel)) this.keepAwake(panel.btAddr);
  }

  /** `areFree`: no user has set these keys. */
  setSwitchDefaultSetting(panel: Panel, areFree = true): void {
    const { btAddr, pid, cid, roomId } = panel;
    const layout = getSwitchLayout(pid, cid);
    if (needsKeysSet(panel) && areFree) this.begin(panel);
    else if (layout === SWITCH4_LAYOUT3 || layout === SWITCH4_LAYOUT3V2) sensorControlSet(btAddr, 0, pid, [0, 0, 0, 0, 0, 0, 0], roomId, cid);
  }

  private begin(panel: Panel): void {
    this.panel = panel;
    this.step = FIRST_STEP;
    this.keepAwake(panel.btAddr);
    this.send();
  }

  private goOn(): void {
    const { btAddr, pid, cid } = this.panel!;
    const next = LowPowerUtil.nextButtonStep(this.step, pid, cid);
    if (next === undefined) return this.reset();
    this.step = next;
    this.keepAwake(btAddr);
    this.send();
  }

  private send(): void {
    const { btAddr, roomId, pid, cid } = this.panel!;
    LowPowerUtil.sendButtonSetting(btAddr, this.step, roomId, pid, cid);
  }

  private keepAwake(btAddr: string, times = MOST_WAKES): void {
    if (!times) return this.reset();
    LowPowerUtil.pingLowPower(btAddr);
    this.page.after(TIMER, WAKE_MS, () => {
      this.keepAwake(btAddr, times - 1);
      // The panel was asleep, or the frame was lost.
      if (this.panel) this.send();
    });
  }

  /** Called when all buttons are set, or when the phone has left the mesh. */
  reset(): void {
    this.panel = undefined;
    this.page.cancel(TIMER);
  }
}

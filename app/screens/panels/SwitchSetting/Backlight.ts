import { isDemo } from '../../../core/conditions';
import { MeshUtil } from '../../../home/MeshUtil';
import { demoBacklight } from '../../../home/panels/demoPanel';
import type { BacklightHours } from '../../../home/panels/panelParts';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask, write } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { backlightHours, panelBacklight } from '../../../mesh/frames/panels';
import { LiveSettings, toldBy } from '../../LiveSettings';
import type { SwitchSetting } from './SwitchSetting';

const { isBackgroundBrightness, isLumenoRuvEriz, isTimeSetAndBackgroundBrightness } = DeviceFunctionByPidCidUtil;

type Kept = { level: { percent: number }; hours: BacklightHours };

/** A panel's backlight. Its level is sent at once; its hours are only read here, and saved with the page's other values. */
export class Backlight {
  readonly kept: LiveSettings<Kept>;
  private isLevelChanged = false;

  constructor(private readonly page: SwitchSetting) {
    const { btAddr } = page.params;
    this.kept = new LiveSettings<Kept>(page, btAddr, {
      level: {
        async read() {
          if (isDemo()) return { percent: demoBacklight(btAddr).level };
          const told = await ask(btAddr, panelBacklight);
          return told && { percent: BleUtil.qxLevel2Percent(told.backlight) };
        },
        write: async ({ percent }) => isDemo() || write(btAddr, panelBacklight, { backlight: BleUtil.qxPercent2Level(percent) }),
      },
      hours: toldBy(async () => (isDemo() ? demoBacklight(btAddr).hours : ask(btAddr, backlightHours))),
    });
  }

  get hasHours(): boolean {
    const { pid, cid } = this.page;
    return isTimeSetAndBackgroundBrightness(pid, cid) && !isLumenoRuvEriz(pid, cid);
  }

  get hasLevel(): boolean {
    const { pid, cid } = this.page;
    return isBackgroundBrightness(pid, cid) && !isLumenoRuvEriz(pid, cid);
  }

  load(): void {
    this.kept.load([...(this.hasLevel ? ['level'] as const : []), ...(this.hasHours ? ['hours'] as const : [])]);
  }

  /** Returns false if the level was rejected before it was sent to the panel. */
  setLevel(percent: number): boolean {
    this.isLevelChanged ||= MeshUtil.mayEdit();
    void this.kept.change('level', { percent });
    return this.kept.values.get().level?.percent === percent;
  }

  /** After a change of the level, the hours are sent to the panel once more. */
  close(): void {
    const { hours } = this.kept.values.get();
    if (!this.isLevelChanged || !hours || isDemo()) return;
    MeshUtil.setSwitchBgLedTime(this.page.params.btAddr, hours.startHour, hours.startMinute, hours.endHour, hours.endMinute);
  }
}

import { isDemo } from '../../../core/conditions';
import { MeshUtil } from '../../../home/MeshUtil';
import { demoBacklight } from '../../../home/panels/demoPanel';
import type { BacklightHours } from '../../../home/panels/panelParts';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask, write } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { backlightHours, panelBacklight } from '../../../mesh/frames/panels';
import { LiveSettings, readOnlySetting } from '../../LiveSettings';
import type { SwitchSetting } from './SwitchSetting';

const { isBackgroundBrightness, isLumenoRuvEriz, isTimeSetAndBackgroundBrightness } = DeviceFunctionByPidCidUtil;

type Settings = { level: { percent: number }; hours: BacklightHours };

/** A panel's backlight. Its level is sent at once; its hours are only read here, and saved with the page's other values. */
export class Backlight {
  readonly settings: LiveSettings<Settings>;
  private isLevelChanged = false;

  constructor(private readonly page: SwitchSetting) {
    const { btAddr } = page.params;
    this.settings = new LiveSettings<Settings>(page, btAddr, {
      level: {
        async read() {
          if (isDemo()) return { percent: demoBacklight(btAddr).level };
          const reported = await ask(btAddr, panelBacklight);
          return reported && { percent: BleUtil.qxLevel2Percent(reported.backlight) };
        },
        write: async ({ percent }) => isDemo() || write(btAddr, panelBacklight, { backlight: BleUtil.qxPercent2Level(percent) }),
      },
      hours: readOnlySetting(async () => (isDemo() ? demoBacklight(btAddr).hours : ask(btAddr, backlightHours))),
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
    this.settings.load([...(this.hasLevel ? ['level'] as const : []), ...(this.hasHours ? ['hours'] as const : [])]);
  }

  /** Returns false if the level was rejected before it was sent to the panel. */
  setLevel(percent: number): boolean {
    this.isLevelChanged ||= MeshUtil.mayEdit();
    void this.settings.change('level', { percent });
    return this.settings.values.get().level?.percent === percent;
  }

  /** After a change of the level, the hours are sent to the panel once more. */
  close(): void {
    const { hours } = this.settings.values.get();
    if (!this.isLevelChanged || !hours || isDemo()) return;
    MeshUtil.setSwitchBgLedTime(this.page.params.btAddr, hours.startHour, hours.startMinute, hours.endHour, hours.endMinute);
  }
}

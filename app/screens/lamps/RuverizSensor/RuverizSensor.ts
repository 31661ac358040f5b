import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastLong } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { knowPosition } from '../../../home/data/findPosition';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { askSensing } from '../../../home/sensors/askSensing';
import { askMotion, askPeriod, freshMotion, setDeskSensing, type DeskSensing, type MotionSensing, type PartSteps } from '../../../home/sensors/deskSensing';
import { ALWAYS, goesByTheSun } from '../../../home/sensors/limits';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask, keepInDemo, keptInDemo } from '../../../mesh/control/ask';
import { sunTimesOfYear } from '../../../mesh/day/sunTimes';
import { korrantLux } from '../../../mesh/frames/partnerDevices';
import { SettingScreen } from '../../SettingScreen';

interface Params {
  btAddr: string;
  /** Of the lamp. */
  name: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RuverizSensor: Params;
  }
}

interface Sensing extends DeskSensing {
  /** The illuminance that the lamp measures now. */
  lux?: number;
}

const RETRY_MS = 1000;
const IN_DEMO = 'deskSensing';
const inDemo: DeskSensing = { hasLight: false, motion: freshMotion, period: ALWAYS };

/** Automatic control of a desk lamp, by ambient light and by presence. */
export class RuverizSensor extends SettingScreen<Sensing, Params> {
  /** Each value is read separately, and can be changed as soon as it is known. */
  private readonly questions: { [name: string]: () => Promise<Sensing | undefined> } = {
    hasLight: async () => {
      const reported = await askSensing(this.btAddr, AppGlobals.SENSOR_PROPERTY_LUMINANCE);
      return reported && { hasLight: reported.isOn };
    },
    motion: async () => {
      const motion = await askMotion(this.btAddr);
      return motion && { motion };
    },
    period: async () => {
      const period = await askPeriod(this.btAddr);
      return period && { period };
    },
    lux: async () => {
      const reported = await ask(this.btAddr, korrantLux);
      return reported && { lux: reported.lux };
    },
  };

  protected read = async (): Promise<Sensing> => (isDemo() ? keptInDemo<DeskSensing>(this.btAddr, IN_DEMO) ?? inDemo : {});

  protected override async load(): Promise<void> {
    await super.load();
    if (!isDemo()) for (const name of Object.keys(this.questions)) void this.learn(name);
  }

  private async learn(name: string): Promise<void> {
    const told = await this.questions[name]();
    if (told) this.setState({ value: { ...told, ...this.state.value } });
    else this.after(name, RETRY_MS, () => void this.learn(name));
  }

  partName(unit: number): string {
    return `${this.params.name}(${MessageCatalog.t(unit ? 'down_light' : 'up_light')})`;
  }

  changeMotion(part: Partial<MotionSensing>): void {
    const motion = this.state.value?.motion;
    if (motion) this.change({ motion: { ...motion, ...part } });
  }

  changePart(unit: number, change: Partial<PartSteps>): void {
    const parts = this.state.value?.motion?.parts;
    if (parts) this.changeMotion({ parts: parts.map((part, index) => (index === unit ? { ...part, ...change } : part)) });
  }

  openLight(unit: number, { level, temperature }: PartSteps): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    // Also ticks the part: a user who opens its light wants it to take part.
    this.changePart(unit, { isTicked: true });
    this.navigation.navigate('ColorControl', {
      controlId: this.btAddr, isGroup: false, name: this.partName(unit), router: 'RuverizSensor', item: { index: unit }, isHsl: false, level, temperature, deltaUv: 1, onOff: true,
      callback: chosen => this.changePart(unit, { level: chosen.level, ...(chosen.temperature >= 0 && { temperature: BleUtil.qxLevel2Percent(chosen.temperature) }) }),
    });
  }

  openTime(unit: number, { time }: PartSteps): void {
    this.navigation.navigate('EditRuverizSensorTime', { time, name: MessageCatalog.t('unmanned_time'), callback: chosen => this.changePart(unit, chosen) });
  }

  openFinalLevel(unit: number, { finalLevel }: PartSteps): void {
    this.navigation.navigate('RuverizSelectLevel', { level: finalLevel, callback: ({ level }) => this.changePart(unit, { finalLevel: level }) });
  }

  openInterval({ interval }: MotionSensing): void {
    this.navigation.navigate('EditRuverizSensorTime', { time: interval, name: MessageCatalog.t('trigger_time'), callback: ({ time }) => this.changeMotion({ interval: time }) });
  }

  protected override fault({ motion }: Sensing): MessageKey | undefined {
    if (!motion) return 'toast29';
    // The lamp stores motion sensing only together with at least one light.
    return motion.isOn && !motion.parts.some(({ isTicked }) => isTicked) ? 'toast9' : undefined;
  }

  protected async write({ hasLight, motion = freshMotion, period }: Sensing): Promise<boolean | undefined> {
    if (motion.parts.some(({ isTicked, level, finalLevel }) => isTicked && finalLevel >= Math.trunc(level / 2))) {
      // This text takes longer to read than `refuse` shows it.
      toastLong(MessageCatalog.t('ruveriz_tips1'));
      return undefined;
    }
    if (isDemo()) {
      keepInDemo(this.btAddr, IN_DEMO, { hasLight, motion, period });
      return true;
    }
    if (!(await HttpUtil.hasNetwork())) return undefined;
    const hasPlace = await knowPosition();
    if (!this.isMounted) return undefined;
    if (!hasPlace && period && goesByTheSun(period)) return void refuse('rhythm_toast1');
    return setDeskSensing(this.btAddr, { hasLight, motion, period }, hasPlace ? sunTimesOfYear() : undefined);
  }
}

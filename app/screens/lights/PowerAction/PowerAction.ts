import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { BleUtil } from '../../../mesh/BleUtil';
import { confirm } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PowerUpType, readPowerUpState } from '../../../mesh/frames/powerUp';
import { SettingScreen } from '../../SettingScreen';

interface Colour {
  /** Mesh values; -1 when the lamp was last set otherwise. */
  hue: number;
  saturation: number;
  temperature: number;
  deltaUv: number;
  /** Percent. */
  level: number;
}

interface PowerOn extends Colour {
  /** A `PowerUpType`. */
  type: number;
  isHsl: boolean;
  isCtl: boolean;
}

interface Params {
  controlId: string;
  index: number;
  name: string;
  pid: number;
  cid: number;
  powerActionType: number;
  callback: (chosen: { powerActionType: number; powerActionTypeTxt: string }) => void;
}

const names: Record<number, MessageKey> = {
  [PowerUpType.PREVIOUS]: 'power_on_default_action_tips1',
  [PowerUpType.OFF]: 'power_on_default_action_tips2',
  [PowerUpType.ON]: 'power_on_default_action_tips5',
  [PowerUpType.CUSTOM]: 'power_on_default_action_tips3',
};

/** "Customize(Temp50% Level80%)" */
function powerOnText({ type, isHsl, isCtl, hue, temperature, level }: PowerOn): string {
  const t = MessageCatalog.t;
  if (type !== PowerUpType.CUSTOM) return t(names[type]);
  const percent = BleUtil.qxLevel2Percent;
  const colour = isHsl ? `${percent(hue)}% ` : isCtl ? `${t('temperature')}${percent(temperature)}% ` : '';
  return `${t(names[type])}(${colour}${t('level')}${level}%)`;
}

const powerOn = (type: number): PowerOn =>
  ({ type, isHsl: false, isCtl: false, hue: 0, saturation: 0, temperature: 0, deltaUv: 0, level: type === PowerUpType.ON ? 100 : 0 });

/** What a lamp does when its power returns. */
export class PowerAction extends SettingScreen<PowerOn, Params> {
  readonly choices = Object.entries(names)
    .map(([type, name]) => ({ value: Number(type), name: MessageCatalog.t(name) }))
    .filter(({ value }) => value !== PowerUpType.CUSTOM || DeviceFunctionByPidCidUtil.isLevel(this.params.pid, this.params.cid));

  protected read = async () => powerOn(this.params.powerActionType);

  protected write({ type, isHsl, isCtl, hue, saturation, temperature, deltaUv, level }: PowerOn): Promise<boolean> {
    const { btAddr, params: { index } } = this;
    const isSame = (chosen: number, told = chosen) => BleUtil.qxLevel2Percent(told) === BleUtil.qxLevel2Percent(chosen);
    return confirm(btAddr, 'onPowerupStateChanged', () => {
      PowerActionUtil.powerSet(btAddr, index, type, isHsl, isCtl, true, hue, saturation, temperature, deltaUv, BleUtil.percent2Level(level), level > 0);
      PowerActionUtil.getPowerSetting(btAddr, index);
    }, ({ data }) => {
      const state = readPowerUpState(data);
      if (state?.type !== type) return false;
      return isSame(BleUtil.percent2Level(level), state.level) && isSame(temperature, state.temperature) && isSame(hue, state.hue) && isSame(saturation, state.saturation);
    });
  }

  protected override fault({ type, level }: PowerOn): MessageKey | undefined {
    if (!names[type]) return 'toast9';
    return type === PowerUpType.CUSTOM && level === 0 ? 'power_on_default_action_tips4' : undefined;
  }

  protected override accepted(value: PowerOn): void {
    this.params.callback({ powerActionType: value.type, powerActionTypeTxt: powerOnText(value) });
  }

  protected override saved = () => {};

  choose(type: number): void {
    this.change(powerOn(type));
    if (type !== PowerUpType.CUSTOM) return;
    const { controlId, index, name, pid, cid } = this.params;
    const callback = (colour: Colour) => this.change({
      ...colour,
      isHsl: colour.hue !== -1 && DeviceFunctionByPidCidUtil.isHsl(pid, cid),
      isCtl: colour.temperature !== -1 && DeviceFunctionByPidCidUtil.isTemp(pid, cid),
    });
    this.navigation.navigate('ColorControl', { controlId, index, name, isGroup: false, router: 'PowerAction', callback });
  }

  copy(): void {
    const { controlId, index, pid, cid } = this.params;
    const { type: powerActionType, ...colour } = this.state.value!;
    const settingInfo = { ...colour, isLevel: true, onOff: colour.level > 0 };
    this.navigation.navigate('SyncLightSetting', { router: 'PowerAction', type: 'powerAction', controlId, index, pid, cid, powerActionType, settingInfo });
  }
}

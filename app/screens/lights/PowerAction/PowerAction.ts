import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { isDemo } from '../../../core/conditions';
import { isJoined } from '../../../core/guards';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { BleUtil } from '../../../mesh/BleUtil';
import { confirm, keptInDemo } from '../../../mesh/control/ask';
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
  /** `controlId` is a group's id. */
  isGroup?: boolean;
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

  private readonly demoName = `powerOn ${this.params.index}`;

  protected read = async () => keptInDemo<PowerOn>(this.btAddr, this.demoName) ?? powerOn(this.params.powerActionType);

  /** A group has no answer of its own. */
  protected override isReachable(): boolean {
    return this.params.isGroup ? isDemo() || isJoined() : super.isReachable();
  }

  protected async write(value: PowerOn): Promise<boolean> {
    const { type, isHsl, isCtl, hue, saturation, temperature, deltaUv, level } = value;
    const { btAddr, params: { index, isGroup } } = this;
    const state = [type, isHsl, isCtl, true, hue, saturation, temperature, deltaUv, BleUtil.percent2Level(level), level > 0] as const;
    if (isGroup && !isDemo()) {
      PowerActionUtil.groupPowerSet(btAddr, ...state);
      return true;
    }
    const isSame = (chosen: number, told = chosen) => BleUtil.qxLevel2Percent(told) === BleUtil.qxLevel2Percent(chosen);
    return confirm(btAddr, 'onPowerupStateChanged', () => {
      PowerActionUtil.powerSet(btAddr, index, ...state);
      PowerActionUtil.getPowerSetting(btAddr, index);
    }, ({ data }) => {
      const told = readPowerUpState(data);
      if (told?.type !== type) return false;
      return isSame(BleUtil.percent2Level(level), told.level) && isSame(temperature, told.temperature) && isSame(hue, told.hue) && isSame(saturation, told.saturation);
    }, this.demoName, value);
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
    const { controlId, index, name, pid, cid, isGroup = false } = this.params;
    const callback = (colour: Colour) => this.change({
      ...colour,
      isHsl: colour.hue !== -1 && DeviceFunctionByPidCidUtil.isHsl(pid, cid),
      isCtl: colour.temperature !== -1 && DeviceFunctionByPidCidUtil.isTemp(pid, cid),
    });
    this.navigation.navigate('ColorControl', { controlId, index, name, isGroup, router: 'PowerAction', callback });
  }

  copy(): void {
    const { controlId, index, pid, cid } = this.params;
    const { type: powerActionType, ...colour } = this.state.value!;
    const settingInfo = { ...colour, isLevel: true, onOff: colour.level > 0 };
    this.navigation.navigate('SyncLightSetting', { router: 'PowerAction', type: 'powerAction', controlId, index, pid, cid, powerActionType, settingInfo });
  }
}

import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { isDemo } from '../../../core/conditions';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { answerOf, confirm, keptInDemo } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PowerUpType } from '../../../mesh/frames/powerUp';
import { isPowerOn, powerOn, powerOnCommand, powerOnNames, powerOnText, readPowerOn, type PowerOn } from '../../devices/powerOn';
import { SettingScreen } from '../../SettingScreen';

type Colour = Omit<PowerOn, 'type' | 'isHsl' | 'isCtl'>;

interface Lamp {
  controlId: string;
  index: number;
  name: string;
  pid: number;
  cid: number;
}

interface PowerActionParams extends Lamp {
  type: 'powerAction';
  /** `controlId` is a group's id. */
  isGroup?: boolean;
  /** A `PowerUpType`, for groups and the demo home, where no lamp can report it. */
  powerActionType: number;
  callback(chosen: { powerActionType: number; powerActionTypeTxt: string }): void;
}

interface LoadPowerParams extends Lamp {
  type: 'power';
  /** Watts. */
  powerTxt: string | number;
  callback(chosen: { powerTxt: string }): void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    PowerAction: PowerActionParams | LoadPowerParams;
  }
}

/** What a lamp does when its power returns. */
export class PowerAction extends SettingScreen<PowerOn, PowerActionParams> {
  readonly choices = Object.entries(powerOnNames)
    .map(([type, name]) => ({ value: Number(type), name: MessageCatalog.t(name) }))
    .filter(({ value }) => value !== PowerUpType.CUSTOM || DeviceFunctionByPidCidUtil.isLevel(this.params.pid, this.params.cid));

  private readonly demoName = `powerOn ${this.params.index}`;

  protected async read(): Promise<PowerOn | undefined> {
    const { btAddr, demoName, params: { index, isGroup, powerActionType } } = this;
    if (isGroup || isDemo()) return keptInDemo<PowerOn>(btAddr, demoName) ?? powerOn(powerActionType);
    return answerOf(btAddr, 'onPowerupStateChanged', () => PowerActionUtil.getPowerSetting(btAddr, index), ({ data }) => readPowerOn(data));
  }

  protected async write(value: PowerOn): Promise<boolean> {
    const { btAddr, params: { index, isGroup } } = this;
    const state = powerOnCommand(value);
    if (isGroup && !isDemo()) {
      PowerActionUtil.groupPowerSet(btAddr, ...state);
      return true;
    }
    return confirm(btAddr, 'onPowerupStateChanged', () => {
      PowerActionUtil.powerSet(btAddr, index, ...state);
      PowerActionUtil.getPowerSetting(btAddr, index);
    }, ({ data }) => isPowerOn(value, data), this.demoName, value);
  }

  protected override fault({ type, level }: PowerOn): MessageKey | undefined {
    if (!powerOnNames[type]) return 'toast9';
    return type === PowerUpType.CUSTOM && level === 0 ? 'power_on_default_action_tips4' : undefined;
  }

  protected override accepted(value: PowerOn): void {
    this.params.callback({ powerActionType: value.type, powerActionTypeTxt: powerOnText(value) });
  }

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

  override copy(): void {
    const { controlId, index, pid, cid } = this.params;
    this.navigation.navigate('SyncLightSetting', { router: 'PowerAction', type: 'powerAction', controlId, index, pid, cid, settingInfo: this.state.value! });
  }
}

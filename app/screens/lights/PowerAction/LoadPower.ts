import { LightUtil } from '../../../commands/LightUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { MessageKey } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { answerOf, confirm, keptInDemo } from '../../../mesh/control/ask';
import { unitsAt } from '../../../mesh/devices/units';
import { SettingScreen } from '../../SettingScreen';

interface Power {
  /** Watts, as the user types them. */
  power: string;
}

/** More does not fit into the frame. */
const MAX_WATTS = 0xffff;

/** How much a lamp consumes, for its energy management. */
export class LoadPower extends SettingScreen<Power, Extract<ParamsOf<'PowerAction'>, { type: 'power' }>> {
  private readonly demoName = `power ${this.params.index}`;

  protected read = async () => keptInDemo<Power>(this.btAddr, this.demoName) ?? { power: String(this.params.powerTxt) };

  protected async write({ power }: Power): Promise<boolean> {
    const { btAddr, params: { index } } = this;
    // The frame sets the power of all units at once.
    const hasOthers = !isDemo() && unitsAt(btAddr, AppGlobals.UNIT_MASK_ALL).length > 1;
    const known = hasOthers ? await answerOf(btAddr, 'onVendorDataReceived', () => LightUtil.getLightPower(btAddr), LightUtil.readLightPower) : [];
    return !!known && confirm(btAddr, 'onVendorDataReceived', () => {
      LightUtil.setLightPower(btAddr, index, power, known);
      LightUtil.getLightPower(btAddr);
    }, reply => {
      const watts = LightUtil.readLightPower(reply);
      return !!watts && (watts[index] ?? 0) === Number(power);
    }, this.demoName, { power });
  }

  protected override fault = ({ power }: Power): MessageKey | undefined => (/^\d+$/.test(power) && Number(power) <= MAX_WATTS ? undefined : 'power_txt1');

  protected override accepted = ({ power }: Power): void => this.params.callback({ powerTxt: power });

  override copy(): void {
    const { controlId, index, pid, cid } = this.params;
    this.navigation.navigate('SyncLightSetting', { router: 'PowerAction', type: 'power', controlId, index, pid, cid, powerTxt: this.state.value!.power });
  }
}

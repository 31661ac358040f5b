import { LightUtil } from '../../../commands/LightUtil';
import type { MessageKey } from '../../../core/MessageCatalog';
import { confirm } from '../../../mesh/ask';
import { lightPower } from '../../../mesh/frames/lamps';
import { OP_SETTING_RET } from '../../../mesh/frames/operations';
import type { SyncLightSettingParams } from '../../devices/SyncLightSetting';
import { SettingScreen } from '../../SettingScreen';

interface Power {
  /** Watts, as the person types them. */
  power: string;
}

interface Params {
  controlId: string;
  index: number;
  pid: number;
  cid: number;
  powerTxt: string | number;
  callback: (chosen: { powerTxt: string }) => void;
}

/** How much a lamp consumes, for its energy management. */
export class LoadPower extends SettingScreen<Power, Params> {
  protected read = async () => ({ power: String(this.params.powerTxt) });

  protected write({ power }: Power): Promise<boolean> {
    const { btAddr, params: { index } } = this;
    return confirm(btAddr, 'onVendorDataReceived', () => {
      LightUtil.setLightPower(btAddr, index, power);
      LightUtil.getLightPower(btAddr);
    }, ({ opcode, data }) => (opcode & 0xffff) === OP_SETTING_RET && (lightPower.read(data)?.[index] ?? 0) === Number(power));
  }

  protected override fault = ({ power }: Power): MessageKey | undefined => (/^\d+$/.test(power) ? undefined : 'power_txt1');

  protected override saved = ({ power }: Power): void => this.params.callback({ powerTxt: power });

  copied(): SyncLightSettingParams {
    const { controlId, index, pid, cid } = this.params;
    return { router: 'PowerAction', type: 'power', controlId, index, pid, cid, powerTxt: this.state.value!.power };
  }
}

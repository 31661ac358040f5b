import { isDemo } from '../../../core/conditions';
import type { ParamsOf } from '../../../core/routes';
import { MeshUtil } from '../../../home/MeshUtil';
import { answerOf } from '../../../mesh/control/ask';
import { ANSWER_VALUE } from '../../../mesh/frames/setting';
import type { GroupTarget, UnitTarget } from '../../choice/targets';
import { SettingScreen } from '../../SettingScreen';
import { saveFade, sendFade } from '../fadeTime';
import { AT_ONCE } from './Times';

/** The mesh counts up to here in tenths of a second, and beyond in whole ones. */
const FINE_MS = 6200;

const isSame = (told: number, ms: number) => Math.abs(told - ms) < (ms > FINE_MS ? 1000 : 100);

/** The fade time of a lamp, or of all lamps in a group. */
export class FadeTime extends SettingScreen<{ ms: number }, Extract<ParamsOf<'EditTime'>, { tag: 'DeviceSetting' }>> {
  private get target(): UnitTarget | GroupTarget {
    const { btAddr, params: { isGroup, index } } = this;
    return isGroup ? { isGroup, controlId: Number(btAddr), index: 0 } : { isGroup, controlId: btAddr, index };
  }

  protected read = async () => ({ ms: this.params.transitionTime || AT_ONCE });

  protected async write({ ms }: { ms: number }): Promise<boolean> {
    const { btAddr, target } = this;
    const send = () => sendFade([target], ms);
    if (isDemo()) return true;
    if (!target.isGroup) {
      return await answerOf(btAddr, 'onLightDefaultTransitionTimeChanged', () => {
        send();
        MeshUtil.lightnessTimeGet(btAddr, target.index);
      }, ({ status, time }) => ((status & 0xff) === ANSWER_VALUE && isSame(time, ms)) || undefined) === true;
    }
    send();
    return true;
  }

  protected override accepted({ ms }: { ms: number }): void {
    saveFade([this.target], ms);
    this.params.callback(ms);
  }

  override copy(): void {
    const { controlId, index } = this.target;
    this.navigation.navigate('SyncDevices', { router: 'EditTime', controlId, index, transitionTime: this.state.value!.ms });
  }
}

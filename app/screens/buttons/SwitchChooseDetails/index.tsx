import { AppGlobals } from '../../../core/AppGlobals';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import type { ButtonDeviceTarget } from '../../../core/types/vendor';
import { keyOf, type Target } from '../../choice/targets';
import { TargetValues } from '../../choice/TargetValues';
import { ValuesPage } from '../../choice/ValuesPage';

/** The state that a key gives to each of its targets. */
export class SwitchChooseDetails extends TargetValues<ParamsOf<'SwitchChooseDetails'>> {
  protected override readonly route = 'SwitchChooseDetails';

  protected override readonly fixedKeys = new Set(this.params.devices.filter(({ onOff }) => onOff !== undefined).map(keyOf));

  protected override begin(chosen: ButtonDeviceTarget): Target | undefined {
    const target = super.begin(chosen);
    return target && this.showFirstColour(target, chosen);
  }

  openChoice(): void {
    const { apperanceType, roomId } = this.params;
    this.navigation.push('SwitchChooseDevice', {
      apperanceType, roomId, chooseData: this.state.targets!, buttonFun: AppGlobals.BTN_FUNC_CUSTOM, isNew: true, hasValues: true,
      callback: targets => this.choose(targets.filter(target => 'controlId' in target)),
    });
  }

  async done(): Promise<void> {
    if (!(await HttpUtil.hasNetwork()) || !this.isMounted) return;
    this.params.callback([...this.state.targets!], this.params.apperanceType);
    this.navigation.pop(2);
  }
}

const View = ({ screen: page }: ViewProps<SwitchChooseDetails>) => <ValuesPage page={page} title="room_details_txt1" />;

export default screen(SwitchChooseDetails, View);

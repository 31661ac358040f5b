import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { saveLight } from '../../../home/data/lightRecord';
import { MeshUtil } from '../../../home/MeshUtil';
import { ask, write } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { outputCurrent } from '../../../mesh/frames/lamps';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';

type Current = typeof outputCurrent.unset;

interface CurrentSelectParams {
  controlId: string;
  index: number;
  pid: number;
  cid: number;
  /** The lamp's range in percent, if it is known. */
  minBrightness?: number;
  maxBrightness?: number;
  callback(current: number): void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    CurrentSelect: CurrentSelectParams;
  }
}

/** Milliamperes. */
const STEP = 50;

export class CurrentSelect extends SettingScreen<Current, CurrentSelectParams> {
  private readonly maxPower = DeviceFunctionByPidCidUtil.getMaxPower(this.params.pid, this.params.cid);
  readonly currents = Array.from({ length: Math.floor(this.maxPower / STEP) }, (_, i) => this.maxPower - STEP * i);

  protected read = () => ask(this.btAddr, outputCurrent);
  protected write = (value: Current) => write(this.btAddr, outputCurrent, value);
  protected override fault = ({ current }: Current) => (this.currents.includes(current) ? undefined : 'toast9');

  protected override accepted({ current }: Current): void {
    const { btAddr, maxPower, params: { index, minBrightness, maxBrightness, pid, cid, callback } } = this;
    callback(current);
    if (minBrightness !== undefined && maxBrightness !== undefined) {
      MeshUtil.lightnessRangeSet(btAddr, index, minBrightness, maxBrightness, pid, current, maxPower, cid);
    }
    void saveLight(btAddr, index, { current });
  }

  override copy(): void {
    const { controlId, index, pid, cid } = this.params;
    this.navigation.navigate('SyncLightSetting', { router: 'CurrentSelect', controlId, index, pid, cid, settingPara: this.state.value!.current });
  }
}

function CurrentSelectView({ screen: page, state: { value } }: ViewProps<CurrentSelect>) {
  const choices = page.currents.map(current => ({ value: current, name: `${current}mA` }));
  return (
    <SettingPage page={page} title={MessageCatalog.t('current_model_select')}>
      <Choices choices={choices} chosen={value?.current} onChoose={current => page.change({ current })} />
    </SettingPage>
  );
}

export default screen(CurrentSelect, CurrentSelectView);

import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ask, write } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { lightFrequency } from '../../../mesh/frames/lamps';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';

type Frequency = typeof lightFrequency.unset;

interface FrequencySelectParams {
  btAddr: string;
  pid: number;
  cid: number;
  /** Gets kilohertz. */
  callback(frequency: number): void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    FrequencySelect: FrequencySelectParams;
  }
}

const kilohertz = (hertz: number) => Math.floor(hertz / 1000);

export class FrequencySelect extends SettingScreen<Frequency, FrequencySelectParams> {
  readonly frequencies = DeviceFunctionByPidCidUtil.getPwmFreqs(this.params.pid, this.params.cid);

  protected read = () => ask(this.btAddr, lightFrequency);
  protected write = (value: Frequency) => write(this.btAddr, lightFrequency, value);
  protected override fault = ({ frequency }: Frequency) => (this.frequencies.includes(frequency) ? undefined : 'toast9');
  protected override accepted = ({ frequency }: Frequency) => this.params.callback(kilohertz(frequency));
}

function FrequencySelectView({ screen: page, state: { value } }: ViewProps<FrequencySelect>) {
  const t = MessageCatalog.t;
  const choices = page.frequencies.map(hertz => ({ value: hertz, name: `${kilohertz(hertz)}${t('frequency_unit')}` }));
  return (
    <SettingPage page={page} title={t('frequency')}>
      <Choices choices={choices} chosen={value?.frequency} onChoose={frequency => page.change({ frequency })} />
    </SettingPage>
  );
}

export default screen(FrequencySelect, FrequencySelectView);

import { Choices } from '../../../components/SettingRows';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ask, write } from '../../../mesh/control/ask';
import { pinAssignment } from '../../../mesh/frames/lamps';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';
import { rewired, type Wire, type Wiring, wiringChoice, wiringChoices } from '../wiring';

interface PinSettingParams {
  controlId: string;
  index: number;
  pid: number;
  cid: number;
  wire: Wire;
}

declare module '../../../core/routes' {
  interface RouteParams {
    PinSetting: PinSettingParams;
  }
}

interface Output {
  wiring: Wiring;
  choice: number;
}

/** The output of a driver that a light is connected to. */
export class PinSetting extends SettingScreen<Output, PinSettingParams> {
  protected async read(): Promise<Output | undefined> {
    const reported = await ask(this.btAddr, pinAssignment);
    return reported && { ...reported, choice: wiringChoice(reported.wiring, this.params.wire) };
  }

  private pinsFor = ({ wiring, choice }: Output): number[] => rewired(wiring, this.params.wire, choice);

  protected write = (output: Output) => write(this.btAddr, pinAssignment, { pins: this.pinsFor(output) });

  protected override fault = ({ choice }: Output): MessageKey | undefined => (choice < 0 ? 'toast9' : undefined);

  protected override accepted(output: Output): void {
    this.setState({ value: { ...output, wiring: { ...output.wiring, present: this.pinsFor(output) } } });
  }

  override copy(): void {
    const { controlId, index, pid, cid } = this.params;
    this.navigation.navigate('SyncLightSetting', { router: 'PinSetting', controlId, index, pid, cid, pinData: this.state.value!.wiring.present });
  }
}

const PinSettingView = ({ screen: page, state: { value } }: ViewProps<PinSetting>) => (
  <SettingPage page={page} title={MessageCatalog.t('wiring_mode')}>
    {value && <Choices choices={wiringChoices(value.wiring, page.params.wire)} chosen={value.choice} onChoose={choice => page.change({ choice })} />}
  </SettingPage>
);

export default screen(PinSetting, PinSettingView);

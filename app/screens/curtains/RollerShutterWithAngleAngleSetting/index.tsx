import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { CurtainUtil } from '../../../commands/CurtainUtil';
import { refuse } from '../../../core/guards';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { write } from '../../../mesh/control/ask';
import { slatCalibration } from '../../../mesh/frames/curtains';
import { isIos } from '../../../platform/os';
import { typedDegrees } from '../product';

const { t } = MessageCatalog;
/** An iPhone's pad of digits has no key that submits. */
const KEYBOARD = isIos ? 'numbers-and-punctuation' : 'number-pad';
/** The largest value that fits into a motor's frames. */
const MOST_DEGREES = 65535;

interface State {
  /** Degrees that the slats have been turned since the page opened. */
  angle: number;
  up: string;
  down: string;
  isSaving: boolean;
  isSaved: boolean;
}

interface Params {
  name: string;
  btAddr: string;
  pid: number;
  cid: number;
  /** Is called once, whichever way the page closes. */
  callback: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RollerShutterWithAngleAngleSetting: Params;
  }
}

/** Tells a shutter's motor how far its slats turn: the user turns them from closed to open, and the sum is kept. */
export class RollerShutterWithAngleAngleSetting extends Screen<State, Params> {
  state: State = { angle: 0, up: '', down: '', isSaving: false, isSaved: false };

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
  }

  protected override unmounted(): void {
    this.params.callback();
  }

  turn(direction: 'up' | 'down'): void {
    if (this.state.isSaving) return;
    const degrees = typedDegrees(this.state[direction]);
    const angle = this.state.angle + (direction === 'up' ? 1 : -1) * (degrees ?? 0);
    if (degrees === undefined || angle < 0 || angle > MOST_DEGREES) return void refuse('angle_settings_txt1');
    const { setRollerShutterWithAngleUp, setRollerShutterWithAngleDown } = CurtainUtil;
    (direction === 'up' ? setRollerShutterWithAngleUp : setRollerShutterWithAngleDown)(this.params.btAddr, degrees);
    this.setState({ angle });
  }

  async save(): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser()) return;
    this.setState({ isSaving: true });
    const isSaved = await write(this.params.btAddr, slatCalibration, { value: this.state.angle });
    if (!this.isMounted) return;
    this.setState({ isSaving: false, isSaved });
    if (!isSaved) refuse('toast29');
  }

  copy(): void {
    const { btAddr } = this.params;
    this.navigation.goBack();
    this.navigation.navigate('SyncCurtainSetting', { btAddr, settingPara: this.state.angle });
  }
}

function RollerShutterWithAngleAngleSettingView({ screen: page, state: { angle, up, down, isSaving, isSaved } }: ViewProps<RollerShutterWithAngleAngleSetting>) {
  const close = () => page.navigation.goBack();
  const field = (name: MessageKey, direction: 'up' | 'down', value: string) => (
    <FieldRow
      name={t(name)} value={value} placeholder={t('angle_settings_txt1')} keyboardType={KEYBOARD}
      onChangeText={text => page.setState({ [direction]: text })} onSubmit={() => page.turn(direction)}
    />
  );
  const save = <Button title={t('save_the_angular_stroke')} isBusy={isSaving} onPress={() => void page.save()} />;
  return (
    <Page title={t('angle_settings')} scrolls foot={save}>
      <Section>
        <ListRow title={t('angle')} value={String(angle)} />
        {field('turn_page', 'up', up)}
        {field('turn_page_down', 'down', down)}
      </Section>
      {isSaved && (
        <Dialog
          message={t('angular_stroke_tips1')}
          onClose={close}
          buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('next_step'), kind: 'main', onPress: () => page.copy() }]}
        />
      )}
    </Page>
  );
}

export default screen(RollerShutterWithAngleAngleSetting, RollerShutterWithAngleAngleSettingView);

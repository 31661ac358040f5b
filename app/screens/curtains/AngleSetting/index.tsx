import { FieldRow } from '../../../components/FieldRow';
import { Section } from '../../../components/Section';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';
import { defaultAngle, offeredAngles } from '../defaultAngle';
import { slatRange, typedDegrees } from '../product';

const { t } = MessageCatalog;
const NONE = -1;

interface Angle {
  /** One of those offered, in degrees, or none. */
  offered: number;
  /** Any other, as the user types it. */
  typed: string;
}

interface Params {
  btAddr: string;
  /** The present one, in degrees. */
  angle: number;
  pid: number;
  cid: number;
  callback: (degrees: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AngleSetting: Params;
  }
}

/** How a motor turns its slats when it has opened or closed. */
export class AngleSetting extends SettingScreen<Angle, Params> {
  private readonly maxDegrees = slatRange(this.params);
  readonly offers = offeredAngles(this.params);

  protected read = async () => this.shown(this.params.angle);

  private shown(angle: number): Angle {
    return this.offers.includes(angle) ? { offered: angle, typed: '' } : { offered: NONE, typed: String(angle) };
  }

  private degrees({ offered, typed }: Angle): number | undefined {
    return offered === NONE ? typedDegrees(typed) : offered;
  }

  protected override fault = (value: Angle) => ((this.degrees(value) ?? Infinity) > this.maxDegrees ? 'please_enter_percent' : undefined);

  protected write = (value: Angle) => defaultAngle(this.params).write({ degrees: this.degrees(value)! });

  protected override accepted = (value: Angle): void => this.params.callback(this.degrees(value)!);

  choose(degrees: number): void {
    this.change({ offered: degrees === this.state.value?.offered ? NONE : degrees, typed: '' });
  }

  type(typed: string): void {
    this.change(typed ? { typed, offered: NONE } : { typed });
  }
}

function AngleSettingView({ screen: page, state: { value } }: ViewProps<AngleSetting>) {
  const choices = page.offers.map((degrees, index) => ({ value: degrees, name: index === 0 ? t('default') : `${degrees}°` }));
  return (
    <SettingPage page={page} title={t('default_angle')}>
      <Choices choices={choices} chosen={value?.offered} onChoose={degrees => page.choose(degrees)} />
      <Section>
        <FieldRow
          name={t('customize')} value={value?.typed ?? ''} placeholder={t('default_angle_txt1')} keyboardType="number-pad"
          onChangeText={text => page.type(text)}
        />
      </Section>
    </SettingPage>
  );
}

export default screen(AngleSetting, AngleSettingView);

import { FieldRow } from '../../../components/FieldRow';
import { Section } from '../../../components/Section';
import { Choices } from '../../../components/SettingRows';
import { CurtainUtil } from '../../../commands/CurtainUtil';
import { PowerActionUtil } from '../../../commands/PowerActionUtil';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SLATS } from '../../../home/scenes/sceneRows';
import { confirm, keptInDemo } from '../../../mesh/control/ask';
import { powerUpFrames } from '../../../mesh/frames/powerUp';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';
import { slatRange, typedDegrees } from '../product';

const { t } = MessageCatalog;
const FULL = 65535;
const NONE = -1;

interface Angle {
  /** One of those offered, in degrees, or none. */
  offered: number;
  /** Any other, as the person types it. */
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
  /** The first is the one that motors come with. */
  readonly offers = this.maxDegrees === 90 ? [0, 30, 90] : [90, 0, 180];
  private readonly demoName = 'slats';

  protected read = async () => keptInDemo<Angle>(this.btAddr, this.demoName) ?? this.shown(this.params.angle);

  private shown(angle: number): Angle {
    return this.offers.includes(angle) ? { offered: angle, typed: '' } : { offered: NONE, typed: String(angle) };
  }

  private degrees({ offered, typed }: Angle): number | undefined {
    return offered === NONE ? typedDegrees(typed) : offered;
  }

  protected override fault = (value: Angle) => ((this.degrees(value) ?? FULL) > this.maxDegrees ? 'please_enter_percent' : undefined);

  protected write(value: Angle): Promise<boolean> {
    const level = Math.trunc((FULL * this.degrees(value)!) / this.maxDegrees);
    return confirm(this.btAddr, 'onPowerupStateChanged', () => {
      CurtainUtil.setCurtainAngle(this.btAddr, SLATS, level);
      PowerActionUtil.getPowerSetting(this.btAddr, SLATS);
    }, ({ data }) => powerUpFrames.level.read(data)?.level === level, this.demoName, value);
  }

  protected override accepted = (value: Angle): void => this.params.callback(this.degrees(value)!);

  choose(degrees: number): void {
    this.change({ offered: degrees === this.state.value?.offered ? NONE : degrees, typed: '' });
  }

  type(typed: string): void {
    this.change(typed ? { typed, offered: NONE } : { typed });
  }
}

function AngleSettingView({ screen: page, state: { value } }: ViewProps<AngleSetting>) {
  const choices = page.offers.map((degrees, place) => ({ value: degrees, name: place === 0 ? t('default') : `${degrees}°` }));
  return (
    <SettingPage page={page} title={t('default_angle')} action="add_home_txt1">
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

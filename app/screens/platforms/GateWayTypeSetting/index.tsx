import { Choices } from '../../../components/SettingRows';
import { gatewaySystem, MULTI_GATEWAY, SINGLE_GATEWAY } from '../../../commands/gatewaySystem';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { write } from '../../../mesh/control/ask';
import { gatewayBaudRate } from '../../../mesh/frames/gateways';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';

interface TypeParams {
  btAddr: string;
  type: 'gatewayType' | 'baudRate';
  /** The present one; 0 while it is unknown. */
  value: number;
  /** Called when the gateway has accepted another value. */
  callback: (value: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    GateWayTypeSetting: TypeParams;
  }
}

const BAUD_RATES = [115_200, 916_000];
const TYPES = [SINGLE_GATEWAY, MULTI_GATEWAY];

export class GateWayTypeSetting extends SettingScreen<{ chosen: number }, TypeParams> {
  readonly isBaudRate = this.params.type !== 'gatewayType';

  protected read = async () => ({ chosen: this.params.value });
  /** The gateway's present value may not be among the choices. */
  protected override fault = ({ chosen }: { chosen: number }) => ((this.isBaudRate ? BAUD_RATES : TYPES).includes(chosen) ? undefined : 'toast9');
  protected write = ({ chosen }: { chosen: number }) =>
    (this.isBaudRate ? write(this.btAddr, gatewayBaudRate, { baudRate: chosen }) : gatewaySystem.setAppId(chosen));
  protected override accepted = ({ chosen }: { chosen: number }) => this.params.callback(chosen);
}

function GateWayTypeSettingView({ screen: page, state: { value } }: ViewProps<GateWayTypeSetting>) {
  const { t } = MessageCatalog;
  const choices = page.isBaudRate
    ? BAUD_RATES.map(rate => ({ value: rate, name: String(rate) }))
    : [{ value: SINGLE_GATEWAY, name: t('single_gateway') }, { value: MULTI_GATEWAY, name: t('multi_gateway') }];
  return (
    <SettingPage page={page} title={t(page.isBaudRate ? 'baud_rate' : 'type')}>
      <Choices choices={choices} chosen={value?.chosen} onChoose={chosen => page.change({ chosen })} />
    </SettingPage>
  );
}

export default screen(GateWayTypeSetting, GateWayTypeSettingView);

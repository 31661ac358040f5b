import { Section } from '../../../components/Section';
import { climateGateway } from '../../../commands/climateGateway';
import { refuse } from '../../../core/guards';
import { screen, type ViewProps } from '../../../core/Screen';
import { AddressRows, ConnectionRow, GatewayPage } from '../GatewayPage';
import { GatewayScreen, placeFault } from '../GatewayScreen';

interface Address {
  ip: string;
  port: string;
}

interface Params extends Address {
  isAdd: boolean;
  /** Called after each change, so that the address is kept however the page closes. */
  callback: (address: Address) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    OrvaneIpSetting: Params;
  }
}

interface State extends Address {
  /** Undefined until the home gateway has reported it. */
  isOnline?: boolean;
  isBusy: boolean;
}

/** Address at which the home gateway finds the Orvane gateway, and whether it is connected. */
export class OrvaneIpSetting extends GatewayScreen<State, Params> {
  state: State = { ip: this.params.ip, port: this.params.port, isBusy: false };

  protected override mounted(): void {
    super.mounted();
    void this.load();
  }

  private async load(): Promise<void> {
    const { ip, port } = this.state;
    const reported = await climateGateway.orvaneAddress();
    if (!this.isMounted) return;
    this.setState({ isOnline: !!reported?.status });
    // What the user has typed meanwhile stays.
    if (reported?.ip && this.state.ip === ip && this.state.port === port) this.show({ ip: reported.ip, port: reported.port });
  }

  show(change: Partial<Address>): void {
    this.setState(change);
    const { ip, port } = this.state;
    this.params.callback({ ip, port });
  }

  async done(): Promise<void> {
    const { ip, port } = this.state;
    const fault = placeFault({ ip, port });
    if (fault) return void refuse(fault);
    if (await this.change(steps => steps.accepted(climateGateway.setAddress({ ip, port, type: 'ovd8' })))) this.navigation.goBack();
  }
}

const OrvaneIpSettingView = ({ screen: page, state: { ip, port, isOnline } }: ViewProps<OrvaneIpSetting>) => (
  <GatewayPage page={page}>
    <Section>
      <AddressRows ip={ip} port={port} onChange={change => page.show(change)} />
      {!page.params.isAdd && <ConnectionRow isOnline={isOnline} />}
    </Section>
  </GatewayPage>
);

export default screen(OrvaneIpSetting, OrvaneIpSettingView);

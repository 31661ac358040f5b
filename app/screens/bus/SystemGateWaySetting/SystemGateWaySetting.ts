import { readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { changeBus, systemNamed, withGateway, type BusGatewaySettings } from '../busDocument';

interface SystemGateWaySettingParams {
  /** Name of the bus system. */
  name: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SystemGateWaySetting: SystemGateWaySettingParams;
  }
}

const ADDRESS_PARTS = 4;

/** Name, id and IP address of a bus system's gateway. */
export class SystemGateWaySetting extends Screen<BusGatewaySettings, SystemGateWaySettingParams> {
  state: BusGatewaySettings = { gatewayName: '', gatewayId: '', gatewayIp: '' };

  protected override mounted(): void {
    const document = readJson('busSystem');
    const system = document && systemNamed(document, this.params.name);
    if (!system) return;
    const { gatewayName, gatewayId, gatewayIp } = system;
    this.setState({ gatewayName, gatewayId, gatewayIp });
  }

  finish(): void {
    const { state } = this;
    if (!state.gatewayName) return void refuse('bus_system_tips2');
    if (String(state.gatewayIp).split('.').length !== ADDRESS_PARTS) return void refuse('bus_system_tips4');
    if (!changeBus(document => withGateway(document, this.params.name, state))) return;
    events.emit('update_gateway_info', 0);
    this.navigation.goBack();
  }
}

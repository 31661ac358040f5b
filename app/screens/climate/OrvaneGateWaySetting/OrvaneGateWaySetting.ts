import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { hasGateway } from '../../../core/conditions';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import type { AirUnitName } from '../../../core/types/gateway';
import type { HomeAirSystem } from '../../../core/types/home';
import { SaveLocalUtil } from '../../../home/data/SaveLocalUtil';
import type { Steps } from '../../../home/data/Steps';
import { GatewayScreen, placeFault } from '../GatewayScreen';

interface Params {
  /** Without one, a new gateway is added. */
  item?: HomeAirSystem;
  systemType: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    OrvaneGateWaySetting: Params;
  }
}

interface State {
  name: string;
  ip: string;
  port: string;
  /** Undefined until the home gateway has reported them. */
  panels?: readonly AirUnitName[];
  hasLoadFailed: boolean;
  isBusy: boolean;
}

/** The home's Orvane gateway: its record on the server, where the home gateway reaches it, and the panels behind it. */
export class OrvaneGateWaySetting extends GatewayScreen<State, Params> {
  state: State = {
    name: this.params.item?.name ?? '', ip: this.params.item?.gatewayIp ?? '', port: this.params.item?.port ?? '',
    panels: this.params.item ? undefined : [], hasLoadFailed: false, isBusy: false,
  };

  protected override mounted(): void {
    super.mounted();
    if (!this.params.item) return;
    void this.loadAddress();
    void this.loadPanels();
  }

  private async loadAddress(): Promise<void> {
    const { ip, port } = this.state;
    const reported = await climateGateway.orvaneAddress();
    // Keeps what the user has changed meanwhile, and an address that the home gateway hasn't received yet.
    if (reported?.ip && this.state.ip === ip && this.state.port === port) this.setState({ ip: reported.ip, port: reported.port });
  }

  async loadPanels(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const panels = await climateGateway.panels.read();
    this.setState(panels ? { panels } : { hasLoadFailed: true });
  }

  openAddress(): void {
    const { ip, port } = this.state;
    this.navigation.navigate('OrvaneIpSetting', { ip, port, isAdd: !this.params.item, callback: address => this.setState(address) });
  }

  openPanel(item?: AirUnitName): void {
    const others = () => (this.state.panels ?? []).filter(({ id }) => id !== item?.id);
    this.navigation.navigate('OrvaneSetting', {
      item, taken: others().map(({ id }) => id), callback: saved => this.setState({ panels: saved ? [...others(), saved] : others() }),
    });
  }

  async done(): Promise<void> {
    const { state: { name, ip, port }, params: { item } } = this;
    if (!name.trim()) return void refuse('modal_txt7');
    const fault = placeFault({ ip, port });
    if (fault) return void refuse(fault);
    const isDone = await this.change(async steps => {
      await steps.needed(item ? AirSystemService.updateOrvaneGateway(item.uid, name, ip, port) : AirSystemService.addOrvaneGateway(name, ip, port));
      events.emit('update_gateway_info', AppGlobals.SYSTEM_ORVANE);
    });
    if (isDone) this.navigation.goBack();
  }

  async delete(): Promise<void> {
    const isDone = await this.change(async steps => {
      await this.reachable(steps);
      await this.unregister(steps);
      if (hasGateway()) await this.disconnect(steps);
    });
    if (isDone) this.navigation.goBack();
  }

  private async disconnect(steps: Steps): Promise<void> {
    await steps.accepted(!!await climateGateway.bindings.change(entries => entries.filter(({ type }) => type !== 'ovd8')));
    await steps.accepted(!!await climateGateway.panels.change(() => []));
    await steps.accepted(climateGateway.setAddress({ ip: '', port: '', type: 'ovd8' }));
  }

  private async unregister(steps: Steps): Promise<void> {
    const { uid } = this.params.item!;
    await this.forgotten(steps, uid, HomeApiV5Table.airSystemDelete({ uid }));
    SaveLocalUtil.deleteHomeAirSystem(AppGlobals.SYSTEM_ORVANE);
    events.emit('update_gateway_info', AppGlobals.SYSTEM_ORVANE);
    // The panels have records of their own.
    void AirSystemService.deleteSystemDevices(AppGlobals.SYSTEM_ORVANE);
  }
}

import { AirSystemConsts, hasManyIraccSystems } from '../../../cloud/AirSystemConsts';
import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { hasGateway } from '../../../core/conditions';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { editHome, readHome } from '../../../core/homeDocuments';
import type { HomeAirSystem } from '../../../core/types/home';
import type { Steps } from '../../../home/data/Steps';
import { GatewayScreen, placeFault } from '../GatewayScreen';

interface Params {
  /** Without one, a new gateway is added. */
  item?: HomeAirSystem;
  /** "air" or "newAir". */
  systemType: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirGateWaySetting: Params;
  }
}

interface Address {
  ip: string;
  port: string;
}

interface Entry extends Address {
  name: string;
}

interface State extends Entry {
  /** Undefined until the home gateway has reported it. */
  isOnline?: boolean;
  isBusy: boolean;
}

const { IRACC_SYSTEM1, IRACC_SYSTEM2 } = AirSystemConsts;
const addressOf = ({ gatewayIp, ip, port }: Partial<HomeAirSystem> = {}): Address => ({ ip: gatewayIp ?? ip ?? '', port: port ?? '' });

/** A gateway of air conditioners or of fresh air: its record on the server and, for air conditioners, its address for the home gateway. */
export class AirGateWaySetting extends GatewayScreen<State, Params> {
  state: State = { name: this.params.item?.name ?? '', ...addressOf(this.params.item), isBusy: false };

  /** The server's record. If the gateway is new, or only the home gateway knows it, "Done" creates the record. */
  private record: Pick<HomeAirSystem, 'uid' | 'type'> | undefined = this.params.item?.uid ? this.params.item : undefined;
  /** The address that the home gateway has, once it is known. */
  private reached?: Address;

  protected override mounted(): void {
    super.mounted();
    void this.load();
  }

  /** Only the server knows of fresh air. */
  private get isBehindGateway(): boolean {
    return this.params.systemType === AppGlobals.SYSTEM_AIR;
  }

  /** The name can't change later, as requests refer to the gateway by it. */
  get isNameFixed(): boolean {
    return !!(this.params.item ?? this.record);
  }

  private async load(): Promise<void> {
    const { item } = this.params;
    if (!item) return;
    const told = this.isBehindGateway ? await this.askGateway(item) : undefined;
    if (!told) return this.setState({ isOnline: false });
    this.reached = { ip: told.ip, port: told.port };
    const shown = addressOf(item);
    // Keeps what the user has typed meanwhile, and an address that the gateway hasn't received yet.
    const kept = (name: 'ip' | 'port') => (told.ip && this.state[name] === shown[name] ? told[name] : this.state[name]);
    this.setState({ ip: kept('ip'), port: kept('port'), isOnline: told.isOnline });
  }

  private async askGateway({ name, type }: HomeAirSystem): Promise<(Address & { isOnline: boolean }) | undefined> {
    if (type === IRACC_SYSTEM1) {
      const reported = await climateGateway.iraccAddress();
      return reported && { ...reported, isOnline: reported.status };
    }
    const reported = (await climateGateway.gateways2.read())?.find(gateway => gateway.name === name);
    return reported && { ...reported, isOnline: !!reported.conn };
  }

  async done(): Promise<void> {
    // "Hall" and "Hall " would be two gateways that nobody can tell apart.
    if (!this.isNameFixed) this.setState({ name: this.state.name.trim() });
    const { name, ip, port } = this.state;
    const { item, systemType } = this.params;
    if (!name.trim()) return void refuse('modal_txt7');
    const fault = placeFault({ ip, port });
    if (fault) return void refuse(fault);
    if (!this.record && readHome('homeAirSystem')?.airSystems.some(other => other.systemType === systemType && other.name === name)) return void refuse('bus_system_tips1');
    const isDone = await this.change(async steps => {
      await this.register(steps, { name, ip, port });
      events.emit('update_gateway_info', systemType);
      await steps.accepted(this.connect({ name, ip, port }));
    });
    if (!isDone) return;
    this.navigation.goBack();
    // The new gateway's units appear there some seconds later.
    if (!item) this.navigation.navigate('AirSystem', { name, systemType, tag: 'AirGateWaySetting' });
  }

  /** A second "Done" updates the record that the first one has created. */
  private async register(steps: Steps, { name, ip, port }: Entry): Promise<void> {
    if (this.record) return void (await steps.needed(AirSystemService.updateAir(this.record.uid, name, ip, port, this.record.type)));
    const type = this.isBehindGateway && hasManyIraccSystems() ? IRACC_SYSTEM2 : IRACC_SYSTEM1;
    const { uid } = await steps.needed<{ uid: string }>(this.isBehindGateway ? AirSystemService.addAir(name, ip, port) : AirSystemService.addNewAir(name, ip, port));
    this.record = { uid, type };
  }

  /** Sends the address to the home gateway, unless it already has it. */
  private async connect(entry: Entry): Promise<boolean> {
    const { name, ip, port } = entry;
    if (!this.isBehindGateway) return true;
    if (this.record?.type === IRACC_SYSTEM2) {
      return !!(await climateGateway.gateways2.change(gateways => (
        gateways.some(known => known.name === name) ? gateways.map(known => (known.name === name ? { ...known, ...entry } : known)) : [...gateways, entry]
      )));
    }
    if (this.reached?.ip === ip && this.reached.port === port) return true;
    // The home gateway doesn't report whether this has worked.
    if (!this.params.item) await climateGateway.addIracc(ip, port);
    return climateGateway.setAddress({ ip, port, type: 'iracc' });
  }

  async delete(): Promise<void> {
    const isDone = await this.change(async steps => {
      if (this.isBehindGateway) await this.reachable(steps);
      await this.unregister(steps);
      await steps.accepted(this.disconnect());
      const { uid, name } = this.params.item!;
      if (!uid) void AirSystemService.deleteUnitsBehind(name);
    });
    if (isDone) this.navigation.goBack();
  }

  private async unregister(steps: Steps): Promise<void> {
    const { uid, name, type, systemType } = this.params.item!;
    await this.forgotten(steps, uid, type === IRACC_SYSTEM2 ? HomeApiV5Table.airSystem2Delete({ homeUid: AppGlobals.UUID, name }) : HomeApiV5Table.airSystemDelete({ uid }));
    editHome('homeAirSystem', document => {
      document.airSystems = document.airSystems.filter(gateway => gateway.uid !== uid);
    });
    events.emit('update_gateway_info', systemType);
    const isLast = readHome('homeAirSystem')?.airSystems.every(other => other.type !== type || other.systemType !== systemType);
    // First-generation units have their own records.
    if (type === IRACC_SYSTEM1 && isLast) void AirSystemService.deleteSystemDevices(systemType);
  }

  private async disconnect(): Promise<boolean> {
    const { name, type } = this.params.item!;
    if (!this.isBehindGateway || !hasGateway()) return true;
    if (type === IRACC_SYSTEM1) return climateGateway.setAddress({ ip: '', port: '', type: 'iracc' });
    return !!(await climateGateway.gateways2.change(gateways => gateways.filter(gateway => gateway.name !== name)));
  }
}

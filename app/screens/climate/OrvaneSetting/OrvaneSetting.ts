import { AirSystemService } from '../../../cloud/services/AirSystemService';
import { climateGateway } from '../../../commands/climateGateway';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import type { AirUnit } from '../../../core/types/air';
import type { AirBinding, AirUnitName } from '../../../core/types/gateway';
import { GatewayScreen } from '../GatewayScreen';

interface Params {
  /** Without one, a new panel is added. */
  item?: AirUnitName;
  /** Numbers of the gateway's other panels. */
  taken: readonly number[];
  /** Called with the saved panel, or without one after it was deleted. */
  callback: (saved?: AirUnitName) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    OrvaneSetting: Params;
  }
}

interface State {
  name: string;
  /** The panel's number on the Orvane gateway, as typed. */
  deviceId: string;
  /** Units that the panel controls. Undefined until the home gateway has reported them. */
  units?: readonly Pick<AirUnit, 'id' | 'name'>[];
  hasLoadFailed: boolean;
  isBusy: boolean;
}

/** The panels on the mesh have their entries in the same list, all under the number 0. */
const isOfPanel = (id: number) => (entry: AirBinding) => entry.type === 'ovd8' && entry.index === id;

/** One Orvane panel: its name, its number, and the air units that it drives. */
export class OrvaneSetting extends GatewayScreen<State, Params> {
  state: State = {
    name: this.params.item?.name ?? '', deviceId: String(this.params.item?.id ?? ''), units: this.params.item ? undefined : [],
    hasLoadFailed: false, isBusy: false,
  };

  protected override mounted(): void {
    super.mounted();
    void this.load();
  }

  async load(): Promise<void> {
    const { item } = this.params;
    if (!item) return;
    this.setState({ hasLoadFailed: false });
    const [bindings, names] = await Promise.all([climateGateway.bindings.read(), climateGateway.names.read()]);
    if (!bindings) return this.setState({ hasLoadFailed: true });
    const driven = bindings.find(isOfPanel(item.id))?.iraccIndex ?? [];
    this.setState({ units: driven.map(id => ({ id, name: names?.find(unit => unit.id === id)?.name || String(id) })) });
  }

  chooseUnits(): void {
    const { units } = this.state;
    if (units) this.navigation.navigate('OrvaneChooseAir', { data: units, callback: units => this.setState({ units }) });
  }

  async done(): Promise<void> {
    const { name, deviceId, units } = this.state;
    if (!name.trim()) return void refuse('modal_txt7');
    if (!/^\d+$/.test(deviceId.trim())) return void refuse('bus_system_tips5');
    // If saved before they are loaded, all units would be removed from the panel.
    if (!units) return void refuse('toast29');
    const { item, taken, callback } = this.params;
    // The new panel would replace the other one.
    if (taken.includes(Number(deviceId))) return void refuse('device_id_exists');
    const saved = { id: Number(deviceId), name, roomId: item?.roomId ?? 0 };
    const isOwn = isOfPanel(saved.id);
    const iraccIndex = units.map(({ id }) => Number(id));
    const isDone = await this.change(async steps => {
      await steps.accepted(!!await climateGateway.bindings.change(entries => (
        entries.some(isOwn) ? entries.map(entry => (isOwn(entry) ? { ...entry, iraccIndex } : entry)) : [...entries, { type: 'ovd8', index: saved.id, iraccIndex }]
      )));
      await steps.accepted(!!await climateGateway.panels.change(panels => [...panels.filter(({ id }) => id !== item?.id && id !== saved.id), saved]));
      await steps.needed(AirSystemService.addOrvane(saved.id, name, saved.roomId));
      callback(saved);
    });
    if (isDone) this.navigation.goBack();
  }

  /** Deletes the panel that was opened, even if another number has been typed. */
  async delete(): Promise<void> {
    const { id } = this.params.item!;
    const isOwn = isOfPanel(id);
    const isDone = await this.change(async steps => {
      await steps.accepted(!!await climateGateway.bindings.change(entries => entries.filter(entry => !isOwn(entry))));
      await steps.accepted(!!await climateGateway.panels.change(panels => panels.filter(panel => panel.id !== id)));
      this.params.callback();
      void AirSystemService.deleteDeviceById(id, AppGlobals.SYSTEM_ORVANE).then(() => events.emit('update_gateway_info', AppGlobals.SYSTEM_ORVANE));
    });
    if (isDone) this.navigation.goBack();
  }
}

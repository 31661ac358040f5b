import { readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { BusModuleEntry, BusSystemEntry } from '../../../core/types/bus';
import { changeBus, systemNamed, UNSET, withModule, withoutSystem } from '../busDocument';

interface SystemSettingParams {
  name: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SystemSetting: SystemSettingParams;
  }
}

interface SystemSettingState {
  system?: BusSystemEntry;
  dialog?: 'kind' | 'delete';
}

/** One bus system: its gateway and its modules. */
export class SystemSetting extends Screen<SystemSettingState, SystemSettingParams> {
  state: SystemSettingState = {};

  protected override mounted(): void {
    this.on('update_gateway_info', () => this.load());
    this.load();
  }

  load(): void {
    const document = readJson('busSystem');
    this.setState({ system: document && systemNamed(document, this.params.name) });
  }

  closeDialog(): void {
    this.setState({ dialog: undefined });
  }

  openGateway(): void {
    this.navigation.navigate('SystemGateWaySetting', { name: this.params.name });
  }

  openModule({ type: moduleType, name: moduleName, moduleId }: BusModuleEntry): void {
    const { gatewayId } = this.state.system!;
    this.navigation.navigate('ModuleSetting', { name: this.params.name, moduleType, moduleName, moduleId, gatewayId });
  }

  askForKind(): void {
    const { gatewayId = UNSET } = this.state.system ?? {};
    if (gatewayId === UNSET) refuse('bus_system_tips6');
    else this.setState({ dialog: 'kind' });
  }

  addModule(type: number): void {
    changeBus(document => withModule(document, this.params.name, type));
    this.load();
  }

  delete(): void {
    this.closeDialog();
    if (!changeBus(document => withoutSystem(document, this.params.name))) return;
    toastShort(MessageCatalog.t('toast28'));
    events.emit('delete_system', 0);
    this.navigation.goBack();
  }
}

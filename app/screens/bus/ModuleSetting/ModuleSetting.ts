import { readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { BusChannelRecord, BusDocument, BusId } from '../../../core/types/bus';
import { changeBus, channelsOf, idText, UNSET, withoutModule, withSavedModule, type ModulePlace } from '../busDocument';

interface ModuleSettingParams {
  /** Name of the bus system. */
  name: string;
  moduleType: number;
  moduleName: string;
  /** `UNSET` until the module is first saved. */
  moduleId: BusId;
  gatewayId: BusId;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ModuleSetting: ModuleSettingParams;
  }
}

interface ModuleSettingState {
  name: string;
  moduleId: string;
  channels: BusChannelRecord[];
  isDeleting: boolean;
}

/** A relay or dimming module: its name, its id, and which of its channels are left off the page of devices. */
export class ModuleSetting extends Screen<ModuleSettingState, ModuleSettingParams> {
  state: ModuleSettingState = { name: '', moduleId: '', channels: [], isDeleting: false };

  /** Identifies the module as it is in the document until this page saves. */
  private get place(): ModulePlace {
    const { name: systemName, moduleId, moduleType: apperanceType } = this.params;
    return { systemName, moduleId, apperanceType };
  }

  protected override mounted(): void {
    const { moduleName: name, moduleId, gatewayId } = this.params;
    const document = readJson('busSystem');
    this.setState({ name, moduleId: idText(moduleId), channels: document ? channelsOf(document, this.place, gatewayId) : [] });
  }

  toggle(channel: BusChannelRecord): void {
    this.setState({ channels: this.state.channels.map(other => (other === channel ? { ...other, isLoad: !other.isLoad } : other)) });
  }

  finish(): void {
    const { state, place } = this;
    if (place.moduleId === UNSET && !state.moduleId) return void refuse('bus_system_tips5');
    this.change(document => withSavedModule(document, place, state));
  }

  delete(): void {
    this.setState({ isDeleting: false });
    this.change(document => withoutModule(document, this.place));
  }

  private change(change: (document: BusDocument) => BusDocument): void {
    // On a busy phone, the second tap of a double tap may arrive after the page has closed.
    if (!this.isMounted || !changeBus(change)) return;
    toastShort(MessageCatalog.t('toast28'));
    events.emit('update_gateway_info', 0);
    this.navigation.goBack();
  }
}

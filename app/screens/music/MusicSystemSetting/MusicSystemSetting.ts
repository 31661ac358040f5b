import { musicAddress, musicHost, musicSystems } from '../../../commands/musicSystems';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { MusicSystem } from '../../../core/types/gateway';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { closeWithHome } from '../../closeWithHome';

interface Params {
  /** Without one, a new system is added. */
  item?: MusicSystem;
}

declare module '../../../core/routes' {
  interface RouteParams {
    MusicSystemSetting: Params;
  }
}

interface State {
  name: string;
  host: string;
  isDeleting: boolean;
}

const UUID_LENGTH = 6;

/** One background-music system: its name, and where the home gateway reaches it. */
export class MusicSystemSetting extends Screen<State, Params> {
  state: State = { name: this.params.item?.name ?? '', host: musicHost(this.params.item?.ip ?? ''), isDeleting: false };

  /** One for the page's whole life: a gateway that took the system without an answer gets no second one. */
  private readonly uuid = this.params.item?.uuid ?? BleUtil.randomString(UUID_LENGTH);

  protected override mounted(): void {
    closeWithHome(this);
  }

  async done(): Promise<void> {
    const { name, host } = this.state;
    if (!name.trim()) return void refuse('modal_txt7');
    if (!musicHost(host)) return void refuse('gateway_tips1');
    const { uuid } = this;
    const changes = { ip: musicAddress(host), name };
    await this.change(systems => {
      if (systems.some(system => system.uuid === uuid)) return systems.map(system => (system.uuid === uuid ? { ...system, ...changes } : system));
      // One that was deleted elsewhere does not come back.
      return this.params.item ? undefined : [...systems, { uuid, ...changes }];
    });
  }

  askToDelete(): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ isDeleting: true });
  }

  async delete(): Promise<void> {
    this.setState({ isDeleting: false });
    await this.change(systems => systems.filter(({ uuid }) => uuid !== this.uuid));
  }

  private async change(edit: (systems: MusicSystem[]) => MusicSystem[] | undefined): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const isAccepted = await musicSystems.change(edit);
    if (!this.isMounted) return;
    if (!isAccepted) return void refuse('toast29');
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }
}

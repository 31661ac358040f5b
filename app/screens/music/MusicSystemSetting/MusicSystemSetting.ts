import { musicAddress, musicHost, musicSystems } from '../../../commands/musicSystems';
import { refuse } from '../../../core/guards';
import type { MusicSystem } from '../../../core/types/gateway';
import { BleUtil } from '../../../mesh/BleUtil';
import { GatewayScreen } from '../../climate/GatewayScreen';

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
  isBusy: boolean;
}

const UUID_LENGTH = 6;

/** One background-music system: its name, and where the home gateway reaches it. */
export class MusicSystemSetting extends GatewayScreen<State, Params> {
  state: State = { name: this.params.item?.name ?? '', host: musicHost(this.params.item?.ip ?? ''), isBusy: false };

  /** Created once per page: a retry after a lost answer must not add the system a second time. */
  private readonly uuid = this.params.item?.uuid ?? BleUtil.randomString(UUID_LENGTH);

  async done(): Promise<void> {
    const { name, host } = this.state;
    if (!name.trim()) return void refuse('modal_txt7');
    if (!musicHost(host)) return void refuse('gateway_tips1');
    const { uuid } = this;
    const changes = { ip: musicAddress(host), name };
    await this.write(systems => {
      if (systems.some(system => system.uuid === uuid)) return systems.map(system => (system.uuid === uuid ? { ...system, ...changes } : system));
      // One that was deleted elsewhere does not come back.
      return this.params.item ? undefined : [...systems, { uuid, ...changes }];
    });
  }

  async delete(): Promise<void> {
    await this.write(systems => systems.filter(({ uuid }) => uuid !== this.uuid));
  }

  private async write(edit: (systems: MusicSystem[]) => MusicSystem[] | undefined): Promise<void> {
    const isDone = await this.change(steps => steps.accepted(musicSystems.change(edit).then(Boolean)));
    if (isDone) this.navigation.goBack();
  }
}

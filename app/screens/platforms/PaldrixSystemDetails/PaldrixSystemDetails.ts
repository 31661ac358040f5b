import { AppGlobals } from '../../../core/AppGlobals';
import { refuse } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { keepSame } from '../../../core/same';
import { Screen } from '../../../core/Screen';
import type { SceneRecord } from '../../../core/types/cloud';
import { Adding, type AddingPage } from '../../../home/adding/Adding';
import type { AddingKind } from '../../../home/adding/kinds';
import { removeDevice } from '../../../home/configuration/deviceRemoval';
import { loadHome } from '../../../home/data/loadHome';
import { GateWayUtil } from '../../../home/gateway/GateWayUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { registerDevice } from '../../../home/sync/registerUnit';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsNow, watchUnits } from '../../../mesh/devices/units';
import { isOnCloud } from '../../../mesh/transport/transport';

interface Gateway {
  btAddr: string;
  isLine: boolean;
}

interface State {
  gateway?: Gateway;
  /** Undefined until they have been read. */
  scenes?: readonly SceneRecord[];
  isDeleting: boolean;
}

const { isPaldrix } = DeviceFunctionByPidCidUtil;

/** While the phone itself is in the mesh, the mesh shows whether there is a gateway; otherwise the server's list does. */
function gatewayNow(): Gateway | undefined {
  if (!isOnCloud() && AppGlobals.JOIN_MESH === 1) {
    const heard = AppGlobals.ALL_DEVICES_UNITS.filter(({ apperanceType }) => apperanceType === AppGlobals.GATE_WAY_PALDRIX).at(-1);
    return heard && { btAddr: heard.controlId, isLine: true };
  }
  const known = readHome('homeDevice')?.devices.find(({ pid, cid }) => isPaldrix(pid, cid));
  return known && { btAddr: known.bdAddr, isLine: false };
}

/** The gateway of a partner's system, and the ids by which that recalls the scenes of the home. */
export class PaldrixSystemDetails extends Screen<State> implements AddingPage {
  state: State = { gateway: gatewayNow(), isDeleting: false };

  readonly tag = 'PaldrixSystemDetails';
  /** The gateway belongs to no room. */
  readonly addingRoom = { groupId: 0, name: '' };
  readonly adding = new Adding(this);
  private readonly kind: AddingKind = {
    name: 'add_gateway', isWithoutRoom: true, units: [AppGlobals.GATE_WAY_PALDRIX], lists: ({ pid, cid }) => isPaldrix(pid, cid),
    register: async gateway => (await registerDevice({ ...gateway, name: MessageCatalog.t('gateway'), unitCount: 1 }) ? undefined : MessageCatalog.t('toast29')),
  };

  /** The gateway to which this page has already sent its home. */
  private bound?: string;

  protected override mounted(): void {
    this.adding.listen();
    this.addCleanup(watchUnits(() => this.show()));
    this.on('home_scene', () => void this.readScenes());
    this.on('delete_device', address => {
      this.show();
      // Comes second, as the mesh still lists the gateway. If it is added again, the home's uid must be sent again.
      if (address === this.bound) this.bound = undefined;
    });
    this.show();
    void this.readScenes();
    if (!readHome('homeDevice')) void loadHome('homeDevice').then(() => this.show());
  }

  private async readScenes(): Promise<void> {
    this.setState({ scenes: (readHome('homeScene') ?? (await loadHome('homeScene')))?.scenes ?? [] });
  }

  private show(): void {
    const now = gatewayNow();
    const gateway = now && keepSame(this.state.gateway, now);
    this.setState({ gateway });
    if (!gateway?.isLine || this.bound === gateway.btAddr) return;
    this.bound = gateway.btAddr;
    GateWayUtil.setWifiHomeUid(gateway.btAddr, AppGlobals.UUID);
  }

  /** From far away, the phone would connect to the new gateway alone and lose all other devices. */
  async add(): Promise<void> {
    if (isOnCloud()) return void refuse('remote_control_tips3');
    if ((await HttpUtil.hasNetwork()) && this.isMounted) this.adding.open(this.kind);
  }

  added(): void {
    void loadHome('homeDevice').then(() => this.show());
  }

  askToDelete(): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState({ isDeleting: true });
  }

  delete(): void {
    const { gateway } = this.state;
    this.setState({ isDeleting: false });
    // The gateway can also be removed through the cloud, though the page shows it as offline there.
    if (gateway && MeshUtil.authorityAdminOrUser()) removeDevice(gateway.btAddr, !!unitsNow().device(gateway.btAddr));
  }
}

import { AppGlobals } from '../../../core/AppGlobals';
import { refuse, requireMesh } from '../../../core/guards';
import { readHome } from '../../../core/homeDocuments';
import { Screen } from '../../../core/Screen';
import { Adding, type AddingPage } from '../../../home/adding/Adding';
import { addingKinds } from '../../../home/adding/kinds';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import type { UnitTile } from '../../lights/tiles/types';
import { roomUnits } from '../../lights/tiles/units';

declare module '../../../core/routes' {
  interface RouteParams {
    Modules485: object;
  }
}

interface State {
  /** Undefined until the home's records have been loaded, or loading has failed. */
  modules?: readonly UnitTile[];
}

const kinds = [AppGlobals.MODULE485];

function modulesNow(hasLoadFailed = false): readonly UnitTile[] | undefined {
  const records = readHome('homeDeviceUnitGroups')?.deviceUnits ?? (hasLoadFailed ? [] : undefined);
  return records && roomUnits(MeshUtil.initAllDevicesByType(kinds), records, { kinds }, AppGlobals.JOIN_MESH === 1 && PingUtil.awaitsDevices());
}

/** The modules that link the mesh to a wired line. */
export class Modules485 extends Screen<State> implements AddingPage {
  state: State = { modules: modulesNow() };

  /** Modules belong to no room. */
  readonly addingRoom = { groupId: 0, name: '' };
  readonly adding = new Adding(this);
  /** The home's records could not be loaded, so only the mesh shows which modules there are. */
  private hasLoadFailed = false;

  protected override mounted(): void {
    this.adding.listen();
    for (const change of ['devices_change', 'mesh_status', 'delete_device', 'home_device_unit_group'] as const) this.on(change, () => this.show());
    void RoomDataUtil.loadAreas();
    if (!this.state.modules) void this.readRecords();
  }

  private async readRecords(): Promise<void> {
    await ServerUtil.loadHomeUnits();
    this.hasLoadFailed = true;
    this.show();
  }

  /** A module may have been renamed on its own page. */
  protected override focused(): void {
    this.show();
  }

  added(): void {
    this.show();
  }

  private show(): void {
    this.setState({ modules: modulesNow(this.hasLoadFailed) });
  }

  add(): void {
    this.adding.open(addingKinds.serialModule);
  }

  open({ controlId: btAddr, name, appId, pid, cid, version }: UnitTile): void {
    if (requireMesh() && (!PingUtil.awaitsDevices() || refuse('ping_toast1'))) this.navigation.navigate('Module485Setting', { btAddr, name, appId, pid, cid, version });
  }
}

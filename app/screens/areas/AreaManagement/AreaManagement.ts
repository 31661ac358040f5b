import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { stillHere } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { deleteArea, isEmptyArea, saveAreaOrder } from '../../../home/configuration/changeAreas';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { ListSorting, type SortedState } from '../../ListSorting';

interface State extends SortedState<HomeMesh> {
  areas: readonly HomeMesh[];
  /** False when the server did not tell them, undefined while it is asked. */
  isRead?: boolean;
  /** The person is asked whether this one shall go. */
  leaving?: HomeMesh;
}

const inOrder = (areas: readonly HomeMesh[]) => [...areas].sort(BleUtil.dataSort);

/** The meshes of the home. */
export class AreaManagement extends Screen<State> {
  state: State = { areas: inOrder(AppGlobals.HOME_MESH_LIST) };
  readonly sorting = new ListSorting<HomeMesh>(this, saveAreaOrder);

  protected override mounted(): void {
    this.on('home_mesh', ({ meshs }) => this.setState({ areas: inOrder(meshs) }));
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ isRead: undefined });
    this.setState({ isRead: await RoomDataUtil.loadAreas() });
  }

  openArea({ name, meshId: netId, uid: meshUid, pwd: password }: HomeMesh): void {
    this.navigation.navigate('AreaDetails', { name, netId, homeUid: AppGlobals.UUID, meshUid, password });
  }

  startSorting(): void {
    this.sorting.start(this.state.areas);
  }

  /** Back from sorting is the list. */
  override onBack(): boolean {
    return this.sorting.cancel();
  }

  /** One that holds devices cannot go. */
  async askToDelete(area: HomeMesh): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || !(await isEmptyArea(area.meshId))) return;
    // Of two that were held, the question about the first may be open already.
    this.setState({ leaving: this.state.leaving ?? area });
  }

  async delete(): Promise<void> {
    const { leaving } = this.state;
    this.setState({ leaving: undefined });
    if (!leaving || !MeshUtil.authorityAdminOrUser()) return;
    const isHere = stillHere();
    // The questions take their time, in which somebody may have added a device.
    const isEmpty = await isEmptyArea(leaving.meshId);
    if (!isHere()) return;
    if (!isEmpty) return void refuse('toast29');
    const refusal = await deleteArea(leaving.meshId);
    if (refusal) toastShort(refusal);
  }
}

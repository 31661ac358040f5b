import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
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
  /** False if the server's list couldn't be loaded, undefined while it is loading. */
  isRead?: boolean;
  /** The area that the user is asked to confirm deleting. */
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

  /** The back key leads from sorting back to the list. */
  override onBack(): boolean {
    return this.sorting.cancel();
  }

  /** Asks for confirmation. An area that contains devices can't be deleted. */
  async askToDelete(area: HomeMesh): Promise<void> {
    if (!MeshUtil.authorityAdminOrUser() || !(await isEmptyArea(area.meshId))) return;
    // If two areas were long-pressed, the question about the first may already be open.
    this.setState({ leaving: this.state.leaving ?? area });
  }

  async delete(): Promise<void> {
    const { leaving } = this.state;
    this.setState({ leaving: undefined });
    if (!leaving || !MeshUtil.authorityAdminOrUser()) return;
    const isSameMesh = sameMeshCheck();
    // Someone may have added a device while the user was asked.
    const isEmpty = await isEmptyArea(leaving.meshId);
    if (!isSameMesh()) return;
    if (!isEmpty) return void refuse('toast29');
    const refusal = await deleteArea(leaving.meshId);
    if (refusal) toastShort(refusal);
  }
}

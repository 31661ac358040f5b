import type { HomeMesh } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { events, type AppEvents } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { announceWork, LoadingKind } from '../../../core/LoadingKind';
import { log } from '../../../core/log';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { recordMove } from '../../../home/configuration/changeAreas';
import { MeshUtil } from '../../../home/MeshUtil';
import { AreaUtil } from '../../../mesh/transport/AreaUtil';

interface Params {
  /** Those of the home, in their order. */
  areaData: readonly HomeMesh[];
  /** The one that the device is in. */
  currentAreaItem: HomeMesh;
  btAddr: string;
  /** Called with the area that the device has moved to. */
  callback: (area: HomeMesh) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ChangeArea: Params;
  }
}

interface State {
  chosen: string;
  /** `silent`: the device hasn't answered. `others`: it has moved, and others may follow. */
  dialog?: 'silent' | 'others';
}

const ANSWER = 'answer';
const ANSWER_MS = 2000;
/** The busy overlay closes after this time at the latest. */
const MOST_MS = 5000;

/** Moves one device into another mesh of the home. */
export class ChangeArea extends Screen<State, Params> {
  state: State = { chosen: this.params.currentAreaItem.uid };
  private present = this.params.currentAreaItem;
  /** The area that the device is being moved to. */
  private target?: HomeMesh;

  protected override mounted(): void {
    this.on('change_mesh_info', result => void this.answered(result));
  }

  /** The overlay blocks touches, but not the back key. */
  override onBack(): boolean {
    return this.isPending(ANSWER);
  }

  choose({ uid: chosen }: HomeMesh): void {
    this.setState({ chosen });
  }

  move(): void {
    const target = this.params.areaData.find(({ uid }) => uid === this.state.chosen);
    if (!target || !MeshUtil.authorityAdminOrUser()) return;
    this.target = target;
    announceWork(LoadingKind.CHANGE_AREA, MOST_MS);
    this.after(ANSWER, ANSWER_MS, () => this.end({ dialog: 'silent' }));
    AreaUtil.changeArea(this.params.btAddr, target.meshId, target.pwd);
  }

  private end(change: Partial<State>): void {
    this.cancel(ANSWER);
    events.emit('loading', LoadingKind.NONE);
    this.setState(change);
  }

  /** Handles the device's answer, even after the timeout. */
  private async answered({ addr, status }: AppEvents['change_mesh_info']): Promise<void> {
    const { btAddr, callback } = this.params;
    const { target, present } = this;
    if (addr !== btAddr || !target) return;
    log('ChangeAreachange_mesh_info', status);
    this.target = undefined;
    if (status !== 0) {
      this.end({ dialog: undefined, chosen: present.uid });
      return void refuse('toast29');
    }
    this.present = target;
    callback(target);
    this.end({ dialog: undefined, chosen: target.uid });
    const isSameMesh = sameMeshCheck();
    const refusal = await recordMove(btAddr, target.meshId);
    if (!isSameMesh()) return;
    toastShort(refusal ?? MessageCatalog.t('toast28'));
    if (!refusal) this.setState({ dialog: 'others' });
  }

  close(): void {
    this.navigation.goBack();
  }

  moveOthers(): void {
    const { meshId, pwd } = this.present;
    this.navigation.navigate('SyncDevices', { router: 'ChangeArea', controlId: this.params.btAddr, index: 0, meshId, pwd });
  }
}

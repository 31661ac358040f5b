import { AirUtil } from '../../../commands/AirUtil';
import { isDemo, sameMeshCheck } from '../../../core/conditions';
import { events } from '../../../core/events';
import { withProgress } from '../../../core/feedback';
import { requireMesh } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { createPresetScene, presetScenes, presetUnits, type PresetScene } from '../../../home/scenes/presetScenes';

interface SelectPresetSceneParams {
  /** Room of the new scenes; 0 for the whole home. */
  roomId: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SelectPresetScene: SelectPresetSceneParams;
  }
}

interface State {
  ticked: ReadonlySet<PresetScene>;
  isBusy: boolean;
}

/** Creates the predefined scenes that the user ticks. */
export class SelectPresetScene extends Screen<State, SelectPresetSceneParams> {
  state: State = { ticked: new Set(), isBusy: false };

  protected override mounted(): void {
    // In the other home, this number belongs to another room.
    const isSameMesh = sameMeshCheck();
    this.on('create', () => void (isSameMesh() || this.navigation.goBack()));
  }

  tick(preset: PresetScene): void {
    const ticked = new Set(this.state.ticked);
    if (!ticked.delete(preset)) ticked.add(preset);
    this.setState({ ticked });
  }

  async confirm(): Promise<void> {
    const chosen = presetScenes.filter(preset => this.state.ticked.has(preset));
    if (isDemo() || !chosen.length) return this.navigation.goBack();
    if (this.state.isBusy || !requireMesh() || !MeshUtil.authorityAdminOrUser()) return;

    const { roomId } = this.params;
    const units = presetUnits(roomId);
    const isSameMesh = sameMeshCheck();
    this.setState({ isBusy: true });
    let left = chosen;
    // One that was made is not made again by the next "Done".
    while (left.length && isSameMesh() && (await withProgress(createPresetScene(left[0], roomId, units)))) left = left.slice(1);
    this.setState({ isBusy: false, ticked: new Set(left) });
    if (!isSameMesh()) return;
    events.emit('create', HomeChange.SCENES);
    AirUtil.changeSceneRoom();
    if (!left.length && this.isMounted) this.navigation.goBack();
  }
}

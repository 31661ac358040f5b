import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import type { ButtonSceneTarget } from '../../../core/types/vendor';
import { moved } from '../../ListSorting';

/** Two scenes that a key runs one after the other. */
export class SwitchChooseSceneDetails extends Screen<{ scenes: readonly ButtonSceneTarget[]; isSorting: boolean }, ParamsOf<'SwitchChooseSceneDetails'>> {
  state = { scenes: this.params.chooseData, isSorting: false };

  /** Resets the delays, as they belonged to the old order. */
  move(from: number, to: number): void {
    this.setState({ scenes: moved(this.state.scenes, from, to).map((scene, sort) => ({ ...scene, sort, delayTime: 0 })) });
  }

  delay({ sceneId }: ButtonSceneTarget, delayTime: number): void {
    this.setState({ scenes: this.state.scenes.map(scene => (scene.sceneId === sceneId ? { ...scene, delayTime } : scene)) });
  }

  confirm(): void {
    this.params.callback([...this.state.scenes], 'scene');
    this.navigation.pop(2);
  }
}

import { refuse } from '../../../core/guards';
import { screen } from '../../../core/Screen';
import { knownPlainScenes } from '../../../home/scenes/plainScenes';
import { fitsScreen } from '../../../mesh/frames/screenRoom';
import { type HomeScene, mostHomeScenes } from '../../../mesh/frames/touchPanels';
import { ChoicePage } from '../../choice/ChoicePage';
import type { Choice, Kind } from '../../choice/rooms';
import { sceneChoices, sceneKey } from '../../choice/scenes';
import { TargetChoice, type ChoiceState } from '../../choice/TargetChoice';

interface QVRHomeSceneSettingParams {
  sceneData: readonly HomeScene[];
  /** The panel's theme, which limits the number of scenes. */
  themeId: number;
  callback: (scenes: HomeScene[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    QVRHomeSceneSetting: QVRHomeSceneSettingParams;
  }
}

/** The scenes on the home page of a touch panel. */
export class QVRHomeSceneSetting extends TargetChoice<QVRHomeSceneSettingParams, HomeScene> {
  override readonly title = 'home_scene';
  override readonly kinds: readonly Kind[] = ['scene'];
  protected override readonly hasOneScene = false;
  override state: ChoiceState<HomeScene> = { ticked: new Set(this.params.sceneData.map(({ sceneId }) => sceneKey(sceneId))), tab: 0 };

  protected override choices(): Choice<HomeScene>[] {
    const scenes = (knownPlainScenes() ?? []).filter(({ sceneId }) => fitsScreen(sceneId));
    return sceneChoices(scenes, ({ sceneId, icon }) => ({ sceneId, icon }));
  }

  confirm(): void {
    const { themeId, callback } = this.params;
    const scenes = this.targets as HomeScene[];
    const most = mostHomeScenes(themeId);
    if (scenes.length > most) return void refuse(most === 5 ? 'homepage_settings_tips1' : 'homepage_settings_tips2');
    callback(scenes);
    this.navigation.goBack();
  }
}

export default screen(QVRHomeSceneSetting, ChoicePage);

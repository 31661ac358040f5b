import { useRoute } from '@react-navigation/native';
import { FailedDevices } from '../../../components/FailedDevices';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { QuickChoice } from './QuickChoice';
import { SceneChoice, type SceneChoiceParams } from './SceneChoice';

interface QuickChoiceParams {
  type: 0;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DevicesSceneQuick: QuickChoiceParams | SceneChoiceParams;
  }
}

function SceneChoiceView({ screen: page, state }: ViewProps<SceneChoice>) {
  const failed = useObservable(page.failed);
  return (
    <>
      <ChoicePage screen={page} state={state} />
      {!!failed.length && <FailedDevices devices={failed} onClose={() => page.failed.set([])} onConfirm={() => page.leaveFailed()} />}
    </>
  );
}

const Quick = screen(QuickChoice, ChoicePage);
const Scene = screen(SceneChoice, SceneChoiceView);

/** Chooses what the home tab shows for quick control, or the members of a scene. */
export default function DevicesSceneQuick() {
  const { type } = (useRoute().params ?? {}) as Partial<QuickChoiceParams | SceneChoiceParams>;
  return type === 1 ? <Scene /> : <Quick />;
}

import { FailedDevices } from '../../../components/FailedDevices';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { SceneValuesPage } from '../items/SceneValuesPage';
import { SceneDetails } from './SceneDetails';

function SceneDetailsView({ screen: page }: ViewProps<SceneDetails>) {
  const failed = useObservable(page.failed);
  return (
    <>
      <SceneValuesPage page={page} />
      {!!failed.length && <FailedDevices devices={failed} onClose={() => page.failed.set([])} onRetry={() => void page.done()} />}
    </>
  );
}

export default screen(SceneDetails, SceneDetailsView);

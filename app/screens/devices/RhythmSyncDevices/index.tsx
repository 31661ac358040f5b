import { FailedDevices } from '../../../components/FailedDevices';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { choiceOf } from '../../choice/rooms';
import type { ChoiceState } from '../../choice/TargetChoice';
import { RhythmSyncDevices } from './RhythmSyncDevices';

function RhythmSyncView({ screen: page, state }: { screen: RhythmSyncDevices; state: ChoiceState }) {
  const { t } = MessageCatalog;
  return (
    <>
      <ChoicePage screen={page} state={state} />
      {state.failed && (
        <FailedDevices
          title={t('sync_fail')}
          devices={state.failed.map(choiceOf)}
          onClose={() => page.setState({ failed: undefined, isBusy: false })}
          buttons={[{ name: t('modal_txt2'), kind: 'main', onPress: () => page.finish() }]}
        />
      )}
    </>
  );
}

export default screen(RhythmSyncDevices, RhythmSyncView);

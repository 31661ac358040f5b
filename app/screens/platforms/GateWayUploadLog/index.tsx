import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { RoomTicks } from '../../../components/RoomTicks';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LoadFailed } from '../../LoadFailed';
import { GateWayUploadLog } from './GateWayUploadLog';

function GateWayUploadLogView({ screen: page, state: { folders, refusal, isReading, isSending, ticked } }: ViewProps<GateWayUploadLog>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('page5_txt5')}
      foot={<Button title={t('modal_txt2')} disabled={!folders} isBusy={isSending} onPress={() => void page.send()} />}
    >
      {isReading ? <WaitingRows />
        : folders ? <RoomTicks rooms={folders} ticked={ticked} onRoom={() => {}} onItem={item => page.tick(item)} />
        : <LoadFailed reason={refusal} onRetry={() => void page.read()} />}
    </Page>
  );
}

export default screen(GateWayUploadLog, GateWayUploadLogView);

import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { Page } from '../../../components/Page';
import { RoomTicks } from '../../../components/RoomTicks';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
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
        : <EmptyState isFault text={refusal}><Button title={t('system_not_found_tips2')} onPress={() => void page.read()} /></EmptyState>}
    </Page>
  );
}

export default screen(GateWayUploadLog, GateWayUploadLogView);

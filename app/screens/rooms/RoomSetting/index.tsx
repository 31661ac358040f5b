import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { FailedDevices } from '../../../components/FailedDevices';
import { Page } from '../../../components/Page';
import { RoomTicks } from '../../../components/RoomTicks';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { useCurrentName } from '../../currentName';
import { RoomSetting } from './RoomSetting';

function RoomSettingView({ screen: page, state: { rooms, ticked, isBusy } }: ViewProps<RoomSetting>) {
  const { t } = MessageCatalog;
  const failed = useObservable(page.failed);
  return (
    <Page
      title={useCurrentName({ controlId: page.params.roomId }, page.params.roomName)}
      foot={!!rooms?.length && <Button title={t('modal_txt2')} isBusy={isBusy} onPress={() => void page.confirm()} />}
    >
      {!rooms ? <WaitingRows /> : !rooms.length ? <EmptyState /> : (
        <RoomTicks
          rooms={rooms}
          ticked={ticked}
          fixed={page.fixed}
          onRoom={room => page.tickRoom(room)}
          onItem={item => page.tickItem(item)}
          onFind={page.kind === 'sensor' ? undefined : item => page.find(item)}
        />
      )}
      {!!failed.length && <FailedDevices devices={failed} onClose={() => page.closeFailed()} />}
    </Page>
  );
}

export default screen(RoomSetting, RoomSettingView);

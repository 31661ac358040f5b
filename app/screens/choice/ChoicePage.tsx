import { Button } from '../../components/Button';
import { EmptyState } from '../../components/EmptyState';
import { Page } from '../../components/Page';
import { RoomTicks } from '../../components/RoomTicks';
import { WaitingRows } from '../../components/WaitingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { ChoiceState, DeviceChoice } from './DeviceChoice';

export function ChoicePage({ screen: page, state: { rooms, ticked, isBusy } }: { screen: DeviceChoice<object>; state: ChoiceState }) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t(page.title)}
      onBack={() => page.navigation.goBack()}
      foot={!!rooms?.length && <Button title={t('modal_txt2')} isBusy={isBusy} onPress={() => void page.confirm()} />}
    >
      {!rooms ? <WaitingRows /> : !rooms.length ? <EmptyState text={t('toast10')} /> : (
        <RoomTicks
          rooms={rooms}
          ticked={ticked}
          onRoom={room => page.tickRoom(room)}
          onItem={item => page.tickItem(item)}
          onFind={item => page.find(item)}
        />
      )}
    </Page>
  );
}

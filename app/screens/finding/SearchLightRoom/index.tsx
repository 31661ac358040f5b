import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { FailedDevices } from '../../../components/FailedDevices';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Choices } from '../../../components/SettingRows';
import { TextField } from '../../../components/TextField';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LoadFailed } from '../../LoadFailed';
import { SearchLightRoom } from './SearchLightRoom';

function SearchLightRoomView({ screen: page, state }: ViewProps<SearchLightRoom>) {
  const { t } = MessageCatalog;
  const { rooms, hasLoadFailed, chosen, isMoving, failed, newName } = state;
  const create = () => void page.create();
  return (
    <Page
      scrolls
      title={t('home_details_txt3')}
      right={!!rooms && <NavButton name={t('add_room_txt1')} icon="ADD_ICON" onPress={() => void page.askName()} />}
      foot={!!rooms?.length && <Button title={t('add_home_txt1')} isBusy={isMoving} onPress={() => void page.done()} />}
    >
      {hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} />
        : !rooms ? <WaitingRows />
        : rooms.length ? (
          <Choices
            choices={rooms.map(({ roomId: value, name }) => ({ value, name }))} chosen={chosen}
            onChoose={roomId => page.setState({ chosen: roomId === chosen ? 0 : roomId })}
          />
        )
        : <EmptyState />}
      {newName !== undefined && (
        <Dialog title={t('modal_txt7')} onClose={() => page.setState({ newName: undefined })} onConfirm={create}>
          <TextField name={t('modal_txt7')} placeholder={t('modal_txt7')} value={newName} onChangeText={text => page.setState({ newName: text })} onSubmit={create} autoFocus />
        </Dialog>
      )}
      {failed && <FailedDevices devices={failed} onClose={() => page.setState({ failed: undefined })} />}
    </Page>
  );
}

export default screen(SearchLightRoom, SearchLightRoomView);

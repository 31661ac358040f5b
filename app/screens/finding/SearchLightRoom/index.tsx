import { useState } from 'react';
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
      {newName !== undefined && <NewRoom initial={newName} onClose={() => page.setState({ newName: undefined })} onConfirm={name => void page.create(name)} />}
      {failed && <FailedDevices devices={failed} onClose={() => page.setState({ failed: undefined })} />}
    </Page>
  );
}

function NewRoom({ initial, onClose, onConfirm }: { initial: string; onClose: () => void; onConfirm: (name: string) => void }) {
  const { t } = MessageCatalog;
  const [name, setName] = useState(initial);
  const confirm = () => onConfirm(name.trim());
  return (
    <Dialog
      title={t('modal_txt7')}
      onClose={onClose}
      buttons={[{ name: t('modal_txt3'), onPress: onClose }, { name: t('modal_txt2'), onPress: confirm, kind: 'main' }]}
    >
      <TextField name={t('modal_txt7')} placeholder={t('modal_txt7')} value={name} onChangeText={setName} onSubmit={confirm} autoFocus />
    </Dialog>
  );
}

export default screen(SearchLightRoom, SearchLightRoomView);

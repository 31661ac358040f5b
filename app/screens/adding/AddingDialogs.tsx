import { ActionSheet } from '../../components/ActionSheet';
import { Dialog } from '../../components/Dialog';
import { Icon, type IconName } from '../../components/Icon';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { Adding } from '../../home/adding/Adding';
import { FoundDevices } from './FoundDevices';
import { NewDevice } from './NewDevice';

interface AddingDialogsProps {
  adding: Adding;
  /** The kinds of device to choose from. Without a menu there is one kind, which is found by the Bluetooth scan but not by QR code. */
  menu?: readonly { name: string; icon: IconName; onPress: () => void }[];
  rooms: readonly RoomRef[];
  /** The one that the tab shows. */
  room: RoomRef;
}

/** All dialogs for adding a device, from the menu to the new device's name. */
export function AddingDialogs({ adding, menu, rooms, room }: AddingDialogsProps) {
  const { t } = MessageCatalog;
  const { step, kind } = useObservable(adding.state);
  const close = () => adding.close();
  switch (step) {
    case 'menu':
      return <ActionSheet title={t('room_details_txt1')} onClose={close} actions={(menu ?? []).map(({ icon, ...entry }) => ({ ...entry, icon: <Icon name={icon} size={22} /> }))} />;
    case 'areas':
      return (
        <ActionSheet
          title={t('add_devices_tips1')}
          onClose={close}
          actions={AppGlobals.HOME_MESH_LIST.map(area => ({
            name: area.name, isChosen: String(area.meshId) === ConfigStore.getValue('using'), onPress: () => adding.chooseArea(area, kind),
          }))}
        />
      );
    case 'found':
      return <FoundDevices scan={adding.scan} onClose={close} onConfirm={() => adding.confirm()} onCode={menu && (() => adding.readCode())} />;
    case 'stillFlashing':
      return (
        <Dialog
          message={t('modal_txt13')}
          buttons={[{ name: t('modal_txt15'), onPress: () => adding.answerFlashing(false) }, { name: t('modal_txt14'), onPress: () => adding.answerFlashing(true), kind: 'main' }]}
        />
      );
    case 'name':
      return <NewDevice adding={adding} rooms={rooms} room={room} />;
    default:
      return null;
  }
}

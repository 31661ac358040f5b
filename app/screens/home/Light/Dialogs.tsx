import { useState } from 'react';
import { ActionSheet } from '../../../components/ActionSheet';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { PlacePicker } from '../../../components/PlacePicker';
import { TextField } from '../../../components/TextField';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { unitsAt } from '../../../mesh/devices/units';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { FoundDevices } from '../../adding/FoundDevices';
import { isLamp, LampSwitch } from '../../adding/NewDevice';
import type { Light } from './Light';

/** The page's dialogs, one at a time. */
export function Dialogs({ page, state: { dialog, homes, home } }: { page: Light; state: Light['state'] }) {
  const { t } = MessageCatalog;
  const { accessories } = page;
  const close = () => page.onRequestClose();
  const open = (next: typeof dialog) => () => page.setState({ dialog: next });
  switch (dialog) {
    case 'homes':
      return (
        <PlacePicker
          places={homes.map(place => ({
            key: place.uuid, name: place.name, isCurrent: place.uuid === home?.uuid, onPress: () => { close(); page.apple.choose(place); },
          }))}
          manage={{ name: t('go_to_apple_home'), onPress: () => { close(); QxBleApi.openHomeApp(); } }}
          onClose={close}
        />
      );
    case 'add':
      return (
        <ActionSheet
          title={t('room_details_txt1')}
          onClose={close}
          actions={[
            { name: t('add_home_kit_gateway'), icon: <Icon name="DSF_ICON_HOMEKIT_ONLINE" size={22} />, onPress: open('gatewayTip') },
            { name: t('modal_txt16'), icon: <Icon name="ADD_ICON_SB" size={22} />, onPress: () => accessories.findLights() },
          ]}
        />
      );
    case 'gatewayTip':
      return (
        <Dialog
          title={t('tip')}
          message={t('home_kit_tips3').trimEnd()}
          onClose={close}
          buttons={[{ name: t('modal_txt3'), onPress: close }, { name: t('next_step'), onPress: () => accessories.pairGateway(), kind: 'main' }]}
        />
      );
    case 'found':
      return <FoundDevices scan={accessories.scan} onClose={() => accessories.stopFinding()} onConfirm={() => accessories.confirm()} onCode={() => accessories.readCode()} />;
    case 'name':
      return <NewLamp page={page} />;
    case 'gateway':
      return (
        <ActionSheet
          title={accessories.target?.name ?? ''}
          onClose={close}
          actions={[
            { name: t('update_name'), icon: <Icon name="ICON_BIANJI" size={22} />, onPress: open('rename') },
            { name: t('delete'), icon: <Icon name="ICON_DELETE" size={22} />, isWarning: true, onPress: open('delete') },
          ]}
        />
      );
    case 'rename':
      return <Rename page={page} />;
    case 'delete':
      return <Dialog title={accessories.target?.name} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => accessories.delete()} />;
    default:
      return null;
  }
}

function Rename({ page }: { page: Light }) {
  const { t } = MessageCatalog;
  const { accessories } = page;
  const [name, setName] = useState(accessories.target?.name ?? '');
  return (
    <Dialog title={t('modal_txt7')} onClose={() => page.onRequestClose()} onConfirm={() => accessories.rename(name)}>
      <TextField name={t('name').trim()} value={name} onChangeText={setName} placeholder={t('modal_txt7')} isClearable />
    </Dialog>
  );
}

/** A lamp or panel that has just come into the mesh. */
function NewLamp({ page: { accessories } }: { page: Light }) {
  const { t } = MessageCatalog;
  const [name, setName] = useState('');
  const units = unitsAt(accessories.unnamed?.btAddr ?? '', AppGlobals.UNIT_MASK_ALL);
  return (
    <Dialog
      title={t('modal_txt7')}
      onClose={() => accessories.leaveUnnamed()}
      buttons={[{ name: t('modal_txt2'), onPress: () => accessories.name(name.trim()), kind: 'main' }]}
    >
      {isLamp(units) && <LampSwitch unit={units[0]} />}
      <TextField name={t('name').trim()} value={name} onChangeText={setName} placeholder={t('modal_txt7')} isClearable />
    </Dialog>
  );
}

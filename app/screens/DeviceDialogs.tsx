import { Dialog } from '../components/Dialog';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { useObservable } from '../core/observable';
import type { BatteryDevice } from './BatteryDevice';
import type { Deletion } from './Deletion';
import type { FirmwareOffer } from './FirmwareOffer';

/** `message`: how this kind of device is woken. */
export function WakeDialog({ battery, message }: { battery: BatteryDevice; message: MessageKey }) {
  if (!useObservable(battery.isWanted)) return null;
  return <Dialog message={MessageCatalog.t(message)} onClose={() => battery.isWanted.set(false)} onConfirm={() => battery.wake()} />;
}

export function FirmwareDialog({ firmware }: { firmware: FirmwareOffer }) {
  const { t } = MessageCatalog;
  const offer = useObservable(firmware.offer);
  if (!useObservable(firmware.isAsking)) return null;
  const close = () => firmware.close();
  const news = `${t('current_version')} ${firmware.device().version}\n${t('new_version')} ${firmware.newVersion}\n\n${t('update_tips')}\n${offer?.descriptions.join('\n')}${t('ota_tips1')}`;
  const upgrade = { name: t('ota_tips2'), onPress: () => firmware.upgrade(), kind: 'main' as const };
  return (
    <Dialog
      title={t('app_update_tips1')} message={news} onClose={close}
      buttons={offer?.force ? [upgrade] : [{ name: t('ota_tips3'), onPress: close }, upgrade]}
    />
  );
}

export function DeletionDialog({ deletion }: { deletion: Deletion }) {
  if (!useObservable(deletion.isAsking)) return null;
  const message = `${MessageCatalog.t('modal_txt9')} ${deletion.btAddr}？`;
  return <Dialog message={message} isWarning onClose={() => deletion.isAsking.set(false)} onConfirm={() => void deletion.confirm()} />;
}

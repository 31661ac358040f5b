import { MessageCatalog } from '../core/MessageCatalog';
import { Dialog } from './Dialog';

interface LoadFaultDialogProps {
  roomName: string;
  deviceName: string;
  /** Opens the device. */
  onConfirm: () => void;
  onClose: () => void;
}

/** Shown when a device reports a short circuit or an overload. */
export function LoadFaultDialog({ roomName, deviceName, onConfirm, onClose }: LoadFaultDialogProps) {
  const t = MessageCatalog.t;
  const message = `${t('hard_fault_tips2')}"${roomName}"${t('hard_fault_tips3')}"${deviceName}"${t('hard_fault_tips4')}${t('hard_fault_tips5')}`;
  return <Dialog title={t('hard_fault_tips1')} message={message.trimEnd()} onConfirm={onConfirm} onClose={onClose} />;
}

import { Dialog } from '../../components/Dialog';
import { MessageCatalog } from '../../core/MessageCatalog';

export function LogOutDialog({ onClose, onConfirm }: { onClose: () => void; onConfirm: () => void }) {
  const confirm = () => {
    onClose();
    onConfirm();
  };
  return <Dialog title={MessageCatalog.t('log_out')} message={MessageCatalog.t('log_out_tips')} isWarning onClose={onClose} onConfirm={confirm} />;
}

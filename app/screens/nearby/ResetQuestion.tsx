import { Dialog, type DialogProps } from '../../components/Dialog';
import { MessageCatalog } from '../../core/MessageCatalog';

export function ResetQuestion({ btAddr, ...answers }: { btAddr: string } & Pick<DialogProps, 'onClose' | 'onConfirm'>) {
  return <Dialog message={`${MessageCatalog.t('reset_device_tips')} ${btAddr}?`} isWarning {...answers} />;
}

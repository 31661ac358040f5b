import { Dialog } from '../components/Dialog';
import { MessageCatalog } from '../core/MessageCatalog';

interface CopyQuestionProps {
  /** Closes the page, whatever the answer is. */
  close: () => void;
  /** Opens the page to choose the other devices. */
  copy: () => void;
  /** Called by the back key, which leads back to the page. */
  onClose: () => void;
}

/** Asks whether other devices should get the setting that one has just accepted. */
export function CopyQuestion({ close, copy, onClose }: CopyQuestionProps) {
  const { t } = MessageCatalog;
  const next = () => {
    close();
    copy();
  };
  return <Dialog message={t('rhythm_tips7')} onClose={onClose} buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('next_step'), kind: 'main', onPress: next }]} />;
}

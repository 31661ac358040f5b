import { Dialog } from '../components/Dialog';
import { MessageCatalog } from '../core/MessageCatalog';

interface CopyQuestionProps {
  /** Closes the page, whatever the answer is. */
  close: () => void;
  /** Opens the one on which the others are chosen. */
  copy: () => void;
  /** The back key leads to the page again. */
  onClose: () => void;
}

/** One has a setting now, and others may get the same. */
export function CopyQuestion({ close, copy, onClose }: CopyQuestionProps) {
  const { t } = MessageCatalog;
  const next = () => {
    close();
    copy();
  };
  return <Dialog message={t('rhythm_tips7')} onClose={onClose} buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('next_step'), kind: 'main', onPress: next }]} />;
}

import { useState } from 'react';
import { Dialog } from '../../components/Dialog';
import { ListRow } from '../../components/ListRow';
import { Section } from '../../components/Section';
import { MessageCatalog } from '../../core/MessageCatalog';

/** The last row on the page of a timer; hidden if the timer isn't stored yet. */
export function DeleteTimer({ page }: { page: { isNew: boolean; remove(): Promise<void> } }) {
  const { t } = MessageCatalog;
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);
  const remove = () => {
    close();
    void page.remove();
  };
  if (page.isNew) return null;
  return (
    <>
      <Section><ListRow title={t('delete_timer')} isWarning onPress={() => setIsAsking(true)} /></Section>
      {isAsking && <Dialog message={t('modal_txt1')} isWarning onClose={close} onConfirm={remove} />}
    </>
  );
}

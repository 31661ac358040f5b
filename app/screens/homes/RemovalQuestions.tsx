import { useEffect, useState } from 'react';
import { Dialog } from '../../components/Dialog';
import { MessageCatalog } from '../../core/MessageCatalog';

const SECONDS = 10;

/** Two questions, each with time to think, before a network goes with all that is set in it. */
export function RemovalQuestions({ onClose, onConfirm }: { onClose: () => void; onConfirm: () => void }) {
  const [isSure, setIsSure] = useState(false);
  return isSure
    ? <SlowQuestion key="again" text={MessageCatalog.t('confirm_remove_net_next')} onClose={onClose} onConfirm={onConfirm} />
    : <SlowQuestion key="first" text={MessageCatalog.t('confirm_remove_net')} onClose={onClose} onConfirm={() => setIsSure(true)} />;
}

function SlowQuestion({ text, onClose, onConfirm }: { text: string; onClose: () => void; onConfirm: () => void }) {
  const { t } = MessageCatalog;
  const [secondsLeft, setSecondsLeft] = useState(SECONDS);
  useEffect(() => {
    if (!secondsLeft) return;
    const tick = setTimeout(() => setSecondsLeft(secondsLeft - 1), 1000);
    return () => clearTimeout(tick);
  }, [secondsLeft]);
  const [question, ...consequence] = text.split('\n');
  return (
    <Dialog
      title={question} message={consequence.join('\n')} onClose={onClose}
      buttons={[
        { name: t('modal_txt3'), onPress: onClose },
        { name: secondsLeft ? `${t('modal_txt2')}(${secondsLeft})s` : t('modal_txt2'), onPress: onConfirm, kind: 'warn', disabled: secondsLeft > 0 },
      ]}
    />
  );
}

import { useEffect, useState } from 'react';
import { Dialog } from '../../components/Dialog';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';

const SECONDS = 10;

interface Question {
  title: string;
  message?: string;
}

function aboutNetwork(key: MessageKey): Question {
  const [title, message] = MessageCatalog.t(key).split('\n');
  return { title, message };
}

interface RemovalQuestionsProps {
  /** By default, the questions are about a network. */
  first?: Question;
  again?: Question;
  onClose: () => void;
  onConfirm: () => void;
}

/** Asks twice, each time with a countdown, before a network is deleted with all its settings. */
export function RemovalQuestions({
  first = aboutNetwork('confirm_remove_net'), again = aboutNetwork('confirm_remove_net_next'), onClose, onConfirm,
}: RemovalQuestionsProps) {
  const [isSure, setIsSure] = useState(false);
  return isSure
    ? <SlowQuestion key="again" question={again} onClose={onClose} onConfirm={onConfirm} />
    : <SlowQuestion key="first" question={first} onClose={onClose} onConfirm={() => setIsSure(true)} />;
}

function SlowQuestion({ question, onClose, onConfirm }: { question: Question; onClose: () => void; onConfirm: () => void }) {
  const { t } = MessageCatalog;
  const [secondsLeft, setSecondsLeft] = useState(SECONDS);
  useEffect(() => {
    if (!secondsLeft) return;
    const tick = setTimeout(() => setSecondsLeft(secondsLeft - 1), 1000);
    return () => clearTimeout(tick);
  }, [secondsLeft]);
  return (
    <Dialog
      {...question} onClose={onClose}
      buttons={[
        { name: t('modal_txt3'), onPress: onClose },
        { name: secondsLeft ? `${t('modal_txt2')}(${secondsLeft})s` : t('modal_txt2'), onPress: onConfirm, kind: 'warn', disabled: secondsLeft > 0 },
      ]}
    />
  );
}

import { useEffect, useEffectEvent } from 'react';
import { Button } from '../components/Button';
import { EmptyState } from '../components/EmptyState';
import { MessageCatalog } from '../core/MessageCatalog';
import { onReached } from './askWhenReached';

/** The connection comes first, and the list of devices some seconds later. */
const SETTLED_MS = 3000;

/** Shown in place of what could not be loaded. Tries again as soon as the phone has reached the home. */
export function LoadFailed({ reason, onRetry }: { reason?: string; onRetry: () => void }) {
  const { t } = MessageCatalog;
  const retry = useEffectEvent(onRetry);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const end = onReached(() => {
      clearTimeout(timer);
      timer = setTimeout(retry, SETTLED_MS);
    });
    return () => {
      end();
      clearTimeout(timer);
    };
  }, []);
  return <EmptyState isFault text={reason || t('check_net')}><Button title={t('system_not_found_tips2')} onPress={onRetry} /></EmptyState>;
}

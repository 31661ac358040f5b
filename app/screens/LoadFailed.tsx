import { useEffect, useEffectEvent } from 'react';
import { Button } from '../components/Button';
import { EmptyState } from '../components/EmptyState';
import { MessageCatalog } from '../core/MessageCatalog';
import { onReached } from './askWhenReached';

/** Shown in place of what could not be loaded. Tries again as soon as the phone has reached the home. */
export function LoadFailed({ reason, onRetry }: { reason?: string; onRetry: () => void }) {
  const { t } = MessageCatalog;
  const retry = useEffectEvent(onRetry);
  useEffect(() => {
    // Only once, as several events may report the same return.
    const end = onReached(() => {
      end();
      retry();
    });
    return end;
  }, []);
  return <EmptyState isFault text={reason || t('check_net')}><Button title={t('system_not_found_tips2')} onPress={onRetry} /></EmptyState>;
}

import { useEffect, useEffectEvent } from 'react';
import { Button } from '../components/Button';
import { EmptyState } from '../components/EmptyState';
import { events } from '../core/events';
import { MessageCatalog } from '../core/MessageCatalog';

/** Shown in place of what could not be loaded. Tries again as soon as the phone has reached the home. */
export function LoadFailed({ reason, onRetry }: { reason?: string; onRetry: () => void }) {
  const { t } = MessageCatalog;
  const retry = useEffectEvent(onRetry);
  useEffect(() => events.on('devices_change', change => change === 1 && retry()), []);
  return <EmptyState isFault text={reason || t('check_net')}><Button title={t('system_not_found_tips2')} onPress={onRetry} /></EmptyState>;
}

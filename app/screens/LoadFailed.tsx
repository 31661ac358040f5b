import { useEffect, useEffectEvent } from 'react';
import { checkCloudConnection } from '../cloud/MqttClientUtil/operations';
import { Button } from '../components/Button';
import { EmptyState } from '../components/EmptyState';
import { events } from '../core/events';
import { MessageCatalog } from '../core/MessageCatalog';
import { onReached } from './askWhenReached';

/** The connection comes first, and the list of devices some seconds later. */
const SETTLED_MS = 3000;

/** Shown in place of what could not be loaded. Tries again as soon as the phone has reached the home, or the cloud answers again. */
export function LoadFailed({ reason, onRetry }: { reason?: string; onRetry: () => void }) {
  const { t } = MessageCatalog;
  const retry = useEffectEvent(onRetry);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const retrySoon = () => {
      clearTimeout(timer);
      timer = setTimeout(retry, SETTLED_MS);
    };
    const endings = [onReached(retrySoon), events.on('broker_back', retrySoon)];
    // A loss of the internet is otherwise noticed after up to 25 s, and a shorter one not at all.
    checkCloudConnection();
    return () => {
      endings.forEach(end => end());
      clearTimeout(timer);
    };
  }, []);
  return <EmptyState isFault text={reason || t('check_net')}><Button title={t('system_not_found_tips2')} onPress={onRetry} /></EmptyState>;
}

import { Button } from '../components/Button';
import { EmptyState } from '../components/EmptyState';
import { MessageCatalog } from '../core/MessageCatalog';

/** Shown in place of rooms, or of their devices, that could not be loaded. */
export function LoadFailed({ reason, onRetry }: { reason?: string; onRetry: () => void }) {
  const { t } = MessageCatalog;
  return <EmptyState isFault text={reason || t('check_net')}><Button title={t('system_not_found_tips2')} onPress={onRetry} /></EmptyState>;
}

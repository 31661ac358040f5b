import { MessageCatalog } from '../../../core/MessageCatalog';

const { t } = MessageCatalog;

/** 0 is the lamp's default, and 1 is immediately. */
export function timeText(ms: number): string {
  if (ms <= 0) return t('default');
  const [seconds, rest] = ms === 1 ? [0, 0] : [Math.trunc(ms / 1000), ms % 1000];
  return (seconds ? seconds + t('second') : '') + (rest || !seconds ? rest + t('millsecond') : '');
}

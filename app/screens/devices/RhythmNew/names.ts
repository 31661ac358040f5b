import type { IconName } from '../../../components/Icon';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';

/** In the order of the day. The end of the night light has none: it follows the others. */
const names: readonly MessageKey[] = ['sunrise', 'noon', 'sunset', 'sleep_model', 'rhythm_tips5'];

export const nodeNames = (): string[] => names.map(MessageCatalog.t);

export const nodeIcons: readonly IconName[] = ['JL_ICON_RC', 'JL_ICON_ZW', 'JL_ICON_RL', 'JL_ICON_YM', 'JL_ICON_SM'];

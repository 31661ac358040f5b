import type { IconName } from '../../../components/Icon';
import { AppGlobals } from '../../../core/AppGlobals';
import type { MessageKey } from '../../../core/MessageCatalog';
import { resetHiLink, resetHomeKit } from '../../../mesh/control/gateways';

interface Platform {
  name: MessageKey;
  icon: IconName;
  /** Examples of what the user can say. */
  advice: MessageKey;
  tutorial?: string;
  /** For platforms that the home gateway serves: makes the gateway forget its pairing. */
  reset?: (btAddr: string) => void;
}

export const HOMEKIT = 1;

const { TIANMAO_URL, HOMEKIT_URL, XIAOMI_URL, XIAODU_URL } = AppGlobals;

/** By `voiceType`. */
export const platforms: readonly Platform[] = [
  { name: 'tian_mao_speaker', icon: 'LJSB_ICON_TMJL', advice: 'voice_tips1', tutorial: TIANMAO_URL },
  { name: 'home_kite', icon: 'LJSB_ICON_HOMEKIT', advice: 'voice_tips2', tutorial: HOMEKIT_URL, reset: resetHomeKit },
  { name: 'xiaomi_speaker', icon: 'LJSB_ICON_MI', advice: 'voice_tips3', tutorial: XIAOMI_URL },
  { name: 'xiaodu', icon: 'DSF_ICON_BAIDU', advice: 'voice_tips7', tutorial: XIAODU_URL },
  { name: 'huawei_hi_link', icon: 'DSF_ICON_HUAWEI', advice: 'voice_tips8', reset: resetHiLink },
];

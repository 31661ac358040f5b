import type { ButtonSetting } from '../../core/types/vendor';
import { vendorAnswerOf } from '../../mesh/control/ask';
import { getSwitchButtonSetting } from '../../mesh/control/panels';
import { BTN_FUNC_RET, vendorOperation } from '../../mesh/frames/operations';
import { readButtonConfiguration } from './buttonConfiguration';

/** What a key does, as its device tells it. Older panels are silent to this, or tell that it does nothing. */
export const askKey = (btAddr: string, pid: number, key: number): Promise<ButtonSetting | undefined> =>
  vendorAnswerOf(btAddr, vendorOperation(BTN_FUNC_RET), () => getSwitchButtonSetting(btAddr, pid, key), data => {
    const told = data.length > 1 && data[0] === key ? readButtonConfiguration(data) : undefined;
    // What no page can show comes as an empty list.
    return told && (told[0] ?? { key, btn: key, func: 0, scene: -1, per: 0 });
  });

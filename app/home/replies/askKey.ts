import type { ButtonSetting } from '../../core/types/vendor';
import { vendorAnswerOf } from '../../mesh/control/ask';
import { getSwitchButtonSetting } from '../../mesh/control/panels';
import { BTN_FUNC_RET, vendorOperation } from '../../mesh/frames/operations';
import { readButtonConfiguration } from './buttonConfiguration';

/** Asks a device what a key does. Older panels don't answer, or answer that the key does nothing. */
export const askKey = (btAddr: string, pid: number, key: number): Promise<ButtonSetting | undefined> =>
  vendorAnswerOf(btAddr, vendorOperation(BTN_FUNC_RET), () => getSwitchButtonSetting(btAddr, pid, key), data => {
    const told = data.length > 1 && data[0] === key ? readButtonConfiguration(data) : undefined;
    // An empty list stands for a function that no page can show.
    return told && (told[0] ?? { key, btn: key, func: 0, scene: -1, per: 0 });
  });

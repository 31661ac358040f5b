import { MessageCatalog } from '../../core/MessageCatalog';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';

const { SWITCH6_LAYOUT1, SWITCH6_LAYOUT3, SWITCH4_LAYOUT3, SWITCH4_LAYOUT3V2 } = SwitchLayoutConst;
const { t } = MessageCatalog;
const ofColourPanel = () => ['S1', 'S2', 'S3', t('switch_btn_name5')];

const namesOfLayout: Readonly<Record<string, () => string[]>> = {
  [SWITCH6_LAYOUT1]: () => ['3', '4', '1', '2', t('rhythm_model_btn_name'), t('button_setting8')],
  [SWITCH6_LAYOUT3]: () => [
    t('button_setting6'), t('switch_btn_name1'), t('button_setting7'), t('switch_btn_name2'), t('switch_btn_name3'), t('switch_btn_name4'),
  ],
  [SWITCH4_LAYOUT3]: ofColourPanel,
  [SWITCH4_LAYOUT3V2]: ofColourPanel,
};

/** Default names of a new panel's buttons. Those that its layout doesn't name are numbered from 1. */
export function buttonNames(pid: number, cid: number): string[] {
  const named = namesOfLayout[SwitchLayoutConst.getSwitchLayout(pid, cid)]?.() ?? [];
  const count = Math.max(0, SwitchLayoutConst.getSwitchButtons(pid, cid));
  return Array.from({ length: count }, (_, button) => named[button] ?? String(button + 1));
}

import { Page } from '../../../components/Page';
import { Choices } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { OneChoice } from '../OneChoice';

const { t } = MessageCatalog;

/** Whether a key springs back. */
class SwitchBtnType extends OneChoice<number, ParamsOf<'SwitchBtnType'>> {
  state = { chosen: this.params.btnType };
}

const View = ({ screen: page, state: { chosen } }: ViewProps<SwitchBtnType>) => (
  <Page title={t('type_key')} scrolls>
    <Choices
      choices={[{ value: AppGlobals.BTN_TYPE_CLOSED, name: t('type_key_tips2') }, { value: AppGlobals.BTN_TYPE_PULSED, name: t('type_key_tips1') }]}
      chosen={chosen}
      onChoose={type => page.choose(type)}
    />
  </Page>
);

export default screen(SwitchBtnType, View);

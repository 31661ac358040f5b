import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { thresholds, WirelessSetting } from './WirelessSetting';

function View({ screen: page, state: { rssi } }: ViewProps<WirelessSetting>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('wireless_setting')} scrolls foot={<Button title={t('add_home_txt1')} onPress={() => page.confirm()} />}>
      <Choices choices={thresholds.map(({ value, name }) => ({ value, name: t(name) }))} chosen={rssi} onChoose={value => page.choose(value)} />
    </Page>
  );
}

export default screen(WirelessSetting, View);

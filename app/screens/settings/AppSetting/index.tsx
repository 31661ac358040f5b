import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { PickerSheet } from '../../../components/PickerSheet';
import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { isProvider } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { isAndroid } from '../../../platform/os';
import { AppSetting } from './AppSetting';

/** In the order of their numbers, which start at 1. */
const languages = ['chinese', 'english', 'chinese_traditional'] as const;

function View({ screen: page, state: { isOta, language, isCentral, isAdvanced, isChoosing } }: ViewProps<AppSetting>) {
  const { t } = MessageCatalog;
  const isBuiltInLook = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const names = languages.map(name => t(name));
  const title = t('language_select');
  return (
    <Page title={t('page5_txt6')} onTitlePress={isBuiltInLook ? undefined : () => void page.tapTitle()} scrolls>
      <Section>
        <ListRow title={t('firmware_upgrade')} hasNews={isOta} subtitle={isOta && t('new_version_update')} onPress={() => page.openFirmware()} />
        <ListRow title={title} value={names[language - 1]} onPress={() => page.setState({ isChoosing: true })} />
        {isBuiltInLook && <ListRow title={t('wireless_setting')} onPress={() => page.openWireless()} />}
        {isBuiltInLook && isAndroid && <ListRow title={t('nfc_txt')} onPress={() => page.openNfc()} />}
        {isBuiltInLook && <ToggleRow name={t('central_mode')} isOn={isCentral} onChange={isOn => page.switchCentral(isOn)} />}
        {isBuiltInLook && <ToggleRow name={t('advanced_settings')} isOn={isAdvanced} onChange={isOn => page.switchAdvanced(isOn)} />}
      </Section>
      {isProvider() && (
        <Section>
          <ListRow title={t('reset_device')} onPress={() => page.navigation.navigate('ResetDevice')} />
          {isBuiltInLook && isAndroid && <ListRow title={t('mesh_scan')} onPress={() => page.navigation.navigate('MeshScan')} />}
        </Section>
      )}
      {isChoosing && (
        <PickerSheet
          title={title} columns={[{ name: title, labels: names, value: language - 1 }]}
          onConfirm={([place]) => void page.chooseLanguage((place + 1) as 1 | 2 | 3)} onClose={() => page.setState({ isChoosing: false })}
        />
      )}
    </Page>
  );
}

export default screen(AppSetting, View);

import { StyleSheet, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { AboutUs } from './AboutUs';

function AboutUsView({ screen: page, state: { version, isUpdateApk, progress } }: ViewProps<AboutUs>) {
  const { t } = MessageCatalog;
  const isBuiltInLook = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const document = (title: MessageKey, url: string) => <ListRow title={t(title)} onPress={() => page.navigation.navigate('WebHelp', { url, title: t(title) })} />;
  return (
    <Page title={t('page5_txt3')} scrolls>
      {isUpdateApk && isBuiltInLook && (
        <ListRow
          isPanel icon={<Icon name="GENGXIN_ICON" />} onPress={() => page.update()}
          title={t('new_version_update') + (progress === undefined ? '' : `(${progress}%)`)}
        />
      )}
      <View style={styles.head}>
        <Icon name="LAND_LOGO" size={72} />
        <Text>{`Version:${version}`}</Text>
      </View>
      <Section>
        {document('about_us_btn1', AppGlobals.USER_URL)}
        {document('about_us_btn2', AppGlobals.YINSI_URL)}
        {isBuiltInLook && <ListRow title={t('app_update_tips1')} onPress={() => page.checkVersion()} />}
        <ListRow title={t('page5_txt5')} onPress={() => page.uploadLog()} />
      </Section>
      <Text style={styles.rights}>{t('about_us_tip1')}</Text>
    </Page>
  );
}

export default screen(AboutUs, AboutUsView);

const styles = StyleSheet.create({
  head: { paddingVertical: 32, alignItems: 'center', gap: 16 },
  rights: { marginTop: 'auto', paddingTop: 24, fontSize: look.small, lineHeight: 20, color: look.faint, textAlign: 'center' },
});

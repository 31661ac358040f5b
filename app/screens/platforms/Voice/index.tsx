import { StyleSheet, View } from 'react-native';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { copyWithMessage } from '../../copyWithMessage';
import { Voice } from './Voice';

function VoiceView({ screen: page, state: { account, isAsking } }: ViewProps<Voice>) {
  const { t } = MessageCatalog;
  const { platform: { name, icon, advice, tutorial, reset }, isHomeKit, btAddr } = page;
  const code = account || '–';
  const close = () => page.setState({ isAsking: false });
  return (
    <Page title={t(name)} scrolls>
      <View style={styles.head}>
        <Icon name={icon} size={60} />
        <Text style={styles.advice}>{t(advice)}</Text>
      </View>
      <Section>
        <ListRow
          title={t(isHomeKit ? 'pin_code' : 'account')}
          value={isHomeKit ? code : undefined}
          // The account may contain an e-mail address, and must be readable to its end.
          explanation={isHomeKit ? undefined : code}
          mark={!!account && <Icon name="ICO_CLONE" size={18} />}
          onPress={account ? () => void copyWithMessage(account) : undefined}
        />
        <ListRow
          title={t(isHomeKit ? 'voice_tips6' : 'voice_tips5')}
          value={t('voice_tips4')}
          onPress={tutorial ? () => page.openTutorial(tutorial) : undefined}
        />
        {isHomeKit && <ListRow title={t('sync_device')} onPress={() => page.navigation.navigate('SyncDeviceAndScene')} />}
      </Section>
      {reset && !!btAddr && <Section><ListRow isWarning title={t('reset_device')} onPress={() => page.askToReset()} /></Section>}
      {isAsking && <Dialog message={`${t('reset_device_tips')}?`} isWarning onClose={close} onConfirm={() => page.reset()} />}
    </Page>
  );
}

export default screen(Voice, VoiceView);

const styles = StyleSheet.create({
  head: { marginTop: 40, marginBottom: 20, marginHorizontal: look.gap + look.inset, alignItems: 'center', gap: 20 },
  advice: { textAlign: 'center', lineHeight: 22 },
});

import { StyleSheet, View } from 'react-native';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { ScanFrame } from '../../../components/ScanFrame';
import { Text } from '../../../components/Text';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { ScanQR } from './ScanQR';

function ScanQRView({ screen: page }: { screen: ScanQR }) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('scan_it')} onBack={() => page.navigation.goBack()} right={<NavButton name={t('album')} onPress={() => void page.openAlbum()} />} scrolls>
      <ScanFrame icon="ZHUTI_ICON_SCAN" onCode={page.seen} reason={<Reasons />} />
    </Page>
  );
}

function Reasons() {
  const { t } = MessageCatalog;
  return (['permission_tips1', 'permission_tips5'] as const).map((title, place) => (
    <View key={title} style={styles.reason}>
      <Text style={styles.title}>{t(title)}</Text>
      <Text style={styles.text}>{t(place ? 'permission_tips6' : 'permission_tips2').trimEnd()}</Text>
    </View>
  ));
}

export default screen(ScanQR, ScanQRView);

const styles = StyleSheet.create({
  reason: { alignSelf: 'stretch', gap: 4 },
  title: { fontWeight: '600' },
  text: { fontSize: look.small, lineHeight: 19, color: look.faint },
});

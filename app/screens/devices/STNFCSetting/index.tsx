import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LEAST_MA, MOST_MA, STNFCSetting } from './STNFCSetting';

function SettingView({ screen: page, state: { current, waitsTo } }: ViewProps<STNFCSetting>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('nfc_txt')}
      scrolls
      foot={(
        <View style={styles.foot}>
          <Button kind="plain" title={t('read')} onPress={() => page.read()} style={styles.button} />
          <Button title={t('write')} disabled={!page.canWrite} onPress={() => page.write()} style={styles.button} />
        </View>
      )}
    >
      <Section>
        <ListRow title={t('min_current')} value={`${LEAST_MA}mA`} />
        <FieldRow name={t('output_current')} placeholder={t('output_current')} keyboardType="numeric" value={current} onChangeText={text => page.setState({ current: text })} />
        <ListRow title={t('max_current')} value={`${MOST_MA}mA`} />
      </Section>
      {waitsTo && <Dialog message={t(waitsTo === 'read' ? 'start_read' : 'start_write')} onClose={() => page.stop()} />}
    </Page>
  );
}

const styles = StyleSheet.create({ foot: { flexDirection: 'row', gap: look.gap }, button: { flex: 1 } });

export default screen(STNFCSetting, SettingView);

import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look, theme } from '../../../components/look';
import { Page } from '../../../components/Page';
import { ProgressBar } from '../../../components/ProgressBar';
import { Section } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { FirmwareUpgrade } from './FirmwareUpgrade';
import { GatewayUpgradeRow } from './GatewayUpgradeRow';

function FirmwareUpgradeView({ screen: page, state }: ViewProps<FirmwareUpgrade>) {
  const { t } = MessageCatalog;
  const { currentVersion, newVersion, descriptions } = page.params;
  const isOffered = state.phase === 'offered';
  const news = [descriptions].flat().join('\n');
  const isNew = state.phase === 'completed';
  return (
    <Page
      title={t('firmware_upgrade')}
      scrolls
      foot={page.canStart && <Button title={t(isOffered ? 'update_firmware' : 'system_not_found_tips2')} onPress={() => page.start()} />}
    >
      {isOffered ? <GatewayUpgradeRow driven={page.driven} /> : <Course {...state} />}
      <Section>
        <ListRow title={t('current_version')} value={isNew ? newVersion : currentVersion} />
        {!isNew && <ListRow title={t('new_version')} value={newVersion} />}
      </Section>
      {isOffered && !!news && (
        <Section title={t('update_tips')}>
          <Text style={styles.news}>{news}</Text>
        </Section>
      )}
      {state.notice && <Dialog message={t(state.notice)} buttons={[{ name: t('close'), onPress: () => page.closeNotice(), kind: 'main' }]} />}
    </Page>
  );
}

/** Progress and result of the upgrade. */
function Course({ phase, percent, goesOn }: FirmwareUpgrade['state']) {
  const { t } = MessageCatalog;
  const isRunning = phase === 'running';
  const text = { offered: '', running: percent > 0 ? `${percent}%` : '', failed: t('update_firmware_tips2'), completed: t('update_firmware_tips3') }[phase];
  return (
    <View style={styles.course}>
      {phase === 'failed' && <View style={styles.mark}><Icon name="NETWORK_JINGGAO_ICON" size={32} /></View>}
      <Text accessibilityLiveRegion="polite" style={styles.percent}>{text}</Text>
      {phase !== 'failed' && <ProgressBar name={t('firmware_upgrade')} share={percent / 100} />}
      {isRunning && <Text style={styles.tip}>{t('update_firmware_tips1')}</Text>}
      {goesOn && (
        <View style={styles.mark}>
          <ActivityIndicator aria-hidden size="small" color={theme().text.prompt} />
          <Text style={styles.tip}>{t(goesOn)}</Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  course: { marginTop: 20, marginBottom: look.gap, marginHorizontal: 25, gap: 14 },
  percent: { minHeight: 32, fontSize: 24, fontWeight: '600', textAlign: 'center' },
  tip: { lineHeight: 21, textAlign: 'center', color: look.faint },
  mark: { alignItems: 'center', gap: 10 },
  news: { padding: look.inset, lineHeight: 21 },
});

export default screen(FirmwareUpgrade, FirmwareUpgradeView);

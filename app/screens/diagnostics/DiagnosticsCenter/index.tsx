import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { look } from '../../../components/look';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { Text } from '../../../components/Text';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { Facts, groupsFact, type Fact } from '../Facts';
import { DiagnosticsCenter, type DiagnosedUnit } from './DiagnosticsCenter';

const factsOf = (unit: DiagnosedUnit): Fact[] => [
  ['Name:', unit.name], ['Ver:', unit.version], ['Pid:', unit.pid], ['Mac:', unit.controlId], groupsFact(unit.group), ['Type:', unit.apperanceType], ['Rssi:', unit.signal],
];

function PingStatus({ answered }: Pick<DiagnosticsCenter, 'answered'>) {
  const { pingNum, elapsedMs } = useObservable(answered);
  return <Text style={styles.status}>{`info:${pingNum}/${AppGlobals.ALL_DEVICES_NUM} time:${elapsedMs}ms`}</Text>;
}

function DiagnosticsCenterView({ screen: page, state: { units, isPing, isGetRssi } }: ViewProps<DiagnosticsCenter>) {
  const { t } = MessageCatalog;
  const foot = (
    <>
      <PingStatus answered={page.answered} />
      <View style={styles.buttons}>
        <Button kind="plain" title="JOIN" onPress={() => page.join()} style={styles.button} />
        <Button kind="plain" title="PING" onPress={() => page.ping()} disabled={isPing} style={styles.button} />
        <Button kind="plain" title="RSSI" onPress={() => page.getRssi()} disabled={isGetRssi} style={styles.button} />
      </View>
    </>
  );
  return (
    <Page title={t('diagnostics_center')} foot={foot}>
      <LongSection
        items={units ?? []}
        keyOf={({ controlId, index }) => `${controlId} ${index}`}
        renderRow={unit => <Facts facts={factsOf(unit)} />}
        empty={units ? <EmptyState /> : <WaitingRows />}
      />
    </Page>
  );
}

export default screen(DiagnosticsCenter, DiagnosticsCenterView);

const styles = StyleSheet.create({
  status: { paddingBottom: look.gap, fontSize: look.small, textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: look.gap },
  button: { flex: 1, paddingHorizontal: 0 },
});

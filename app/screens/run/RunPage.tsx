import { StyleSheet, View } from 'react-native';
import { Button } from '../../components/Button';
import { deviceIcon } from '../../components/deviceIcons';
import { Icon } from '../../components/Icon';
import { LongSection } from '../../components/LongSection';
import { look } from '../../components/look';
import { Page } from '../../components/Page';
import { ProgressBar } from '../../components/ProgressBar';
import { ResultRow } from '../../components/ResultRow';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { Run, RunUnit } from './Run';

interface RunPageProps {
  run: Run<RunUnit>;
  title: string;
  /** Title above the failed units. */
  failure?: MessageKey;
  onBack: () => void;
}

/** Shows the progress of a run, and after it the failed units first, so that the user can retry. */
export function RunPage({ run, title, failure = 'scene_fail', onBack }: RunPageProps) {
  const { t } = MessageCatalog;
  const { results, isStopping, isOver } = useObservable(run.progress);
  const { units } = run;
  const of = (...wanted: unknown[]) => units.filter(unit => wanted.includes(results.get(unit)));
  const failed = of('failed');
  const ended = of('done', 'failed').length;
  const text = isOver && failed.length ? `${t(failure)} (${failed.length})` : `${ended}/${units.length}`;
  return (
    <Page
      title={title}
      onBack={onBack}
      foot={isOver ? (
        <View style={styles.foot}>
          <Button kind="plain" title={t('add_home_txt1')} onPress={() => run.close()} style={styles.button} />
          <Button title={t('system_not_found_tips2')} onPress={() => void run.start()} style={styles.button} />
        </View>
      ) : <Button kind="plain" title={t('cancel')} isBusy={isStopping} onPress={() => run.stop()} />}
    >
      <LongSection
        items={isOver ? [...failed, ...units.filter(unit => !failed.includes(unit))] : units}
        keyOf={({ controlId, index }) => `${controlId} ${index}`}
        head={<View style={styles.head}><ProgressBar name={title} share={ended / units.length} text={text} /></View>}
        renderRow={unit => {
          const icon = unit.picture ?? deviceIcon(unit);
          return <ResultRow name={unit.name} icon={icon && <Icon name={icon} size={24} />} state={results.get(unit) ?? 'waiting'} />;
        }}
      />
    </Page>
  );
}

const styles = StyleSheet.create({
  head: { marginTop: 20, marginBottom: look.gap, marginHorizontal: 25 },
  foot: { flexDirection: 'row', gap: look.gap },
  button: { flex: 1 },
});

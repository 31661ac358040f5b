import { StyleSheet, View } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { Button } from '../../../components/Button';
import { ColourMark } from '../../../components/ColourMark';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow, UNREAD } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { DeletionDialog } from '../../DeviceDialogs';
import { deviceRows, type Row, workRows } from './rows';
import { SwitchAndSensorMoreSetting } from './SwitchAndSensorMoreSetting';

const { t } = MessageCatalog;

function MoreRow({ page, row }: { page: SwitchAndSensorMoreSetting; row: Row }) {
  const { name, checks = [], press, change } = row;
  const told = page.settings.values.get();
  const hasLoadFailed = !!row.of && !told[row.of];
  // The device can't be asked for the value, and a tap says so.
  if (hasLoadFailed && checks.length && !page.state.isOnline) return <ListRow title={t(name)} isOffline onPress={() => page.may(...checks)} />;
  if (change) return <ToggleRow name={t(name)} isOn={row.isOn?.(told)} onChange={isOn => page.may(...checks) && change(page, isOn)} />;
  const value = hasLoadFailed ? UNREAD : row.value?.(told, page);
  const colours = row.colours?.(told);
  return (
    <ListRow
      title={t(name)} {...(row.isLong ? { subtitle: value } : { value })} hasNews={row.hasNews?.(page)} disabled={hasLoadFailed && !row.isAlwaysOpen}
      mark={colours && <ColourMark colours={colours} />}
      onPress={press && page.leadsOn(row) ? () => page.may(...checks) && press(page) : undefined}
    />
  );
}

function Question({ page }: { page: SwitchAndSensorMoreSetting }) {
  const { dialog, isReversed } = page.state;
  const close = () => page.setState({ dialog: undefined });
  switch (dialog) {
    case 'direction': return (
      <ActionSheet
        title={t('direction')} onClose={close}
        actions={[false, true].map(is => ({ name: t(is ? 'reverse' : 'default'), isChosen: is === isReversed, onPress: () => page.turnRound(is) }))}
      />
    );
    case 'reset': return <Dialog message={`${t('reset_tips')}？`} isWarning onClose={close} onConfirm={() => void page.reset()} />;
    default: return null;
  }
}

function MoreView({ screen: page, state: { isResetting } }: ViewProps<SwitchAndSensorMoreSetting>) {
  useObservable(page.settings.values);
  const section = (table: readonly Row[]) => <Section>{page.shown(table).map((row, index) => <MoreRow key={index} page={page} row={row} />)}</Section>;
  const { hasStroke, canBeReset, canBeDeleted } = page;
  const foot = (hasStroke || canBeDeleted) && (
    <View style={styles.foot}>
      {hasStroke && <Button kind="warn" title={t('clear_stroke')} onPress={() => page.clearStroke()} />}
      {canBeDeleted && <Button kind="warn" title={t('delete')} onPress={() => page.deletion.ask()} />}
    </View>
  );
  return (
    <Page title={t('more_setting')} scrolls foot={foot}>
      {section(workRows)}
      {section(deviceRows)}
      {canBeReset && (
        <Section>
          <ListRow title={t('reset')} isWarning disabled={isResetting} onPress={() => page.may('online') && page.setState({ dialog: 'reset' })} />
        </Section>
      )}
      <Question page={page} />
      <DeletionDialog deletion={page.deletion} />
    </Page>
  );
}

const styles = StyleSheet.create({
  foot: { gap: look.gap },
});

export default screen(SwitchAndSensorMoreSetting, MoreView);

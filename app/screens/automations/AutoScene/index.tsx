import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { deviceIcon } from '../../../components/deviceIcons';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Toggle } from '../../../components/Toggle';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { timerRows, type TimerRow } from '../rows';
import { AutoScene } from './AutoScene';

function AutoSceneView({ screen: page, state: { document, lists, isLoading, changing, isDeleting, deleting } }: ViewProps<AutoScene>) {
  const { t } = MessageCatalog;
  const rows = document && timerRows(document, lists);
  const mode = <NavButton name={t(isDeleting ? 'add_home_txt1' : 'delete')} icon={isDeleting ? undefined : 'ICON_DELETE'} onPress={() => page.setState({ isDeleting: !isDeleting })} />;
  return (
    <Page title={t('auto_scene')} onBack={() => page.navigation.goBack()} right={!!rows?.length && mode} scrolls>
      {!rows && isLoading && <WaitingRows />}
      {!rows && !isLoading && <EmptyState text={t('sync_device_txt1')}><Button title={t('system_not_found_tips2')} onPress={() => void page.load()} /></EmptyState>}
      {rows?.length === 0 && <EmptyState text={t('toast10')}><Button title={t('add_auto_scene')} onPress={() => void page.add()} /></EmptyState>}
      {rows?.map(row => <Timer key={row.timer.id} row={row} page={page} isDeleting={isDeleting} isChanging={changing === row.timer.id} />)}
      {!!rows?.length && <ListRow isPanel title={t('add_auto_scene')} icon={<Icon name="ADD_ICON" size={22} />} onPress={() => void page.add()} />}
      {deleting && (
        <Dialog
          title={deleting.timer.name} message={t('modal_txt1')} isWarning
          onClose={() => page.setState({ deleting: undefined })} onConfirm={() => void page.remove(deleting)}
        />
      )}
    </Page>
  );
}

function Timer({ row, page, isDeleting, isChanging }: { row: TimerRow; page: AutoScene; isDeleting: boolean; isChanging: boolean }) {
  const { timer, when, isOn, scene, targets } = row;
  const press = () => (isDeleting ? page.setState({ deleting: row }) : void page.toggle(row));
  const edit = () => void page.edit(row);
  return (
    <Section>
      <ListRow
        title={`${timer.name}:${when}`}
        isHeading
        right={isDeleting ? <Icon name="LAMP_ICON_DELETE" size={22} /> : <Toggle name={timer.name} isOn={isOn} disabled={isChanging} onChange={press} />}
        onPress={press}
        onLongPress={() => MeshUtil.authorityAdminOrUser() && edit()}
      />
      {scene && <ListRow title={MessageCatalog.t('link_scene')} value={scene.sceneName} onPress={edit} />}
      {targets.map((target, place) => <Target key={place} target={target} onPress={edit} />)}
    </Section>
  );
}

function Target({ target, onPress }: { target: TimerRow['targets'][number]; onPress: () => void }) {
  const { name, controlInfo } = target;
  const icon = 'mode' in target ? 'HOME_ICON_KT' : deviceIcon(target);
  const colour = 'hue' in target && controlInfo.endsWith('RGB') && <View style={[styles.colour, { backgroundColor: BleUtil.hslToRgb(target.hue, -1, 0.5) }]} />;
  return <ListRow title={name} subtitle={controlInfo} icon={icon && <Icon name={icon} size={22} />} right={colour} onPress={onPress} />;
}

export default screen(AutoScene, AutoSceneView);

const styles = StyleSheet.create({
  colour: { width: 12, height: 12, borderRadius: 6 },
});

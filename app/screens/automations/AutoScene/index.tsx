import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Toggle } from '../../../components/Toggle';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { LoadFailed } from '../../LoadFailed';
import { timerRows, type TimerRow } from '../rows';
import { TargetRow } from '../TargetRow';
import { AutoScene } from './AutoScene';

function AutoSceneView({ screen: page, state: { document, lists, isLoading, changing } }: ViewProps<AutoScene>) {
  const { t } = MessageCatalog;
  const rows = document && timerRows(document, lists);
  return (
    <Page title={t('auto_scene')} scrolls>
      {!rows && isLoading && <WaitingRows />}
      {!rows && !isLoading && <LoadFailed reason={t('sync_device_txt1')} onRetry={() => void page.load()} />}
      {rows?.length === 0 && <EmptyState><Button title={t('add_auto_scene')} onPress={() => void page.add()} /></EmptyState>}
      {rows?.map(row => <Timer key={row.timer.id} row={row} page={page} isChanging={changing === row.timer.id} />)}
      {!!rows?.length && <ListRow isPanel title={t('add_auto_scene')} icon={<Icon name="ADD_ICON" size={22} />} onPress={() => void page.add()} />}
    </Page>
  );
}

function Timer({ row, page, isChanging }: { row: TimerRow; page: AutoScene; isChanging: boolean }) {
  const { timer, when, isOn, scene, targets } = row;
  const press = () => void page.toggle(row);
  const edit = () => void page.edit(row);
  return (
    <Section>
      <ListRow
        title={`${timer.name}:${when}`}
        isHeading
        right={<Toggle name={timer.name} isOn={isOn} disabled={isChanging} onChange={press} />}
        onPress={press}
        onLongPress={() => MeshUtil.authorityAdminOrUser() && edit()}
      />
      {scene && <ListRow title={MessageCatalog.t('link_scene')} value={scene.sceneName} onPress={edit} />}
      {targets.map((target, index) => <TargetRow key={index} target={target} info={target.controlInfo} onPress={edit} />)}
    </Section>
  );
}

export default screen(AutoScene, AutoSceneView);

import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SyncDeviceAndScene } from './SyncDeviceAndScene';

const SyncDeviceAndSceneView = ({ screen: page, state: { all, devices, scenes, isBusy } }: ViewProps<SyncDeviceAndScene>) => {
  const { t } = MessageCatalog;
  const countOf = (entries: readonly string[], unit: MessageKey, none: MessageKey) =>
    (!all ? '–' : entries.length ? entries.length + t(unit) : t(none));
  return (
    <Page title={t('sync_device')} scrolls foot={<Button title={t('add_home_txt1')} isBusy={isBusy} onPress={() => void page.done()} />}>
      <Section>
        <ListRow title={t('select_device')} value={countOf(devices, 'air_tips1', 'select_device')} onPress={() => page.chooseDevices()} />
        <ListRow title={t('select_scene')} value={countOf(scenes, 'scenes', 'select_scene')} onPress={() => page.chooseScenes()} />
      </Section>
    </Page>
  );
};

export default screen(SyncDeviceAndScene, SyncDeviceAndSceneView);

import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SceneRooms, titleWithKind } from '../../scenes/SceneRooms';
import { SwitchChooseScene } from './SwitchChooseScene';

const { t } = MessageCatalog;

const SwitchChooseSceneView = ({ screen: page, state: { rooms, hasLoadFailed } }: ViewProps<SwitchChooseScene>) => (
  <Page title={t('page1_txt2')} foot={!!rooms?.length && <Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
    <SceneRooms
      rooms={rooms}
      hasLoadFailed={hasLoadFailed}
      onRetry={() => void page.load()}
      titleOf={titleWithKind}
      renderScene={scene => (
        <ListRow key={scene.sceneId} title={scene.name} checked={page.isChosen(scene)} isSingle={page.isSingle} onPress={() => page.choose(scene.sceneId)} />
      )}
    />
  </Page>
);

export default screen(SwitchChooseScene, SwitchChooseSceneView);

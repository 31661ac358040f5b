import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import type { SceneKind, SceneRoom } from '../../../home/scenes/roomScenes';
import { SceneRooms } from '../../scenes/SceneRooms';
import { SwitchChooseScene } from './SwitchChooseScene';

const { t } = MessageCatalog;

const kindNames: Partial<Record<SceneKind, MessageKey>> = { dynamic: 'dynamic_scene', fusion: 'dynamic_scene', castrel: 'music_scene', music: 'brisell_for_music' };

function titleOf({ name, kind }: SceneRoom): string {
  const kindName = kindNames[kind];
  return kindName ? `${name}(${t(kindName)})` : name;
}

const SwitchChooseSceneView = ({ screen: page, state: { rooms, isUnread, chosen } }: ViewProps<SwitchChooseScene>) => (
  <Page title={t('page1_txt2')} onBack={() => page.navigation.goBack()} foot={!!rooms?.length && <Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
    <SceneRooms
      rooms={rooms}
      isUnread={isUnread}
      onRetry={() => void page.load()}
      titleOf={titleOf}
      renderScene={({ sceneId, name }) => (
        <ListRow key={sceneId} title={name} checked={chosen.includes(sceneId)} isSingle={page.isSingle} onPress={() => page.choose(sceneId)} />
      )}
    />
  </Page>
);

export default screen(SwitchChooseScene, SwitchChooseSceneView);

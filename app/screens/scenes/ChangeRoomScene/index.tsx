import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SceneRooms } from '../SceneRooms';
import { ChangeRoomScene } from './ChangeRoomScene';

function ChangeRoomSceneView({ screen: page, state: { rooms, hasLoadFailed, chosen, isBusy } }: ViewProps<ChangeRoomScene>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('page1_txt2')}
      foot={!!rooms?.length && <Button title={t('add_home_txt1')} isBusy={isBusy} onPress={() => void page.confirm()} />}
    >
      <SceneRooms
        rooms={rooms}
        hasLoadFailed={hasLoadFailed}
        onRetry={() => void page.load()}
        renderScene={scene => (
          <ListRow
            key={scene.sceneId}
            title={scene.name}
            checked={page.isOwn(scene) || chosen.has(scene)}
            disabled={isBusy}
            onPress={page.isOwn(scene) ? undefined : () => page.tick(scene)}
          />
        )}
      />
    </Page>
  );
}

export default screen(ChangeRoomScene, ChangeRoomSceneView);

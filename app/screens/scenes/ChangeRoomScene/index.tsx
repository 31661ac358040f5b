import { FlatList } from 'react-native';
import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { RoomsUnread } from '../../rooms/RoomsUnread';
import { ChangeRoomScene } from './ChangeRoomScene';

function ChangeRoomSceneView({ screen: page, state }: ViewProps<ChangeRoomScene>) {
  const { t } = MessageCatalog;
  const { rooms, isBusy } = state;
  return (
    <Page
      title={t('page1_txt2')}
      onBack={() => page.navigation.goBack()}
      foot={!!rooms?.length && <Button title={t('add_home_txt1')} isBusy={isBusy} onPress={() => void page.confirm()} />}
    >
      <Rooms screen={page} state={state} />
    </Page>
  );
}

function Rooms({ screen: page, state: { rooms, isUnread, chosen, isBusy } }: ViewProps<ChangeRoomScene>) {
  if (isUnread) return <RoomsUnread onRetry={() => void page.load()} />;
  if (!rooms) return <WaitingRows />;
  return (
    <FlatList
      data={rooms}
      extraData={chosen}
      keyExtractor={({ roomId }) => String(roomId)}
      ListEmptyComponent={<EmptyState text={MessageCatalog.t('toast10')} />}
      contentContainerStyle={{ flexGrow: 1, paddingBottom: 20 }}
      renderItem={({ item: { name: room, scenes } }) => (
        <Section title={room}>
          {scenes.map(scene => (
            <ListRow
              key={scene.sceneId}
              title={scene.name}
              checked={page.isOwn(scene) || chosen.has(scene)}
              disabled={isBusy}
              onPress={page.isOwn(scene) ? undefined : () => page.tick(scene)}
            />
          ))}
        </Section>
      )}
    />
  );
}

export default screen(ChangeRoomScene, ChangeRoomSceneView);

import type { ReactElement } from 'react';
import { FlatList } from 'react-native';
import { EmptyState } from '../../components/EmptyState';
import { Section } from '../../components/Section';
import { WaitingRows } from '../../components/WaitingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { PlacedScene, SceneRoom } from '../../home/scenes/roomScenes';
import { RoomsUnread } from '../rooms/RoomsUnread';

interface SceneRoomsProps {
  /** Undefined until they have come. */
  rooms?: readonly SceneRoom[];
  isUnread: boolean;
  onRetry: () => void;
  titleOf?: (room: SceneRoom) => string;
  renderScene: (scene: PlacedScene) => ReactElement;
}

/** Scenes to choose from, a card for each room. */
export function SceneRooms({ rooms, isUnread, onRetry, titleOf = ({ name }) => name, renderScene }: SceneRoomsProps) {
  if (isUnread) return <RoomsUnread onRetry={onRetry} />;
  if (!rooms) return <WaitingRows />;
  return (
    <FlatList
      data={rooms}
      keyExtractor={({ roomId, kind }) => `${roomId} ${kind}`}
      ListEmptyComponent={<EmptyState text={MessageCatalog.t('toast10')} />}
      contentContainerStyle={{ flexGrow: 1, paddingBottom: 20 }}
      renderItem={({ item }) => <Section title={titleOf(item)}>{item.scenes.map(renderScene)}</Section>}
    />
  );
}

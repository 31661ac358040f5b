import type { ReactElement } from 'react';
import { EmptyState } from '../../components/EmptyState';
import { matches, SearchList } from '../../components/SearchList';
import { Section } from '../../components/Section';
import { WaitingRows } from '../../components/WaitingRows';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { PlacedScene, SceneKind, SceneRoom } from '../../home/scenes/roomScenes';
import { LoadFailed } from '../LoadFailed';

interface SceneRoomsProps {
  /** Undefined until loaded. */
  rooms?: readonly SceneRoom[];
  hasLoadFailed: boolean;
  onRetry: () => void;
  titleOf?: (room: SceneRoom) => string;
  renderScene: (scene: PlacedScene) => ReactElement;
}

const kindNames: Partial<Record<SceneKind, MessageKey>> = {
  dynamic: 'dynamic_scene', placed: 'dynamic_scene', fusion: 'dynamic_scene', castrel: 'music_scene', music: 'brisell_for_music',
};

/** "Kitchen" for plain scenes, "Kitchen(Dynamic scene)" for others. */
export function titleWithKind({ name, kind }: SceneRoom): string {
  const kindName = kindNames[kind];
  return kindName ? `${name}(${MessageCatalog.t(kindName)})` : name;
}

/** Scenes to choose from, a card for each room. */
export function SceneRooms({ rooms, hasLoadFailed, onRetry, titleOf = ({ name }) => name, renderScene }: SceneRoomsProps) {
  if (hasLoadFailed) return <LoadFailed onRetry={onRetry} />;
  if (!rooms) return <WaitingRows />;
  const found = (typed: string) => rooms
    .map(room => ({ ...room, scenes: room.scenes.filter(({ name }) => matches(`${titleOf(room)} ${name}`, typed)) }))
    .filter(({ scenes }) => scenes.length);
  return (
    <SearchList
      rowCount={rooms.flatMap(({ scenes }) => scenes).length}
      rows={found}
      keyExtractor={({ roomId, kind }) => `${roomId} ${kind}`}
      ListEmptyComponent={<EmptyState />}
      contentContainerStyle={{ flexGrow: 1, paddingBottom: 20 }}
      renderItem={({ item }) => <Section title={titleOf(item)}>{item.scenes.map(renderScene)}</Section>}
    />
  );
}

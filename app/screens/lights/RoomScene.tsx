import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { EmptyState } from '../../components/EmptyState';
import { Icon } from '../../components/Icon';
import { look, panel } from '../../components/look';
import { Text } from '../../components/Text';
import { Touchable } from '../../components/Touchable';
import { events } from '../../core/events';
import { isJoined } from '../../core/guards';
import { readHome } from '../../core/homeDocuments';
import { iconLists } from '../../core/iconFiles';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { SceneRecord } from '../../core/types/cloud';
import { sceneUtil } from '../../home/scenes/sceneUtil';

const scenesOf = (roomId: number): SceneRecord[] =>
  (readHome('homeScene')?.scenes ?? [])
    .filter(scene => scene.groupId === roomId)
    .sort((a, b) => a.sort - b.sort);

/** The scenes of one room, each recalled by a tap. */
export function RoomScene({ option }: { option: { groupId: number } }) {
  const [roomId, setRoomId] = useState(option.groupId);
  const [, redraw] = useState(0);
  useEffect(() => {
    const endings = [events.on('change_room', setRoomId), events.on('create', () => redraw(count => count + 1))];
    return () => endings.forEach(end => end());
  }, []);

  const scenes = scenesOf(roomId);
  if (!scenes.length) return <EmptyState text={MessageCatalog.t('toast10')} />;
  return (
    <ScrollView contentContainerStyle={styles.grid}>
      {scenes.map(({ sceneId, name, icon }) => (
        <View key={sceneId} style={styles.cell}>
          <Touchable
            role="button"
            name={name}
            onPress={() => isJoined() && sceneUtil.sceneByAuto(sceneId)}
            style={[styles.tile, panel()]}
          >
            <Icon name={iconLists.SCENE_SCENE_ICON[icon] ?? iconLists.SCENE_SCENE_ICON[11]} size={30} />
            <Text numberOfLines={1} style={styles.name}>{name}</Text>
          </Touchable>
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', padding: look.gap / 2 },
  cell: { width: '33.33%', padding: look.gap / 2 },
  tile: { height: 92, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center', gap: 8, paddingHorizontal: 8 },
  name: { fontSize: look.small, maxWidth: '100%' },
});

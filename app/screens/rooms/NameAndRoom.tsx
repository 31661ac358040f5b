import { ScrollView, StyleSheet } from 'react-native';
import { Icon } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import { Touchable } from '../../components/Touchable';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';

interface Placed {
  name: string;
  roomId: number;
  /** Counts in place of the chosen room, unless it is empty. */
  newRoom: string;
}

interface NameAndRoomProps {
  value: Placed;
  onChange: (value: Placed) => void;
  /** Without them only the name is asked. */
  rooms?: readonly RoomRef[];
  takesNewRoom?: boolean;
}

/** The fields of a dialog in which something gets its name and its room. */
export function NameAndRoom({ value, onChange, rooms, takesNewRoom }: NameAndRoomProps) {
  const { t } = MessageCatalog;
  const { name, roomId, newRoom } = value;
  const nameLabel = t('name').trim();
  return (
    <>
      <Text style={styles.label}>{nameLabel}</Text>
      <TextField
        name={nameLabel} value={name} onChangeText={text => onChange({ ...value, name: text })} placeholder={t('modal_txt7')}
        right={!!name && (
          <Touchable role="button" name={`${t('delete')}, ${nameLabel}`} onPress={() => onChange({ ...value, name: '' })} style={styles.clear}>
            <Icon name="DELETE_ICON" size={18} />
          </Touchable>
        )}
      />
      {rooms && (
        <>
          <Text style={styles.label}>{t('room')}</Text>
          <ScrollView nestedScrollEnabled style={styles.rooms}>
            {rooms.map(({ groupId, name: roomName }) => (
              <ListRow key={groupId} title={roomName} isSingle checked={!newRoom && groupId === roomId} onPress={() => onChange({ ...value, roomId: groupId, newRoom: '' })} />
            ))}
          </ScrollView>
        </>
      )}
      {takesNewRoom && (
        <>
          <Text style={styles.label}>{t('new_room')}</Text>
          <TextField name={t('new_room')} value={newRoom} onChangeText={text => onChange({ ...value, newRoom: text })} placeholder={t('modal_txt7')} />
        </>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  label: { marginTop: 14, marginBottom: 6, fontSize: look.small, color: look.faint },
  clear: { width: look.touch, height: 46, alignItems: 'center', justifyContent: 'center' },
  rooms: { maxHeight: 170, marginHorizontal: -15 },
});

import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';

interface Placed {
  name: string;
  roomId: number;
  /** The name of a new room, which replaces the chosen one unless it is empty. */
  newRoom: string;
}

interface NameAndRoomProps {
  value: Placed;
  onChange: (value: Placed) => void;
  /** Without them only the name is asked. */
  rooms?: readonly RoomRef[];
  takesNewRoom?: boolean;
}

const NameField = ({ label, value, onChange }: { label: string; value: string; onChange: (text: string) => void }) => (
  <>
    <Text style={styles.label}>{label}</Text>
    <TextField name={label} value={value} onChangeText={onChange} placeholder={MessageCatalog.t('modal_txt7')} isClearable />
  </>
);

const MOST_HEIGHT = 170;

/** Opens scrolled to the chosen room, with the one above it still visible. */
function Rooms({ rooms, chosen, onChoose }: { rooms: readonly RoomRef[]; chosen?: number; onChoose: (roomId: number) => void }) {
  const list = useRef<ScrollView>(null);
  const above = rooms.findIndex(({ groupId }) => groupId === chosen) - 1;
  // Clamped, as an iPhone would show a gap below the last room.
  const [start] = useState({ x: 0, y: Math.max(0, Math.min(above * look.row, rooms.length * look.row - MOST_HEIGHT)) });
  // A browser knows no `contentOffset`.
  useEffect(() => list.current?.scrollTo({ ...start, animated: false }), [start]);
  return (
    <ScrollView ref={list} contentOffset={start} nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.rooms}>
      {rooms.map(({ groupId, name }) => <ListRow key={groupId} title={name} isSingle checked={groupId === chosen} onPress={() => onChoose(groupId)} />)}
    </ScrollView>
  );
}

/** The fields of a dialog in which something gets its name and its room. */
export function NameAndRoom({ value, onChange, rooms, takesNewRoom }: NameAndRoomProps) {
  const { t } = MessageCatalog;
  const { name, roomId, newRoom } = value;
  return (
    <>
      <NameField label={t('name').trim()} value={name} onChange={text => onChange({ ...value, name: text })} />
      {rooms && (
        <>
          <Text style={styles.label}>{t('room')}</Text>
          <Rooms rooms={rooms} chosen={newRoom ? undefined : roomId} onChoose={groupId => onChange({ ...value, roomId: groupId, newRoom: '' })} />
        </>
      )}
      {takesNewRoom && <NameField label={t('new_room')} value={newRoom} onChange={text => onChange({ ...value, newRoom: text })} />}
    </>
  );
}

const styles = StyleSheet.create({
  label: { marginTop: 14, marginBottom: 6, fontSize: look.small, color: look.faint },
  rooms: { maxHeight: MOST_HEIGHT, marginHorizontal: -15 },
});

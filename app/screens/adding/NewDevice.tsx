import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { tileLampIcon } from '../../components/deviceIcons';
import { Dialog } from '../../components/Dialog';
import { Icon } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import { Touchable } from '../../components/Touchable';
import { AppGlobals } from '../../core/AppGlobals';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { UnitState } from '../../core/types/mesh';
import type { Adding } from '../../home/adding/Adding';
import { MeshUtil } from '../../home/MeshUtil';
import { unitNow } from '../../mesh/devices/unitStates';
import { useUnits } from '../../mesh/devices/useUnits';

interface NewDeviceProps {
  adding: Adding;
  rooms: readonly RoomRef[];
  room: RoomRef;
}

/** A device that has just come into the mesh gets its name and its room. */
export function NewDevice({ adding, rooms, room }: NewDeviceProps) {
  const { t } = MessageCatalog;
  const { kind, units, isSaving } = useObservable(adding.state);
  const [name, setName] = useState('');
  const [chosen, setChosen] = useState(room.groupId);
  const [newRoom, setNewRoom] = useState('');
  const wanted = newRoom.trim() ? { name: newRoom.trim() } : rooms.find(({ groupId }) => groupId === chosen) ?? room;
  return (
    <Dialog
      title={t('room_details_txt1')}
      onClose={() => adding.close()}
      buttons={[
        { name: t('modal_txt3'), onPress: () => adding.close() },
        { name: t('modal_txt2'), onPress: () => void adding.register(name.trim(), wanted), kind: 'main', disabled: isSaving },
      ]}
    >
      <ScrollView keyboardShouldPersistTaps="handled">
        {units[0]?.apperanceType === AppGlobals.LIGHT_TYPE && <LampSwitch unit={units[0]} />}
        <Text style={styles.label}>{t('name').trim()}</Text>
        <TextField name={t('name').trim()} value={name} onChangeText={setName} placeholder={t('modal_txt7')} />
        {!kind?.isWithoutRoom && (
          <>
            <Text style={styles.label}>{t('room')}</Text>
            <ScrollView nestedScrollEnabled style={styles.rooms}>
              {rooms.map(({ groupId, name: roomName }) => (
                <ListRow
                  key={groupId} title={roomName} isSingle checked={!newRoom && groupId === chosen}
                  onPress={() => {
                    setChosen(groupId);
                    setNewRoom('');
                  }}
                />
              ))}
            </ScrollView>
          </>
        )}
        {kind?.takesNewRoom && (
          <>
            <Text style={styles.label}>{t('new_room')}</Text>
            <TextField name={t('new_room')} value={newRoom} onChangeText={setNewRoom} placeholder={t('modal_txt7')} />
          </>
        )}
      </ScrollView>
    </Dialog>
  );
}

/** Switches it, so that the person sees which lamp it is. */
export function LampSwitch({ unit }: { unit: UnitState }) {
  const { onOff } = useUnits(unitNow, unit);
  const icon = tileLampIcon({ ...unit, onOff, isGroup: false, isRhythm: false, isLine: 1 });
  return (
    <View style={styles.lamp}>
      <Touchable role="switch" name={MessageCatalog.t('on_off')} checked={onOff} onPress={() => MeshUtil.onOff(unit.controlId, unit.index, !onOff)} style={styles.lampArea}>
        <Icon name={icon} size={56} />
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  lamp: { alignItems: 'center' },
  lampArea: { padding: 8 },
  label: { marginTop: 14, marginBottom: 6, fontSize: look.small, color: look.faint },
  rooms: { maxHeight: 170, marginHorizontal: -15 },
});

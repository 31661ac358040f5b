import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { tileLampIcon } from '../../components/deviceIcons';
import { Dialog } from '../../components/Dialog';
import { Icon } from '../../components/Icon';
import { Touchable } from '../../components/Touchable';
import { AppGlobals } from '../../core/AppGlobals';
import type { RoomRef } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { UnitState } from '../../core/types/mesh';
import type { Adding } from '../../home/adding/Adding';
import { addingKinds } from '../../home/adding/kinds';
import { MeshUtil } from '../../home/MeshUtil';
import { unitNow } from '../../mesh/devices/unitStates';
import { useUnits } from '../../mesh/devices/useUnits';
import { NameAndRoom } from '../rooms/NameAndRoom';

interface NewDeviceProps {
  adding: Adding;
  rooms: readonly RoomRef[];
  room: RoomRef;
}

/** A device that has just come into the mesh gets its name and its room. */
export function NewDevice({ adding, rooms, room }: NewDeviceProps) {
  const { t } = MessageCatalog;
  const { kind, units, isSaving } = useObservable(adding.state);
  const [value, setValue] = useState({ name: adding.lastName, roomId: room.groupId, newRoom: '' });
  const newRoom = value.newRoom.trim();
  const wanted = newRoom ? { name: newRoom } : rooms.find(({ groupId }) => groupId === value.roomId) ?? room;
  return (
    <Dialog
      title={t('room_details_txt1')}
      // A serial module's name is saved with the records of its buttons, so the back key can't skip this dialog.
      onClose={kind === addingKinds.serialModule ? undefined : () => adding.close()}
      buttons={[
        { name: t('modal_txt3'), onPress: () => adding.close() },
        { name: t('modal_txt2'), onPress: () => void adding.register(value.name.trim(), wanted), kind: 'main', disabled: isSaving },
      ]}
    >
      <ScrollView keyboardShouldPersistTaps="handled">
        {isLamp(units) && <LampSwitch unit={units[0]} />}
        <NameAndRoom value={value} rooms={kind?.isWithoutRoom ? undefined : rooms} takesNewRoom={kind?.takesNewRoom} onChange={setValue} />
      </ScrollView>
    </Dialog>
  );
}

/** Whether these units are a lamp. A panel's loads count as lights too, so every unit must be one. */
export const isLamp = (units: readonly UnitState[]): boolean => units.length > 0 && units.every(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE);

/** Toggles the new lamp, so that the user sees which one it is. */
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
});

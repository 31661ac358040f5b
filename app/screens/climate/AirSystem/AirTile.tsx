import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AirUtil, ALL_INDOOR_UNITS, MODE_OFF } from '../../../commands/AirUtil';
import { Icon, type IconName } from '../../../components/Icon';
import { look, OnLight, panel, theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { iconLists } from '../../../core/iconFiles';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { AirUnit } from '../../../core/types/air';
import { degrees, modeName } from '../modes';

interface AirTileProps {
  unit: AirUnit;
  onPress: (unit: AirUnit) => void;
}

export const AIR_TILE_HEIGHT = 108;

/** The state of one air unit. A tap opens its page. */
export const AirTile = memo(function AirTile({ unit, onPress }: AirTileProps) {
  const { t } = MessageCatalog;
  const { name, airIndex, airType, isLine, mode, onOff, roomName, settingTemperature } = unit;
  const isLit = isLine && onOff;
  const whole = airIndex === ALL_INDOOR_UNITS ? `(${t('page2_txt1')})` : '';
  const state = isLine ? t(modeName(mode, airType)) : t('offline');
  const note = !isLit && styles.faint;
  return (
    <Touchable role="button" name={`${name}${whole}, ${roomName}, ${state}`} onPress={() => onPress(unit)} style={[styles.tile, panel(isLit)]}>
      <OnLight value={isLit}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.note, styles.state, note, !isLine && { color: theme().text.warn }]}>{state}</Text>
          <Text numberOfLines={1} style={[styles.note, styles.room, note]}>{roomName}</Text>
        </View>
        <View style={styles.line}>
          <Icon name={(iconLists.KT_ICON_BUTTON[mode] || iconLists.KT_ICON_BUTTON[MODE_OFF]) as IconName} size={28} />
          {airType !== AirUtil.TYPE_FA && <Text style={[styles.temperature, !isLit && styles.faint]}>{degrees(settingTemperature)}</Text>}
        </View>
        <View style={styles.names}>
          <Text numberOfLines={1} style={[styles.name, styles.own]}>{name}</Text>
          <Text numberOfLines={1} style={[styles.name, styles.whole]}>{whole}</Text>
        </View>
      </OnLight>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  tile: { height: AIR_TILE_HEIGHT, paddingHorizontal: 12, paddingVertical: 10, borderRadius: look.radius, justifyContent: 'space-between' },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  note: { fontSize: 12, lineHeight: 16 },
  state: { flexShrink: 0 },
  room: { flexShrink: 1 },
  faint: { color: look.faint },
  temperature: { fontSize: 22, lineHeight: 28, fontWeight: '300' },
  names: { flexDirection: 'row' },
  own: { flexShrink: 1 },
  whole: { flexShrink: 0 },
  name: { fontSize: 14, lineHeight: 19, fontWeight: '500' },
});

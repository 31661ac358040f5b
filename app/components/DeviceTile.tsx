import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { look, OnLight, panel } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

interface DeviceTileProps {
  name: string;
  icon?: IconName;
  isOffline?: boolean;
  /** Only set if a tap toggles the device. */
  isOn?: boolean;
  hasArrow?: boolean;
  onPress: () => void;
  onLongPress?: () => void;
}

export const DEVICE_TILE_HEIGHT = look.row;

/** Tile of a device without quick controls, shown among lamps and curtains. A tap opens its page or toggles it. */
export function DeviceTile({ name, icon, isOffline, isOn, hasArrow, onPress, onLongPress }: DeviceTileProps) {
  return (
    <Touchable role={isOn === undefined ? 'button' : 'switch'} name={name} checked={isOn} onPress={onPress} onLongPress={onLongPress} style={[styles.tile, panel(isOn)]}>
      <OnLight value={!!isOn}>
        <View style={styles.picture}>{icon && <Icon name={icon} size={22} />}</View>
        <Text numberOfLines={2} style={[styles.name, isOffline && styles.offline]}>{name}</Text>
        {hasArrow && <Icon name="ARROW_ICON_RIGHT" size={14} />}
      </OnLight>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  tile: {
    height: DEVICE_TILE_HEIGHT, marginHorizontal: look.gap, marginBottom: look.gap, borderRadius: look.radius, paddingHorizontal: look.inset,
    flexDirection: 'row', alignItems: 'center',
  },
  picture: { width: 38 },
  name: { flex: 1, minWidth: 0, lineHeight: 20 },
  offline: { opacity: 0.5 },
});

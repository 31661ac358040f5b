import { StyleSheet, View } from 'react-native';
import { deviceIcon } from '../../components/deviceIcons';
import { Icon } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { BleUtil } from '../../mesh/BleUtil';
import { airName } from '../choice/AirUnits';
import type { TimerTarget } from './targets';

/** A target of a timer, with the values that it gets. */
export function TargetRow({ target, info, onPress }: { target: TimerTarget; info: string; onPress: () => void }) {
  const isAir = 'mode' in target;
  const icon = isAir ? 'HOME_ICON_KT' : deviceIcon(target);
  const colour = 'hue' in target && info.endsWith('RGB') && <View style={[styles.colour, { backgroundColor: BleUtil.hslToRgb(target.hue, -1, 0.5) }]} />;
  return <ListRow title={isAir ? airName(target) : target.name} subtitle={info} icon={icon && <Icon name={icon} size={22} />} mark={colour} onPress={onPress} />;
}

const styles = StyleSheet.create({
  colour: { width: 12, height: 12, borderRadius: 6 },
});

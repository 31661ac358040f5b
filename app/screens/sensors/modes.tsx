import type { IconName } from '../../components/Icon';
import { Icon } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { Section } from '../../components/Section';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { Screen } from '../../core/Screen';
import { MeshUtil } from '../../home/MeshUtil';
import type { SensorModeParams } from './pages';

interface Mode {
  name: MessageKey;
  /** What the sensor does in it. */
  tips: MessageKey;
  icon: IconName;
  route: 'EditSensorExist' | 'EditSensorNone' | 'EditSensorConstantIlluminance' | 'EditSensorNormal';
}

export const modes: Record<number, Mode> = {
  [SensorModeConst.SENSOR_MODE_EXIT]: { name: 'mode_of_existence', tips: 'mode_of_existence_tips', icon: 'GXY_ICON_CZMS', route: 'EditSensorExist' },
  [SensorModeConst.SENSOR_MODE_NO_ONE]: { name: 'unmanned_mode', tips: 'unmanned_mode_tips', icon: 'GXY_ICON_WRMS', route: 'EditSensorNone' },
  [SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION]: {
    name: 'constant_illumination_mode', tips: 'unmanned_mode_tips', icon: 'GXY_ICON_WRMS', route: 'EditSensorConstantIlluminance',
  },
  [SensorModeConst.SENSOR_MODE_NORMAL]: { name: 'normal_mode', tips: 'normal_mode_tips', icon: 'GXY_ICON_WRMS', route: 'EditSensorNormal' },
};

/** On a mode's own page, the way to the others. */
export function ModeSection({ page: { params, navigation }, mode, tips = modes[mode].tips }: { page: Screen<object, SensorModeParams>; mode: number; tips?: MessageKey }) {
  const { t } = MessageCatalog;
  const { name, icon } = modes[mode];
  return (
    <Section title={t('edit_sensor_new_tips5')}>
      <ListRow
        title={t(name)} explanation={t(tips)} icon={<Icon name={icon} size={27} />}
        onPress={() => MeshUtil.authorityAdminOrUser() && navigation.navigate('EditSensorMode', { ...params, mode })}
      />
    </Section>
  );
}

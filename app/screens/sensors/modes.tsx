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
    name: 'constant_illumination_mode', tips: 'sensor_constant_illumination_txt1', icon: 'GXY_ICON_WRMS', route: 'EditSensorConstantIlluminance',
  },
  [SensorModeConst.SENSOR_MODE_NORMAL]: { name: 'normal_mode', tips: 'normal_mode_tips', icon: 'GXY_ICON_WRMS', route: 'EditSensorNormal' },
};

/** The icon for the sensor's present mode. The list of modes has different icons. */
export const ModeIcon = ({ mode }: { mode: number }) => (
  <Icon name={mode === SensorModeConst.SENSOR_MODE_NO_ONE ? 'GXY_ICON_WRMS' : 'GXY_ICON_CZMS'} size={27} />
);

/** A row on the page of a mode that leads to the other modes. */
export function ModeSection({ page, mode }: { page: Screen<object, SensorModeParams>; mode: number }) {
  const { t } = MessageCatalog;
  return (
    <Section title={t('edit_sensor_new_tips5')}>
      <ListRow
        title={t(modes[mode].name)} explanation={t(modes[mode].tips)} icon={<ModeIcon mode={mode} />}
        onPress={() => MeshUtil.authorityAdminOrUser() && page.navigation.navigate('EditSensorMode', { ...page.params, mode })}
      />
    </Section>
  );
}

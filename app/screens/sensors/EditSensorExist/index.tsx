import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { NumberSection, PresenceModePage, seconds } from '../PresenceModePage';
import { EditSensorExist } from './EditSensorExist';

function EditSensorExistView({ screen: page, state: { value } }: ViewProps<EditSensorExist>) {
  const { t } = MessageCatalog;
  const { pid, cid } = page.params;
  return (
    <PresenceModePage page={page}>
      {DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid) && (
        <NumberSection
          page={page} name="illumination" note="edit_sensor_new_tips14" value={value?.limit?.luxLimit}
          text={lux => (lux ? `${t('less_than_sign')}${lux} ${t('lux')}` : t('nothing'))} onPress={() => page.chooseLuxLimit()}
        />
      )}
      <NumberSection page={page} name="trigger_interval" note="edit_sensor_new_tips15" value={value?.interval} text={seconds} onPress={() => page.chooseInterval()} />
    </PresenceModePage>
  );
}

export default screen(EditSensorExist, EditSensorExistView);

import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { UNREAD, ValueRow } from '../../../components/SettingRows';
import { SensorModeConst } from '../../../commands/SensorModeConst';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { FirmwareDialog, WakeDialog } from '../../DeviceDialogs';
import { MigrationDialogs } from '../../lights/migration/MigrationDialogs';
import { IdentityRows } from '../IdentityRows';
import { ModeIcon, modes } from '../modes';
import { EditSensorNew } from './EditSensorNew';

function EditSensorNewView({ screen: page, state: { battery, isOnline } }: ViewProps<EditSensorNew>) {
  const { t } = MessageCatalog;
  const offer = useObservable(page.firmware.offer);
  const { sensitivity, name } = useIdentity(page);
  return (
    <Page
      title={name} scrolls
      foot={<Button title={t('save_config')} onPress={() => void page.save()} />}
    >
      <WorkRows page={page} isOnline={isOnline} />
      <IdentityRows sensor={page.identity} title={t('edit_sensor_new_tips4')}>
        {page.hasSensitivity && (sensitivity || isOnline
          ? <ValueRow name={t('sensor_sensitivity')} value={sensitivity && t(sensitivity)} onPress={() => page.chooseSensitivity()} />
          : <ListRow title={t('sensor_sensitivity')} isOffline onPress={() => page.chooseSensitivity()} />)}
        {page.hasParameters && <ListRow title={t('sensing_parameter_configuration')} onPress={() => page.openParameters()} />}
        <ListRow title={t('more_setting')} hasNews={!!offer} value={offer && t('new_version_update')} onPress={() => page.openMore()} />
      </IdentityRows>
      {page.canBeReplaced && <ListRow isPanel title={t('configuration_migration')} onPress={() => page.replace()} />}
      {battery && <WakeDialog battery={battery} message="sensor_tips1" />}
      <FirmwareDialog firmware={page.firmware} />
      <MigrationDialogs migration={page.migration} />
    </Page>
  );
}

function useIdentity({ identity }: EditSensorNew) {
  useObservable(identity.values);
  return identity;
}

/** The sensor's mode, and what it measures. */
function WorkRows({ page, isOnline }: { page: EditSensorNew; isOnline: boolean }) {
  const { t } = MessageCatalog;
  useObservable(page.readBack.told);
  useObservable(page.readBack.saved);
  const { lux, isSomebody } = useObservable(page.surroundings.measured);
  const { mode } = page.readBack.work;
  const isNormal = mode === SensorModeConst.SENSOR_MODE_NORMAL;
  return (
    <>
      <Section title={t('edit_sensor_new_tips1')}>
        {mode ? (
          <ListRow
            title={t(modes[mode].name)} subtitle={isNormal ? undefined : page.targetNames ?? UNREAD} onPress={() => page.openMode()}
            icon={<ModeIcon mode={mode} />}
          />
        ) : <ListRow title={t('work_mode')} subtitle={UNREAD} isOffline={!isOnline} disabled={isOnline} onPress={() => page.openMode()} />}
      </Section>
      {page.measuresLight && (
        <Section title={t('edit_sensor_new_tips2')}>
          <ListRow title={t('current_illumination')} subtitle={t('edit_sensor_new_tips3')} value={lux === undefined ? UNREAD : `${lux}${t('lux')}`} />
        </Section>
      )}
      {isNormal && (
        <Section title={t('edit_sensor_new_tips17')}>
          <ListRow title={t('edit_sensor_new_tips18')} value={isSomebody === undefined ? UNREAD : t(isSomebody ? 'someone' : 'uninhabited')} />
        </Section>
      )}
    </>
  );
}

export default screen(EditSensorNew, EditSensorNewView);

import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { deviceIcon } from '../../../components/deviceIcons';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { UNREAD, ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { isScene } from '../../../home/sensors/formerTargets';
import { keyOf } from '../../choice/targets';
import { WakeDialog } from '../../DeviceDialogs';
import { MigrationDialogs } from '../../lights/migration/MigrationDialogs';
import { EffectivePeriodRow } from '../EffectivePeriodRow';
import { IdentityRows, SensitivityRow } from '../IdentityRows';
import { seconds } from '../LampModePage';
import { EditSensor } from './EditSensor';

function EditSensorView({ screen: page, state: { lux, leaving } }: ViewProps<EditSensor>) {
  const { t } = MessageCatalog;
  useObservable(page.questions.told);
  useObservable(page.identity.values);
  const offer = useObservable(page.firmware.offer);
  const { targets, hasScene, manner: { interval, offTime, limit } } = page;
  const inLux = (value: number) => `${value} ${t('lux')}`;
  return (
    <Page title={page.params.name} onBack={() => page.navigation.goBack()} scrolls foot={<Button title={t('save_config')} onPress={() => void page.save()} />}>
      <IdentityRows sensor={page.identity} />
      <Section>
        {!page.battery && <SensitivityRow sensor={page.identity} />}
        {!hasScene && <ValueRow name={t('trigger_interval')} value={interval === undefined ? undefined : seconds(interval)} onPress={() => page.chooseInterval()} />}
        {page.measuresLight && <ListRow title={t('current_illumination')} value={lux === undefined ? UNREAD : inLux(lux)} />}
      </Section>
      <Section>
        <ListRow title={t('add_trigger_action')} value={targets ? undefined : UNREAD} disabled={!targets} onPress={() => page.chooseTargets()} />
        {targets?.map(target => (
          <ListRow
            key={keyOf(target)} title={target.name} icon={<Icon name={isScene(target) ? 'SCENE_ICON' : deviceIcon({ ...target, onOff: false })!} size={24} />}
            onPress={() => page.openLight(target)} onLongPress={() => page.askToRemove(target)}
          />
        ))}
      </Section>
      <Section>
        {page.measuresLight && (
          <ValueRow name={t('illumination')} value={limit && (limit.luxLimit ? t('less_than_sign') + inLux(limit.luxLimit) : t('nothing'))} onPress={() => page.chooseLuxLimit()} />
        )}
        {!hasScene && <ValueRow name={t('auto_off')} value={offTime === undefined ? undefined : offTime ? seconds(offTime) : t('never')} onPress={() => page.chooseOffTime()} />}
        <EffectivePeriodRow period={limit} onChange={period => limit && page.change({ limit: { ...period, luxLimit: limit.luxLimit } })} />
      </Section>
      <Section>
        <ListRow title={t('more_setting')} hasNews={!!offer} value={offer && t('new_version_update')} onPress={() => page.openMore()} />
      </Section>
      {page.canBeReplaced && <ListRow isPanel title={t('configuration_migration')} onPress={() => page.replace()} />}
      {leaving && (
        <Dialog message={`${t('edit_sensor_tips1')} ${leaving.name}？`} onClose={() => page.setState({ leaving: undefined })} onConfirm={() => page.remove()} />
      )}
      {page.battery && <WakeDialog battery={page.battery} message="sensor_tips1" />}
      <MigrationDialogs migration={page.migration} />
    </Page>
  );
}

export default screen(EditSensor, EditSensorView);

import { useState } from 'react';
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
import { MeshUtil } from '../../../home/MeshUtil';
import { isScene } from '../../../home/sensors/formerTargets';
import { keyOf } from '../../choice/targets';
import { WakeDialog } from '../../DeviceDialogs';
import { MigrationDialogs } from '../../lights/migration/MigrationDialogs';
import { EffectivePeriodRow } from '../EffectivePeriodRow';
import { IdentityRows } from '../IdentityRows';
import { seconds } from '../PresenceModePage';
import { EditSensor, type NamedTarget } from './EditSensor';

function EditSensorView({ screen: page, state: { battery } }: ViewProps<EditSensor>) {
  const { t } = MessageCatalog;
  useObservable(page.identity.values);
  const offer = useObservable(page.firmware.offer);
  return (
    <Page title={page.identity.name} scrolls foot={<Button title={t('save_config')} onPress={() => void page.save()} />}>
      <IdentityRows sensor={page.identity}>
        {!battery && <ValueRow name={t('sensor_sensitivity')} value={page.identity.sensitivity && t(page.identity.sensitivity)} onPress={() => page.chooseSensitivity()} />}
      </IdentityRows>
      <WorkRows page={page} />
      <Section>
        <ListRow title={t('more_setting')} hasNews={!!offer} value={offer && t('new_version_update')} onPress={() => page.openMore()} />
      </Section>
      {page.canBeReplaced && <ListRow isPanel title={t('configuration_migration')} onPress={() => page.replace()} />}
      {battery && <WakeDialog battery={battery} message="sensor_tips1" />}
      <MigrationDialogs migration={page.migration} />
    </Page>
  );
}

/** The sensor's targets, and what they do. */
function WorkRows({ page }: { page: EditSensor }) {
  const { t } = MessageCatalog;
  const [leaving, setLeaving] = useState<NamedTarget>();
  const { lux } = useObservable(page.surroundings.measured);
  useObservable(page.questions.reported);
  useObservable(page.chosen);
  const { targets, hasScene, work: { interval, offTime, limit } } = page;
  const inLux = (value: number) => `${value} ${t('lux')}`;
  return (
    <>
      <Section>
        <ListRow title={t('add_trigger_action')} value={targets ? undefined : UNREAD} disabled={!targets} onPress={() => page.openTargets()} />
        {targets?.map(target => (
          <ListRow
            key={keyOf(target)} title={target.name} icon={<Icon name={isScene(target) ? 'SCENE_ICON' : deviceIcon({ ...target, onOff: false })!} size={24} />}
            onPress={page.hasLight(target) ? () => page.openLight(target) : undefined} onLongPress={() => MeshUtil.authorityAdminOrUser() && setLeaving(target)}
          />
        ))}
      </Section>
      <Section>
        {page.measuresLight && <ListRow title={t('current_illumination')} value={lux === undefined ? UNREAD : inLux(lux)} />}
        {page.measuresLight && (
          <ValueRow name={t('illumination')} value={limit && (limit.luxLimit ? t('less_than_sign') + inLux(limit.luxLimit) : t('nothing'))} onPress={() => page.chooseLuxLimit()} />
        )}
        <EffectivePeriodRow period={limit} mayChoose={page.mayChoosePeriod} onChange={period => limit && page.choose({ limit: { ...period, luxLimit: limit.luxLimit } })} />
      </Section>
      {!hasScene && (
        <Section>
          <ValueRow name={t('auto_off')} value={offTime === undefined ? undefined : offTime ? seconds(offTime) : t('never')} onPress={() => page.chooseOffTime()} />
          <ValueRow name={t('trigger_interval')} value={interval === undefined ? undefined : seconds(interval)} onPress={() => page.chooseInterval()} />
        </Section>
      )}
      {leaving && (
        <Dialog
          message={`${t('edit_sensor_tips1')} ${leaving.name}？`} isWarning onClose={() => setLeaving(undefined)}
          onConfirm={() => {
            setLeaving(undefined);
            page.remove(leaving);
          }}
        />
      )}
    </>
  );
}

export default screen(EditSensor, EditSensorView);

import { useState } from 'react';
import { PeriodRow } from '../../../components/PeriodRow';
import { Section } from '../../../components/Section';
import { SegmentRow } from '../../../components/SegmentRow';
import { ValueRow } from '../../../components/SettingRows';
import { SensorModeConst } from '../../../commands/SensorModeConst';
import { isDemo } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { functionName, namesOf, needsTargets, runsScene } from '../../buttons/functions';
import { NO_SCENE, type ButtonJob } from '../../buttons/SwitchButtonSetting/button';
import { sceneName } from '../../buttons/SwitchButtonSetting/stored';
import { SettingPage } from '../../SettingPage';
import { ModeSection } from '../modes';
import { EditSensorNormal } from './EditSensorNormal';
import { MOVEMENT, NO_MOVEMENT } from './sensorKeys';

const { t } = MessageCatalog;

/** The lamps or the scene that the key controls. */
function TargetRow({ page, place, job }: { page: EditSensorNormal; place: number; job: ButtonJob }) {
  const { func, sceneId, targets } = job;
  if (!runsScene(func)) return <ValueRow name={t('bottom2')} value={namesOf(targets, 'light_num')} onPress={() => page.chooseLights(place, job)} />;
  const scene = sceneId === NO_SCENE ? t('nothing') : sceneName(page.home.get(), sceneId);
  return <ValueRow name={t('button_setting4')} value={scene} onPress={() => page.chooseScene(place, job)} />;
}

function EditSensorNormalView({ screen: page, state: { value } }: ViewProps<EditSensorNormal>) {
  const [place, setPlace] = useState(MOVEMENT);
  useObservable(page.home);
  const job = page.jobOf(place);
  const key = value?.keys[place];
  const luxText = key && (key.lux ? `${t('less_than_sign')}${key.lux}${t('lux')}` : t('nothing'));
  return (
    <SettingPage page={page} title={t('normal_mode')}>
      <ModeSection page={page} mode={SensorModeConst.SENSOR_MODE_NORMAL} />
      <Section>
        <SegmentRow
          choices={[{ value: MOVEMENT, name: t('someone') }, { value: NO_MOVEMENT, name: t('uninhabited') }]}
          chosen={place} disabled={isDemo()} onChoose={setPlace}
        />
        <ValueRow
          name={t('button_setting2')} value={job && (job.func ? functionName(job.func) : t('nothing'))} onPress={() => page.chooseFunction(place, job!)}
        />
        {job && (runsScene(job.func) || needsTargets(job.func)) && <TargetRow page={page} place={place} job={job} />}
      </Section>
      <Section note={t('edit_sensor_new_tips14')}>
        <ValueRow name={t('illumination')} value={luxText} onPress={() => page.chooseLux(place, key!.lux)} />
      </Section>
      {key && (
        <Section note={t('edit_sensor_new_tips10')}>
          <PeriodRow key={place} name={t('effective_period')} period={key.period} onChange={period => page.changeKey(place, { period })} />
        </Section>
      )}
    </SettingPage>
  );
}

export default screen(EditSensorNormal, EditSensorNormalView);

import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { TimeWheels } from '../../../components/TimeWheels';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { DeleteTimer } from '../../timers/DeleteTimer';
import { EditIngTimer } from './EditIngTimer';

function EditIngTimerView({ screen: page, state: { value } }: ViewProps<EditIngTimer>) {
  const { t } = MessageCatalog;
  if (!value) return null;
  return (
    <SettingPage page={page} title={t('timer_association')}>
      <Section title={t('setting_execution_time')}>
        <TimeWheels hour={value.hour} minute={value.minute} onChange={turned => page.change(turned)} />
      </Section>
      <Section title={t('associated_scene')}>
        {page.params.data.map(({ sceneId, name }) => (
          <ListRow key={sceneId} title={name} checked={sceneId === value.sceneId} isSingle onPress={() => page.change({ sceneId })} />
        ))}
      </Section>
      <DeleteTimer page={page} />
    </SettingPage>
  );
}

export default screen(EditIngTimer, EditIngTimerView);

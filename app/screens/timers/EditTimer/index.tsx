import { useMemo } from 'react';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { TargetRow } from '../../automations/TargetRow';
import { shortClimateText, storedLists, timerAction, timerTarget } from '../../automations/targets';
import { dayNames, timeText, type TimerTime } from '../repeat';
import { EditTimer } from './EditTimer';

/** "Monday Wednesday Morning 7:05" */
function whenText({ days, hour, minute }: TimerTime): string {
  const names = days?.length ? dayNames(days) : [];
  return [...names, MessageCatalog.t(hour < 12 ? 'morning' : 'afternoon'), timeText(hour, minute)].join(' ');
}

function EditTimerView({ screen: page, state }: ViewProps<EditTimer>) {
  const { t } = MessageCatalog;
  const { name, sending, isDeleting } = state;
  return (
    <Page
      title={t('timer_association')} scrolls
      foot={<Button title={t('add_home_txt1')} isBusy={sending === 'save'} disabled={!!sending} onPress={() => void page.save()} />}
    >
      <Section>
        <FieldRow name={t('name').trim()} placeholder={t('edit_name')} value={name} onChangeText={to => page.rename(to)} />
      </Section>
      <Section title={t('while')}>
        <ListRow title={whenText(state)} isHeading onPress={() => page.openTime()} />
      </Section>
      {AppGlobals.IS_THEME_IMAGE_LOCAL ? <Work page={page} state={state} /> : <ListedWork page={page} state={state} />}
      {!page.isNew && <Section><ListRow title={t('delete_timer')} isWarning disabled={!!sending} onPress={() => page.askToDelete()} /></Section>}
      {isDeleting && <Dialog title={name || undefined} message={t('modal_txt1')} isWarning onClose={() => page.setState({ isDeleting: false })} onConfirm={() => void page.remove()} />}
    </Page>
  );
}

interface WorkProps {
  page: EditTimer;
  state: EditTimer['state'];
}

function Work({ page, state: { targets, scene } }: WorkProps) {
  const { t } = MessageCatalog;
  return (
    <Section>
      <ListRow title={t('associated_equipment')} value={targets.length ? targets.length + t('air_tips1') : t('select_device')} onPress={() => page.openTargets()} />
      <ListRow title={t('associated_scene')} value={scene?.sceneName ?? t('select_scene')} onPress={() => page.openScenes()} />
    </Section>
  );
}

/** A downloaded theme lists each target. */
function ListedWork({ page, state: { targets, scene } }: WorkProps) {
  const { t } = MessageCatalog;
  const openTargets = () => page.openTargets();
  const infos = useMemo(() => {
    const lists = storedLists();
    return targets.map(target => {
      const known = timerTarget(timerAction(target), lists);
      return 'mode' in known ? shortClimateText(known) : known.controlInfo;
    });
  }, [targets]);
  return (
    <Section title={t('association')}>
      {targets.map((target, index) => <TargetRow key={index} target={target} info={infos[index]} onPress={openTargets} />)}
      {!targets.length && <ListRow title={t('select_device')} onPress={openTargets} />}
      <ListRow title={scene?.sceneName ?? t('select_scene')} onPress={() => page.openScenes()} />
    </Section>
  );
}

export default screen(EditTimer, EditTimerView);

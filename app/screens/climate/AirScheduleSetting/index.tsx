import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { PickerSheet } from '../../../components/PickerSheet';
import { Section } from '../../../components/Section';
import { SegmentRow } from '../../../components/SegmentRow';
import { ToggleRow, ValueRow } from '../../../components/SettingRows';
import { StepRow } from '../../../components/StepRow';
import { hours, timeColumns } from '../../../components/TimeWheels';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { timeText } from '../../timers/repeat';
import { AirScheduleSetting } from './AirScheduleSetting';

function AirScheduleSettingView({ screen: page, state }: ViewProps<AirScheduleSetting>) {
  const { t } = MessageCatalog;
  const { isOn, mode, temperature, dialog } = state;
  const close = () => page.setState({ dialog: undefined });
  return (
    <Page
      title={t('schedule_time')} onBack={() => page.onBack()} scrolls
      foot={<Button title={t('add_home_txt1')} onPress={() => page.leave()} />}
    >
      <Section>
        <ToggleRow name={t('power')} isOn={isOn} onChange={to => page.setState({ isOn: to })} />
        <SegmentRow
          name={t('mode')} chosen={mode} disabled={!isOn} onChoose={to => page.setState({ mode: to })}
          choices={[{ value: 2, name: t('cooling') }, { value: 1, name: t('heating') }]}
        />
        <StepRow name={t('air_temperature')} value={temperature} disabled={!isOn} onStep={by => page.step(by)} />
      </Section>
      <Section title={t('time')}>
        {(['start', 'end'] as const).map(edge => (
          <ValueRow key={edge} name={t(edge)} value={timeText(state[edge].hour, state[edge].minute)} onPress={() => page.setState({ dialog: edge })} />
        ))}
      </Section>
      <Section><ListRow title={t('air_schedule_delete_time')} isWarning onPress={() => page.setState({ dialog: 'delete' })} /></Section>
      {(dialog === 'start' || dialog === 'end') && <TimeSheet page={page} edge={dialog} />}
      {dialog === 'delete' && <Dialog message={t('modal_txt1')} isWarning onClose={close} onConfirm={close} />}
      {dialog === 'leave' && <Dialog title={t('timer_tips1')} message={t('timer_tips2')} onClose={close} onConfirm={() => page.leave()} />}
    </Page>
  );
}

function TimeSheet({ page, edge }: { page: AirScheduleSetting; edge: 'start' | 'end' }) {
  const [hour, minute] = timeColumns(page.state[edge].hour, page.state[edge].minute);
  return (
    <PickerSheet
      title={MessageCatalog.t(edge)}
      columns={[{ ...hour, labels: [...hours, '24'] }, minute]}
      onClose={() => page.setState({ dialog: undefined })}
      onConfirm={([hour, minute]) => page.setState({ [edge]: { hour, minute }, dialog: undefined })}
    />
  );
}

export default screen(AirScheduleSetting, AirScheduleSettingView);

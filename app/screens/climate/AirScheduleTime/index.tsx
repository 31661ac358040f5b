import { Button } from '../../../components/Button';
import { Page } from '../../../components/Page';
import { turned, Weekdays } from '../../../components/Weekdays';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';

/** The days on which an air unit's schedule runs. They aren't stored anywhere yet. */
class AirScheduleTime extends Screen<{ days: number[] }> {
  state = { days: [6] };
}

function AirScheduleTimeView({ screen: page, state: { days } }: ViewProps<AirScheduleTime>) {
  const { t } = MessageCatalog;
  const close = () => page.navigation.goBack();
  return (
    <Page title={t('schedule_time')} scrolls foot={<Button title={t('add_home_txt1')} onPress={close} />}>
      <Weekdays days={days} onTurn={day => page.setState({ days: turned(days, day) })} />
    </Page>
  );
}

export default screen(AirScheduleTime, AirScheduleTimeView);

import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Weekdays } from '../../../components/Weekdays';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { presets } from '../repeat';
import { TimerRepeat } from './TimerRepeat';

function TimerRepeatView({ screen: page, state: { preset, days } }: ViewProps<TimerRepeat>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t(days ? 'customize' : 'repeat_execution')} scrolls
      foot={<Button title={t('add_home_txt1')} onPress={() => page.confirm()} />}
    >
      {days ? (
        <Weekdays days={days} onTurn={day => page.turn(day)} />
      ) : (
        <Section>
          {presets.map(one => <ListRow key={one.name} title={t(one.name)} checked={one === preset} isSingle onPress={() => page.choose(one)} />)}
          <ListRow title={t('customize')} checked={preset === 'customize'} isSingle onPress={() => page.choose('customize')} />
        </Section>
      )}
    </Page>
  );
}

export default screen(TimerRepeat, TimerRepeatView);

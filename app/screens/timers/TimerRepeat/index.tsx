import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { weekdays } from '../../../components/WeekdayRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { presets } from '../repeat';
import { TimerRepeat } from './TimerRepeat';

function TimerRepeatView({ screen: page, state: { preset, days } }: ViewProps<TimerRepeat>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t(days ? 'customize' : 'repeat_execution')} onBack={() => page.navigation.goBack()} scrolls
      foot={<Button title={t('add_home_txt1')} onPress={() => page.confirm()} />}
    >
      {days ? (
        <Section>
          {weekdays.map((name, day) => <ListRow key={name} title={t(name)} checked={days.includes(day)} onPress={() => page.turn(day)} />)}
        </Section>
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

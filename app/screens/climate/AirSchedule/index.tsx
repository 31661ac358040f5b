import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { timeText } from '../../timers/repeat';

interface Params {
  /** Name of the air unit. */
  name: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirSchedule: Params;
  }
}

/** Samples: no air unit keeps a schedule yet. */
const periods = [{ hour: 0, hours: 7, degrees: 18 }, { hour: 7, hours: 15, degrees: 18 }, { hour: 22, hours: 2, degrees: 18 }];

/** The periods of a day. */
export class AirSchedule extends Screen<{ isAdding: boolean }, Params> {
  state = { isAdding: false };

  add(): void {
    this.setState({ isAdding: false });
    this.navigation.navigate('AirScheduleSetting');
  }
}

function AirScheduleView({ screen: page, state: { isAdding } }: ViewProps<AirSchedule>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={page.params.name + t('schedule')} scrolls
      foot={<Button title={t('air_schedule_add_time')} onPress={() => page.setState({ isAdding: true })} />}
    >
      <Section title={t('monday')}>
        <View style={styles.day}>
          {periods.map(({ hour, hours, degrees }) => {
            const start = timeText(hour, 0);
            return (
              <View key={hour} style={{ flex: hours }}>
                <Touchable role="button" name={`${start}, ${degrees}℃`} disabled={!isAdding} hitSlop={10} onPress={() => page.add()} style={styles.period}>
                  {isAdding ? <Icon name="KT_ICON_RC_ADD" size={20} /> : <Text>{degrees}</Text>}
                </Touchable>
                <Text style={styles.start}>{start}</Text>
              </View>
            );
          })}
        </View>
      </Section>
      <Section><ListRow title={t('schedule_time')} onPress={() => page.navigation.navigate('AirScheduleTime')} /></Section>
    </Page>
  );
}

const styles = StyleSheet.create({
  day: { flexDirection: 'row', gap: 2, paddingVertical: look.inset, paddingLeft: look.inset, paddingRight: look.inset + 10 },
  period: { height: look.touch, borderRadius: 4, backgroundColor: look.field, alignItems: 'center', justifyContent: 'center', opacity: 1 },
  // Fixed, as the last period is narrower than its time.
  start: { width: 44, marginTop: 6, fontSize: look.small, color: look.faint },
});

export default screen(AirSchedule, AirScheduleView);

import { StyleSheet } from 'react-native';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { screen, type ViewProps } from '../../../core/Screen';
import { airName, airState } from '../../choice/AirUnits';
import { ValuesPage } from '../../choice/ValuesPage';
import { TimerDetails } from './TimerDetails';

const TimerDetailsView = ({ screen: page }: ViewProps<TimerDetails>) => (
  <ValuesPage
    page={page}
    title="timer_association_motion"
    renderOwn={unit => (
      <ListRow isPanel title={airName(unit)} subtitle={airState(unit)} icon={<Icon name="SHEBEI_ICON_KT" />} onPress={() => page.openAir(unit)} style={styles.air} />
    )}
  />
);

const styles = StyleSheet.create({ air: { marginTop: 0, marginBottom: look.gap } });

export default screen(TimerDetails, TimerDetailsView);

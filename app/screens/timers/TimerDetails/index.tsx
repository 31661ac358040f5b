import { screen, type ViewProps } from '../../../core/Screen';
import { AirRow } from '../../choice/AirRow';
import { ValuesPage } from '../../choice/ValuesPage';
import { TimerDetails } from './TimerDetails';

const TimerDetailsView = ({ screen: page }: ViewProps<TimerDetails>) =>
  <ValuesPage page={page} title="timer_association_motion" renderOwn={unit => <AirRow unit={unit} onPress={() => page.openAir(unit)} />} />;

export default screen(TimerDetails, TimerDetailsView);

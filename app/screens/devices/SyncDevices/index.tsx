import { useRoute } from '@react-navigation/native';
import type { ParamsOf } from '../../../core/routes';
import { screen } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { MoveDevices } from './MoveDevices';
import { SyncDevices } from './SyncDevices';

const Copy = screen(SyncDevices, ChoicePage);
const Move = screen(MoveDevices, ChoicePage);

export default function SyncDevicesRoute() {
  const { router } = useRoute().params as ParamsOf<'SyncDevices'>;
  return router === 'ChangeArea' ? <Move /> : <Copy />;
}

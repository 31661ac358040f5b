import { LightUtil } from '../../../commands/LightUtil';
import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { UNREAD } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { LowPowerUtil } from '../../../home/configuration/LowPowerUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';

const { t } = MessageCatalog;

interface Params {
  btAddr: string;
  pid: number;
  cid: number;
  /** Both in seconds. */
  wakeDuration: number;
  totalWorkingHours: number;
  /** How often each key was pressed. */
  operationalStatusData: readonly { name: string; number: number }[];
}

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceOperationalStatus: Params;
  }
}

/** Statistics of a battery device, as it reported them to the page before, and its clock. */
export class DeviceOperationalStatus extends Screen<{ currentTime?: string }, Params> {
  state: { currentTime?: string } = {};

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
    // The event doesn't contain the sender's address.
    this.addCleanup(QxBleApi.on('onTimeStatus', ({ year, month, day, hour, minute }) => {
      this.setState({ currentTime: `${year}-${month}-${day} ${hour}:${String(minute).padStart(2, '0')}` });
    }));
    this.askTime();
  }

  private askTime(): void {
    LightUtil.getLightTime(this.params.btAddr, AppGlobals.UNIT0);
  }

  /** The device doesn't acknowledge the time, so its clock is read again. */
  synchronise(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    LowPowerUtil.syncLowPowerTime(this.params.btAddr);
    this.askTime();
  }
}

function DeviceOperationalStatusView({ screen: page, state: { currentTime } }: ViewProps<DeviceOperationalStatus>) {
  const { pid, cid, wakeDuration, totalWorkingHours, operationalStatusData } = page.params;
  const hasClock = AppGlobals.IS_THEME_IMAGE_LOCAL;
  return (
    <Page
      title={t('operational_status')} scrolls
      foot={hasClock && <Button title={t('sync_time')} onPress={() => page.synchronise()} />}
    >
      <Section>
        {hasClock && <ListRow title={t('current_time')} value={currentTime ?? UNREAD} />}
        <ListRow title={t('wake_duration')} value={`${wakeDuration}s`} />
        <ListRow title={t('total_working_hours')} value={`${totalWorkingHours}s`} />
      </Section>
      {DeviceFunctionByPidCidUtil.isPowerSwitch(pid, cid) && (
        <Section>{operationalStatusData.map(({ name, number }) => <ListRow key={name} title={name} value={String(number)} />)}</Section>
      )}
    </Page>
  );
}

export default screen(DeviceOperationalStatus, DeviceOperationalStatusView);

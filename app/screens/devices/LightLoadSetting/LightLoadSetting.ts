import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { DeviceUnit } from '../../../core/types/cloud';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { MeshUtil } from '../../../home/MeshUtil';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { saveDriverLoads } from '../../../home/panels/driverLoads';

interface LightLoadSettingParams {
  /** The driver's address. */
  btAddr: string;
  pid: number;
  cid: number;
  appId: number;
  /** The driver's room; -1 for none. */
  roomId: number;
  tag: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    LightLoadSetting: LightLoadSettingParams;
  }
}

interface State {
  /** Undefined until the home's records have come. */
  loads?: readonly DeviceUnit[];
  /** The user's changes, by unit. */
  hidden: Readonly<Record<number, boolean>>;
  isSaving: boolean;
}

/** Which outputs of a driver are lights of the home. */
export class LightLoadSetting extends Screen<State, LightLoadSettingParams> {
  state: State = { hidden: {}, isSaving: false };

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
    void this.load();
  }

  private async load(): Promise<void> {
    if (!cachedCloudUnits()) await ServerUtil.loadHomeUnits();
    const records = cachedCloudUnits()?.ofDevice.get(this.params.btAddr) ?? [];
    this.setState({ loads: records.filter(({ unit }) => Number(unit) !== 0) });
  }

  isHidden = ({ unit, visible }: DeviceUnit): boolean => this.state.hidden[unit] ?? !visible;

  turn(load: DeviceUnit): void {
    if (!this.state.isSaving) this.setState({ hidden: { ...this.state.hidden, [load.unit]: !this.isHidden(load) } });
  }

  async save(): Promise<void> {
    const { btAddr, roomId } = this.params;
    const { loads = [], isSaving } = this.state;
    if (isSaving || !MeshUtil.authorityAdminOrUser() || isDemo()) return;
    const changed = loads.filter(load => this.isHidden(load) === load.visible).map(record => ({ record, isHidden: this.isHidden(record) }));
    if (changed.length) {
      this.setState({ isSaving: true });
      const isSaved = await saveDriverLoads(btAddr, Math.max(0, roomId), changed);
      if (!this.isMounted) return;
      this.setState({ isSaving: false });
      // Reads the records again, so that loads that have accepted the change don't get it twice.
      if (!isSaved) return void this.load();
      toastShort(MessageCatalog.t('toast28'));
    }
    this.navigation.goBack();
  }
}

import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import type { AirUnit } from '../../../core/types/air';
import { ALL_INDOOR_UNITS, AirUtil } from '../../../commands/AirUtil';
import { isSameAirUnit } from '../../../home/climate/airUnits';
import { nameOf } from '../../../home/climate/gatewayUnits';
import { deleteRecord, isMissing } from '../../../home/climate/missingUnits';
import { recordedAirUnit, saveAirUnit } from '../../../home/climate/saveAirUnit';
import { readVersion } from '../../../home/data/newerFirmware';
import { followRooms, unlessDeleted, type Room } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import type { BacklightHours } from '../../../home/panels/panelParts';
import { BleUtil } from '../../../mesh/BleUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsNow } from '../../../mesh/devices/units';
import { Deletion } from '../../Deletion';
import { FirmwareOffer } from '../../FirmwareOffer';
import { LiveSettings } from '../../LiveSettings';
import { onUnitDeleted } from '../onUnitDeleted';
import { panelSettings, type PanelValues, settingsOf } from '../panelSettings';

interface Params {
  item: AirUnit;
  /** The list that contains the unit. */
  data?: () => readonly AirUnit[];
  /** Called with the changes when the page closes. */
  callback: (changed: Partial<AirUnit>) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AirMoreSetting: Params;
  }
}

interface State {
  item: AirUnit;
  rooms?: readonly Room[];
  /** App id and version, as in "61906 2.4"; empty until the panel has reported it. */
  version: string;
  isSaving?: boolean;
  /** An indoor unit that is not reported any more. */
  isMissing?: boolean;

  // what the user has chosen
  name?: string;
  roomId?: number;
  hours?: BacklightHours;
}

/** Name and room of an air unit, and the settings that its panel stores. */
export class AirMoreSetting extends Screen<State, Params> {
  state: State = { item: this.params.item, version: '' };

  readonly isPanel = this.params.item.type === 'HVAC';
  readonly isGateway = this.isPanel && DeviceFunctionByPidCidUtil.isAirIracc(this.params.item.pid, this.params.item.cid);
  readonly panel = { btAddr: String(this.params.item.id), pid: this.params.item.pid, cid: this.params.item.cid };
  readonly settingNames = this.isPanel && !this.isGateway ? settingsOf(this.panel) : [];

  readonly settings = new LiveSettings<PanelValues>(this, this.panel.btAddr, panelSettings(this.panel));
  readonly deletion = new Deletion(this, this.panel.btAddr, () => this.isOnline);
  readonly firmware = new FirmwareOffer(this, () => ({ ...this.panel, version: this.state.version, appId: readVersion(this.state.version)?.appId ?? 0 }), true);
  private saved: Partial<AirUnit> = {};

  protected override mounted(): void {
    followRooms(this, 'light', rooms => this.setState({ rooms, roomId: unlessDeleted(rooms, this.state.roomId) }));
    this.on('air_change', units => {
      const reported = units.find(unit => isSameAirUnit(unit, this.params.item));
      // Someone else may rename or move it. What the user has chosen here stays.
      if (reported) this.setState({ item: { ...this.state.item, name: reported.name, roomId: reported.roomId } });
    });
    if (!this.isPanel) {
      onUnitDeleted(this, this.params.item, () => this.closeAsDeleted());
      void isMissing(this.params.item).then(isMissing => this.setState({ isMissing }));
      return void recordedAirUnit(this.params.item).then(item => this.setState({ item }));
    }
    this.deletion.listen();
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.on('devices_change', () => this.followVersion());
    this.followVersion();
    this.settings.load(this.settingNames);
  }

  private followVersion(): void {
    const version = unitsNow().device(this.panel.btAddr)?.version ?? '';
    if (version === this.state.version) return;
    this.setState({ version });
    void this.firmware.check();
  }

  // what the page shows

  get name(): string {
    return this.state.name ?? this.state.item.name;
  }

  /** Undefined until the rooms are known. */
  get room(): { roomId: number; name: string } | undefined {
    const { rooms, item, roomId = item.roomId } = this.state;
    return rooms && (rooms.find(room => room.roomId === roomId) ?? { roomId: 0, name: MessageCatalog.t('room0') });
  }

  /** Only a whole panel can be deleted, as indoor units exist as long as their gateway reports them. */
  get canBeDeleted(): boolean {
    return this.isPanel && (!this.isGateway || this.params.item.airIndex === ALL_INDOOR_UNITS);
  }

  get canBeAssociated(): boolean {
    return this.isPanel && !this.isGateway && this.params.item.airType === AirUtil.TYPE_AC;
  }

  // what the user does

  get isOnline(): boolean {
    return !!unitsNow().device(this.panel.btAddr);
  }

  requireReachable(): boolean {
    return !this.isPanel || MeshUtil.requireReachable(this.panel.btAddr);
  }

  private mayChange(): boolean {
    return this.requireReachable() && MeshUtil.authorityAdminOrUser();
  }

  rename(name: string): void {
    if (this.mayChange()) this.setState({ name });
  }

  chooseRoom(): void {
    if (!this.mayChange()) return;
    this.navigation.navigate('RoomSelect', { roomId: this.room?.roomId ?? 0, apperanceType: AppGlobals.LIGHT_TYPE, callback: (roomId, rooms) => this.setState({ roomId, rooms }) });
  }

  choose(type: 'airType' | 'bgLevel' | 'compTemp' | 'bgDuration'): void {
    if (!this.requireReachable()) return;
    this.navigation.navigate('HvacSetting', {
      ...this.panel, type,
      callback: value => {
        this.settings.received(type, value as PanelValues[typeof type]);
        if (!this.isMounted) this.tell();
      },
    });
  }

  chooseKeyColour(): void {
    if (MeshUtil.authorityAdminOrUser() && !isDemo()) this.navigation.navigate('SwitchBgColor', { ...this.panel, callback: () => void this.settings.probe(['keyColour']) });
  }

  chooseZones(): void {
    this.navigation.navigate('DazzlingLight', { ...this.panel, callback: (colours: number[]) => this.settings.received('zones', { unused: 0, colours }) });
  }

  openFirmware(): void {
    const { version } = this.state;
    if (!this.requireReachable() || !version || !MeshUtil.authorityAdminOrUser() || isDemo()) return;
    this.navigation.navigate('Firmware', { ...this.panel, version, appId: readVersion(version)?.appId, isMcu: false });
  }

  associate(): void {
    if (this.requireReachable()) this.navigation.navigate('HvacAssociate', { btAddr: this.panel.btAddr, data: this.params.data });
  }

  async deleteMissing(): Promise<void> {
    this.setState({ isSaving: true });
    const refusal = await deleteRecord(this.params.item);
    if (!this.isMounted) return;
    this.setState({ isSaving: false });
    if (refusal) return toastShort(refusal);
    // The server's own notice takes seconds.
    events.emit('update_air_setting', { unit: this.params.item, taken: { visible: false } });
    toastShort(MessageCatalog.t('toast17'));
    // Also closes the page below, which is about the same unit.
    this.navigation.pop(2);
  }

  async save(): Promise<void> {
    const { state: { item, roomId, hours } } = this;
    const name = this.name.trim();
    if (!this.mayChange()) return;
    const isRenamed = name !== item.name;
    // The app itself calls an indoor unit "0(Hall)", which nobody could type.
    if (isRenamed && this.isPanel && !BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return;
    this.setState({ isSaving: true });
    const isSaved = await saveAirUnit(item, { ...(isRenamed && { name }), ...(roomId !== undefined && { roomId }), hours });
    if (isSaved) this.saved = { ...(isRenamed && { name: nameOf(name, item.id, item.airSystemName) }), ...(roomId !== undefined && { roomId, roomName: this.room?.name }) };
    if (!this.isMounted) return this.tell();
    this.setState({ isSaving: false });
    if (!isSaved) return;
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }

  private tell(): void {
    const airTypeData = this.settings.values.get().airType?.workMode.airTypes;
    this.params.callback({ ...this.saved, ...(airTypeData && { airTypeData }) });
  }

  protected override unmounted(): void {
    this.tell();
  }
}

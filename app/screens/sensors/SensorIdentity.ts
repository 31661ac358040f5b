import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { refuse } from '../../core/guards';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { observable } from '../../core/observable';
import type { Screen } from '../../core/Screen';
import { cachedCloudUnits, recordOfUnit } from '../../home/data/cloudUnits';
import { followRooms, unlessDeleted, type Room } from '../../home/lists/roomLists';
import { MeshUtil } from '../../home/MeshUtil';
import { recordedIndex } from '../../home/sensors/actionRecords';
import { getSensitivity } from '../../mesh/control/sensors';
import { unitsNow } from '../../mesh/devices/units';
import { QxBleApi } from '../../mesh/QxBleApi';

interface SensorParams {
  btAddr: string;
  /** As the home's lists count it. */
  unitIndex: number;
  name: string;
}

interface Identity {
  rooms?: readonly Room[];
  /** Raw value, as reported by the sensor. */
  reportedSensitivity?: number;
  /** The sensor reacts to motion. */
  isSensing?: boolean;

  // chosen here
  name?: string;
  roomId?: number;
  sensitivity?: number;
}

export const sensitivities: readonly { name: MessageKey; value: number }[] = [
  { name: 'low', value: 6550 }, { name: 'medium', value: 32750 }, { name: 'high', value: 65535 },
];

const SILENCE_MS = 5000;
const { CURTAIN_GROUP_NUM, SENSOR_GROUP_NUM } = AppGlobals;

/** Name, room and sensitivity, which the pages of old and new sensors have in common. */
export class SensorIdentity {
  readonly values = observable<Identity>({});

  constructor(private readonly page: Screen<object, SensorParams>, private readonly isOnline: () => boolean) {}

  set(news: Identity): void {
    this.values.set({ ...this.values.get(), ...news });
  }

  followRooms(): void {
    followRooms(this.page, 'sensor', rooms => this.set({ rooms, roomId: unlessDeleted(rooms, this.values.get().roomId) }));
  }

  /** The report has no sender, so the first one after the request counts as the answer. */
  askSensitivity(): void {
    if (isDemo()) return;
    const { btAddr } = this.page.params;
    const stop = QxBleApi.on('onSensorSettingChanged', ({ sensorProperty, sensitivity, onoff }) => {
      if (sensorProperty !== AppGlobals.SENSOR_PROPERTY_MOTION) return;
      stop();
      this.page.cancel('sensitivity');
      this.set({ reportedSensitivity: sensitivity & 0xffff, isSensing: !!onoff });
    });
    this.page.addCleanup(stop);
    this.page.after('sensitivity', SILENCE_MS, () => {
      stop();
      this.askSensitivity();
    });
    getSensitivity(btAddr, this.unitIndex);
  }

  /** The sensor's record in the home, or else on the mesh. */
  private get known() {
    const { btAddr, unitIndex } = this.page.params;
    const record = isDemo() ? undefined : recordOfUnit(cachedCloudUnits()?.ofDevice.get(btAddr), unitIndex);
    return record ?? unitsNow().unit(btAddr, unitIndex);
  }

  get pid(): number {
    return this.known?.pid ?? 0;
  }

  get cid(): number {
    return this.known?.cid ?? 0;
  }

  /** As the mesh counts it. */
  get unitIndex(): number {
    const { pid, cid, page } = this;
    return page.params.unitIndex - recordedIndex({ unitIndex: 0, pid, cid });
  }

  get name(): string {
    return this.values.get().name ?? this.knownName;
  }

  private get knownName(): string {
    return this.known?.name || this.page.params.name;
  }

  /** Undefined until the rooms are known. */
  get room(): { roomId: number; name: string } | undefined {
    const { rooms, roomId = this.known?.group?.findLast(id => id > CURTAIN_GROUP_NUM && id < SENSOR_GROUP_NUM) } = this.values.get();
    return rooms && (rooms.find(room => room.roomId === roomId) ?? { roomId: 0, name: MessageCatalog.t('room0') });
  }

  /** Undefined until the sensor has reported it. */
  get sensitivity(): MessageKey | undefined {
    const { reportedSensitivity, sensitivity = reportedSensitivity } = this.values.get();
    return sensitivity === undefined ? undefined : (sensitivities.find(({ value }) => value === sensitivity)?.name ?? 'high');
  }

  /** Call this before changing anything of the sensor. */
  mayChange(): boolean {
    return (this.isOnline() || refuse('toast21')) && MeshUtil.authorityAdminOrUser();
  }

  rename(name: string): void {
    if (this.mayChange()) this.set({ name });
  }

  chooseRoom(): void {
    if (!this.mayChange()) return;
    this.page.navigation.navigate('RoomSelect', { roomId: this.room?.roomId ?? 0, apperanceType: AppGlobals.SENSOR_TYPE, callback: (roomId, rooms) => this.set({ roomId, rooms }) });
  }

  /** Only what the user has changed. */
  get changes(): { name?: string; roomId?: number; sensitivity?: number } {
    const { name, roomId, sensitivity } = this.values.get();
    return { ...(name !== undefined && name !== this.knownName && { name }), roomId, sensitivity };
  }
}

import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { Page } from '../../../components/Page';
import { RoomTicks, type TickRoom } from '../../../components/RoomTicks';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import type { CloneSourceRow } from '../../../home/cloning/sourceRows';
import { readRooms, roomKindOf } from '../../../home/lists/roomLists';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { followUnits, isAirUnit, keyOf, unreachedUnits } from '../../choice/targets';
import { LoadFailed } from '../../LoadFailed';
import { candidateRooms, type Candidate } from './candidates';

interface CloneChooseParams {
  /** The project's. */
  homeUid: string;
  /** The light room of the project that is copied. */
  roomId: number;
  item: CloneSourceRow;
  /** Gets the row with its target once the user has confirmed. */
  callback: (item: CloneSourceRow) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ProjectCloneChooseDevices: CloneChooseParams;
  }
}

interface State {
  /** Undefined until loaded. */
  rooms?: TickRoom<Candidate>[];
  hasLoadFailed: boolean;
  /** Key of the chosen unit. It is kept when the list changes. */
  chosen?: string;
}

const { isPowerSwitch, isPowerSensor } = DeviceFunctionByPidCidUtil;

/** Battery devices sleep, and are missing from the mesh's lists. */
const batteryDevices = (): UnitView[] => unreachedUnits().filter(({ pid, cid }) => isPowerSwitch(pid, cid) || isPowerSensor(pid, cid)).map(unit => ({ ...unit, isLine: undefined }));

/** Chooses the device of this home that becomes a copy of one in the project. */
export class ProjectCloneChooseDevices extends Screen<State, CloneChooseParams> {
  state: State = { hasLoadFailed: false, chosen: this.startingKey };
  private units: readonly UnitView[] = [];

  private get startingKey(): string | undefined {
    const { cloneControlId, cloneIndex = 0 } = this.params.item;
    return cloneControlId && keyOf({ controlId: cloneControlId, index: cloneIndex });
  }

  protected override mounted(): void {
    // Devices of the virtual home can't become copies of real ones.
    if (isDemo()) return this.setState({ rooms: [] });
    followUnits(this, 'devices', listed => {
      this.units = [...listed.filter((unit): unit is UnitView => !isAirUnit(unit)), ...batteryDevices()];
      void this.load();
    });
  }

  async load(): Promise<void> {
    const { item, homeUid, roomId } = this.params;
    const rooms = await readRooms(roomKindOf(item.apperanceType));
    // A room is not copied to itself.
    const isSource = (id: number) => homeUid === AppGlobals.UUID && id % AppGlobals.LIGHT_GROUP_NUM === roomId;
    this.setState({ hasLoadFailed: !rooms, rooms: rooms && candidateRooms(this.units, item, rooms.filter(room => !isSource(room.roomId))) });
  }

  choose({ key }: Candidate): void {
    this.setState({ chosen: key === this.state.chosen ? undefined : key });
  }

  confirm(): void {
    const chosen = this.state.rooms?.flatMap(({ items }) => items).find(({ key }) => key === this.state.chosen);
    if (chosen) this.params.callback({ ...this.params.item, ...chosen.target });
    this.navigation.goBack();
  }
}

const ProjectCloneChooseDevicesView = ({ screen: page, state: { rooms, hasLoadFailed, chosen } }: ViewProps<ProjectCloneChooseDevices>) => {
  const { t } = MessageCatalog;
  return (
    <Page title={t('select_device')} foot={!!rooms?.length && <Button title={t('modal_txt2')} onPress={() => page.confirm()} />}>
      {hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} /> : !rooms ? <WaitingRows /> : !rooms.length ? <EmptyState /> : (
        <RoomTicks rooms={rooms} ticked={new Set(chosen && [chosen])} onRoom={() => {}} onItem={item => page.choose(item)} />
      )}
    </Page>
  );
};

export default screen(ProjectCloneChooseDevices, ProjectCloneChooseDevicesView);

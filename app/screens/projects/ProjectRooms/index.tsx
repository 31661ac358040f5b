import { GroupService } from '../../../cloud/services/GroupService';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { SortableList } from '../../../components/SortableList';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import type { GroupRecord } from '../../../core/types/cloud';
import { moved } from '../../ListSorting';
import { LoadFailed } from '../../LoadFailed';

interface ProjectRoomsParams {
  /** The project's. */
  homeUid: string;
  name: string;
  /** The page that opened this one. */
  tag: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ProjectRooms: ProjectRoomsParams;
  }
}

interface State {
  /** Undefined until loaded. */
  rooms?: GroupRecord[];
  /** Why loading failed. */
  refusal?: string;
}

/** The rooms of a project, one of which is copied to the home at hand. */
export class ProjectRooms extends Screen<State, ProjectRoomsParams> {
  state: State = {};

  protected override mounted(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ refusal: undefined });
    const { groups = [], error } = await GroupService.getGroupList({ homeUid: this.params.homeUid, groupType: AppGlobals.GROUP_TYPE_LIGHT });
    this.setState(error ? { refusal: error } : { rooms: groups.filter(({ groupId }) => Number(groupId) !== 0) });
  }

  /** The new order only lasts while the page is open, to have the needed rooms at hand. */
  move(from: number, to: number): void {
    this.setState({ rooms: moved(this.state.rooms!, from, to) });
  }

  open({ groupId, name }: GroupRecord): void {
    this.navigation.navigate('ProjectRoomDevices', { roomName: name, roomId: Number(groupId), homeUid: this.params.homeUid });
  }
}

function Rooms({ screen: page, state: { rooms, refusal } }: ViewProps<ProjectRooms>) {
  if (refusal !== undefined) return <LoadFailed reason={refusal} onRetry={() => void page.load()} />;
  if (!rooms) return <WaitingRows />;
  if (!rooms.length) return <EmptyState />;
  return (
    <SortableList
      items={rooms}
      keyOf={({ groupId }) => String(groupId)}
      nameOf={({ name }) => name}
      onMove={(from, to) => page.move(from, to)}
      renderRow={room => <ListRow isPanel title={room.name} onPress={() => page.open(room)} right={<Icon name="PAIXU_ICON" size={20} />} />}
    />
  );
}

const ProjectRoomsView = (props: ViewProps<ProjectRooms>) => (
  <Page title={MessageCatalog.t('home_details_txt3')}><Rooms {...props} /></Page>
);

export default screen(ProjectRooms, ProjectRoomsView);

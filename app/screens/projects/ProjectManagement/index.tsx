import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { SearchField } from '../../../components/SearchField';
import { WaitingRows } from '../../../components/WaitingRows';
import type { HomeListReqParamsImpl } from '../../../cloud/operations';
import { AppGlobals } from '../../../core/AppGlobals';
import { isWithoutAccount } from '../../../core/conditions';
import { toastShort, withProgress } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import type { HomeRecord } from '../../../core/types/cloud';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { LoadFailed } from '../../LoadFailed';

interface ProjectManagementParams {
  /** "remote" offers to manage a project remotely. */
  type: 'remote' | 'Page5' | 'AuxiliaryFunctions';
  /** The page that opened this one. From "Page5", the menu, the user copies rooms of a project. */
  tag: 'LoginNoHome' | 'Page5' | 'AuxiliaryFunctions';
}

declare module '../../../core/routes' {
  interface RouteParams {
    ProjectManagement: ProjectManagementParams;
  }
}

interface State {
  /** Undefined until loaded. */
  data?: readonly HomeRecord[];
  /** Why loading failed. */
  refusal?: string;
  updateName: string;
}

/** The homes that a service provider looks after. */
export class ProjectManagement extends Screen<State, ProjectManagementParams> {
  state: State = { updateName: '' };
  private allData: readonly HomeRecord[] = [];
  private sought = '';

  protected override mounted(): void {
    void this.load();
  }

  /** Without an account there are no projects. */
  private async homes(query: HomeListReqParamsImpl): Promise<{ error?: string | null; homes?: HomeRecord[] }> {
    return isWithoutAccount() ? {} : HomeMeshService.getHomeList(query);
  }

  async load(): Promise<void> {
    this.setState({ data: undefined, refusal: undefined });
    const { error, homes = [] } = await this.homes({});
    if (!error) this.allData = homes;
    // A search may have been quicker.
    if (!this.state.data) this.setState(error ? { refusal: error } : { data: homes });
  }

  async search(): Promise<void> {
    const { updateName: nameQ } = this.state;
    this.sought = nameQ;
    if (!nameQ) return this.allData.length ? this.setState({ data: this.allData }) : this.load();
    // Only a home with an owner can be managed remotely.
    const owned = this.params.type === 'remote' ? { homeContainHomeUserAuthority: AppGlobals.OWNER } : {};
    const { error, homes = [] } = await withProgress(this.homes({ nameQ, ...owned }));
    if (this.sought !== nameQ) return;
    if (error) toastShort(error);
    else this.setState({ data: homes, refusal: undefined });
  }

  open({ uid: homeUid, name }: HomeRecord): void {
    const { type, tag } = this.params;
    if (tag === 'Page5') this.navigation.navigate('ProjectRooms', { name, homeUid, tag: 'ProjectManagement' });
    else this.navigation.navigate('Project', { name, homeUid, type, tag });
  }
}

function ProjectManagementView({ screen: page, state: { data, refusal, updateName } }: ViewProps<ProjectManagement>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('project_management')}>
      <SearchField value={updateName} onChangeText={typed => page.setState({ updateName: typed })} onSearch={() => void page.search()} />
      {refusal !== undefined ? <LoadFailed reason={refusal} onRetry={() => void page.load()} /> : !data ? <WaitingRows /> : (
        <LongSection
          items={data} keyOf={({ uid }) => uid} empty={<EmptyState />}
          renderRow={project => <ListRow title={project.name} icon={<Icon name="IE_ICON_HOME" size={20} />} onPress={() => page.open(project)} />}
        />
      )}
    </Page>
  );
}

export default screen(ProjectManagement, ProjectManagementView);

import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import type { MeshRecord } from '../../../core/types/cloud';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { LoadFailed } from '../../LoadFailed';

interface HomeMeshsParams {
  homeUid: string;
  name: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    HomeMeshs: HomeMeshsParams;
  }
}

interface State {
  /** Undefined until loaded. */
  meshs?: readonly MeshRecord[];
  /** Why loading failed. */
  refusal?: string;
}

/** The networks of a project. */
export class HomeMeshs extends Screen<State, HomeMeshsParams> {
  state: State = {};

  protected override mounted(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ refusal: undefined });
    const { error, meshs } = await HomeMeshService.getHomeMeshList(this.params.homeUid);
    this.setState(error ? { refusal: error } : { meshs: meshs ?? [] });
  }

  open({ name, meshId: netId, pwd: password, homeUid }: MeshRecord): void {
    this.navigation.navigate('NetDetails', { name, netId, password, homeUid });
  }
}

function HomeMeshsView({ screen: page, state: { meshs, refusal } }: ViewProps<HomeMeshs>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('bl_net_management')}>
      {refusal !== undefined ? <LoadFailed reason={refusal} onRetry={() => void page.load()} /> : !meshs ? <WaitingRows /> : (
        <LongSection
          items={meshs} keyOf={({ uid }) => uid} nameOf={({ name }) => name} empty={<EmptyState />}
          renderRow={mesh => <ListRow title={mesh.name} onPress={() => page.open(mesh)} />}
        />
      )}
    </Page>
  );
}

export default screen(HomeMeshs, HomeMeshsView);

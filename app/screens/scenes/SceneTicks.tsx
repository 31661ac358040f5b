import { Button } from '../../components/Button';
import { ListRow } from '../../components/ListRow';
import { Page } from '../../components/Page';
import { MessageCatalog } from '../../core/MessageCatalog';
import { Screen, type ViewProps } from '../../core/Screen';
import type { PlacedScene, SceneRoom } from '../../home/scenes/roomScenes';
import { SceneRooms } from './SceneRooms';

interface State {
  /** Undefined until loaded. */
  rooms?: SceneRoom[];
  hasLoadFailed: boolean;
  /** Ids of the ticked scenes. */
  ticked: ReadonlySet<number>;
}

export const startWith = (sceneIds: readonly number[]): State => ({ hasLoadFailed: false, ticked: new Set(sceneIds) });

/** A page on which any number of scenes are chosen. */
export abstract class SceneTicks<Params extends object> extends Screen<State, Params> {
  protected abstract read(): Promise<SceneRoom[] | undefined>;
  abstract confirm(): void;
  /** Set if the page lists scenes of several kinds. */
  titleOf?: (room: SceneRoom) => string;

  protected override mounted(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ hasLoadFailed: false });
    const rooms = await this.read();
    this.setState(rooms ? { rooms } : { hasLoadFailed: true });
  }

  get chosen(): PlacedScene[] {
    const { rooms = [], ticked } = this.state;
    return rooms.flatMap(({ scenes }) => scenes).filter(({ sceneId }) => ticked.has(sceneId));
  }

  tick(sceneId: number): void {
    const ticked = new Set(this.state.ticked);
    if (!ticked.delete(sceneId)) ticked.add(sceneId);
    this.setState({ ticked });
  }
}

export const SceneTicksPage = ({ screen: page, state: { rooms, hasLoadFailed, ticked } }: ViewProps<SceneTicks<object>>) => {
  const { t } = MessageCatalog;
  return (
    <Page title={t('page1_txt2')} foot={rooms && <Button title={t('add_home_txt1')} onPress={() => page.confirm()} />}>
      <SceneRooms
        rooms={rooms}
        hasLoadFailed={hasLoadFailed}
        onRetry={() => void page.load()}
        titleOf={page.titleOf}
        renderScene={({ sceneId, name }) => <ListRow key={sceneId} title={name} checked={ticked.has(sceneId)} onPress={() => page.tick(sceneId)} />}
      />
    </Page>
  );
};

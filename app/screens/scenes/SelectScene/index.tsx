import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { isDemo } from '../../../core/conditions';
import { refuse } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { readSceneRooms, type PlacedScene, type SceneKind, type SceneRoom } from '../../../home/scenes/roomScenes';
import { closeWithHome } from '../../closeWithHome';
import { SceneRooms, titleWithKind } from '../SceneRooms';

interface SelectSceneParams {
  /** Left out of the list; -1 for none. */
  sceneId: number;
  /** "start" for those that a fusion scene plays, "stop" for those that it ends. */
  type: 'start' | 'stop';
  /** Ticked from the start. */
  stopSceneData: readonly Pick<PlacedScene, 'sceneId'>[];
  /** Gets the ticked ones once the person has confirmed. */
  callback: (scenes: PlacedScene[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SelectScene: SelectSceneParams;
  }
}

interface State {
  /** Undefined until they have come. */
  rooms?: SceneRoom[];
  isUnread: boolean;
  /** Their ids. */
  ticked: ReadonlySet<number>;
}

/** Scenes that the gateway can play or end. */
export class SelectScene extends Screen<State, SelectSceneParams> {
  state: State = { isUnread: false, ticked: new Set(this.params.stopSceneData.map(({ sceneId }) => sceneId)) };

  protected override mounted(): void {
    closeWithHome(this);
    void this.load();
  }

  async load(): Promise<void> {
    this.setState({ isUnread: false });
    const kinds: SceneKind[] = isDemo() ? ['plain'] : ['started', 'dynamic', 'castrel', 'music'];
    const read = await readSceneRooms(...kinds);
    const rooms = kinds
      .flatMap(kind => (read ?? []).filter(room => room.kind === kind))
      .map(room => ({ ...room, scenes: room.scenes.filter(({ sceneId }) => sceneId !== this.params.sceneId) }))
      .filter(({ scenes }) => scenes.length);
    this.setState(read ? { rooms } : { isUnread: true });
  }

  tick(sceneId: number): void {
    const ticked = new Set(this.state.ticked);
    if (!ticked.delete(sceneId)) ticked.add(sceneId);
    this.setState({ ticked });
  }

  confirm(): void {
    const { rooms = [], ticked } = this.state;
    const chosen = rooms.flatMap(({ scenes }) => scenes).filter(({ sceneId }) => ticked.has(sceneId));
    if (this.params.type === 'start' && !chosen.length) return void refuse('toast9');
    this.params.callback(chosen);
    this.navigation.goBack();
  }
}

const SelectSceneView = ({ screen: page, state: { rooms, isUnread, ticked } }: ViewProps<SelectScene>) => {
  const { t } = MessageCatalog;
  return (
    <Page title={t('page1_txt2')} onBack={() => page.navigation.goBack()} foot={rooms && <Button title={t('add_home_txt1')} onPress={() => page.confirm()} />}>
      <SceneRooms
        rooms={rooms}
        isUnread={isUnread}
        onRetry={() => void page.load()}
        titleOf={titleWithKind}
        renderScene={({ sceneId, name }) => <ListRow key={sceneId} title={name} checked={ticked.has(sceneId)} onPress={() => page.tick(sceneId)} />}
      />
    </Page>
  );
};

export default screen(SelectScene, SelectSceneView);

import { useEffect, useState } from 'react';
import { ActionSheet } from '../../components/ActionSheet';
import { HelpButton } from '../../components/HelpButton';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isProvider } from '../../core/conditions';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import { Screen, type Navigator } from '../../core/Screen';
import { SceneBoard } from '../scenes/Scene/SceneBoard';
import { SceneBoardView, SceneDialogs } from '../scenes/Scene/SceneBoardView';

/** The scenes of one room. The same object is reused when the room or the home changes. */
class RoomScenes extends Screen<object, { roomId: number }> {
  override state = {};
  readonly board = new SceneBoard(this, this.params.roomId);
  private home = AppGlobals.UUID;

  protected override mounted(): void {
    this.board.listen();
    this.on('change_room', roomId => this.show(roomId));
  }

  /** The same room as before keeps its tiles. */
  show(roomId: number): void {
    if (roomId === this.params.roomId && AppGlobals.UUID === this.home) return;
    this.params = { roomId };
    this.home = AppGlobals.UUID;
    this.board.begin(roomId);
  }

  create(): void {
    this.navigation.navigate('EditScene', { roomId: this.params.roomId, router: 0, callback: () => {} });
  }

  /** Opens a choice of scenes from other rooms. */
  choose(type: string): void {
    this.navigation.navigate('ChangeRoomScene', { roomId: this.params.roomId, type });
  }

  choosePreset(): void {
    this.navigation.navigate('SelectPresetScene', { roomId: this.params.roomId });
  }
}

interface RoomSceneProps {
  option: { groupId: number };
  navigation: Navigator;
}

/** The second page of the lights tab. */
export function RoomScene({ option: { groupId }, navigation }: RoomSceneProps) {
  const [page] = useState(() => new RoomScenes({ roomId: groupId }, navigation));
  useEffect(() => {
    page.mount();
    return () => page.unmount();
  }, [page]);
  useEffect(() => page.show(groupId), [page, groupId]);

  const { board } = page;
  return (
    <>
      <SceneBoardView board={board} />
      {isProvider() && !isDemo() && <HelpButton onPress={() => board.ask('help')} />}
      <SceneDialogs board={board} tag="RoomScene" head="update_name" />
      <AddSheet page={page} />
    </>
  );
}

function AddSheet({ page }: { page: RoomScenes }) {
  const { t } = MessageCatalog;
  const { question } = useObservable(page.board.state);
  const close = () => page.board.ask();
  if (question === 'addPlain') {
    return (
      <ActionSheet
        title={t('page1_txt4')} onClose={close}
        actions={[
          { name: t('create_scene'), onPress: () => page.create() },
          { name: t('create_scene_tips1'), onPress: () => page.choose(AppGlobals.SCENE_TYPE) },
          { name: t('select_preset_scene'), onPress: () => page.choosePreset() },
        ]}
      />
    );
  }
  if (question !== 'addDynamic') return null;
  return (
    <ActionSheet
      title={t('create_dynamic_scene')} onClose={close}
      actions={[
        { name: t('create_scene'), onPress: () => page.board.create() },
        { name: t('create_scene_tips1'), onPress: () => page.choose('advancedScene') },
      ]}
    />
  );
}

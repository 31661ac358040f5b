import { memo, type ReactElement } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { Dialog } from '../../../components/Dialog';
import { Icon, type IconName } from '../../../components/Icon';
import { helpButtonSpace } from '../../../components/HelpButton';
import { look } from '../../../components/look';
import { Text } from '../../../components/Text';
import { hasGateway } from '../../../core/conditions';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { useObservable, usePart } from '../../../core/observable';
import { isOwnLink, useTransport } from '../../../mesh/transport/transport';
import { WaitingTiles } from '../../home/HomeTab/WaitingTiles';
import { sceneGrid, sceneIcon, sceneName, SceneTile } from '../SceneTiles';
import { isFixed, isPlain, type AnyScene, type SceneBoard } from './SceneBoard';

const PLAY = 12;
const PAUSE = 13;

const IN_LINE = 4;

interface SceneBoardViewProps {
  board: SceneBoard;
  /** Hides partners' scenes, music, and the icon for the connection to the gateway. */
  isShort?: boolean;
}

/** All kinds of scenes, each under its heading. Renders only the visible lines, so a home may have any number of scenes. */
export function SceneBoardView({ board, isShort = false }: SceneBoardViewProps) {
  const { t } = MessageCatalog;
  const { plain, dynamic, hasLoadFailed, partners, music } = useObservable(board.state);
  const isOwn = useTransport(isOwnLink);
  const lines = [
    ...sceneSection({ title: 'scene_txt2', isAwaited: !plain }, [
      ...(plain ?? []).map(scene => <Tile key={scene.sceneId} board={board} scene={scene} />),
      <SceneTile key="add" name={t('page1_txt4')} icon="HOME_ADD_SCENE" isAddTile onPress={() => void board.add('addPlain')} />,
    ]),
    ...(hasGateway() ? sceneSection({ title: 'dynamic_scene', icon: isShort ? undefined : gatewayIcon(board, isOwn), isAwaited: !dynamic && !hasLoadFailed, fault: !dynamic && hasLoadFailed ? 'check_net' : undefined }, [
      ...(dynamic ?? []).map(scene => <Tile key={scene.sceneId} board={board} scene={scene} />),
      <SceneTile key="add" name={t('page1_txt4')} icon="HOME_ADD_SCENE" isAddTile onPress={() => void board.add('addDynamic')} />,
    ]) : []),
    ...(partners.length && !isShort ? sceneSection({ title: 'music_scene' }, partners.map(scene => (
      <SceneTile key={`${scene.uuid} ${scene.id}`} name={scene.name} icon={sceneIcon(0, false)} onPress={() => void board.startPartner(scene)} />
    ))) : []),
    ...(music.length && !isShort ? sceneSection({ title: 'brisell_for_music' }, music.flatMap(({ uuid, name, playList }) => [
      <SceneTile key={`${uuid} play`} name={`${name}(${t('play')})`} icon={sceneIcon(PLAY, false)} onPress={() => void board.play(uuid, true)} />,
      <SceneTile key={`${uuid} pause`} name={`${name}(${t('pause')})`} icon={sceneIcon(PAUSE, false)} onPress={() => void board.play(uuid, false)} />,
      ...(playList ?? []).map(({ id, name: title }) => <SceneTile key={`${uuid} ${id}`} name={title} icon={sceneIcon(0, false)} onPress={() => void board.playList(uuid, id)} />),
    ])) : []),
  ];
  return (
    <FlatList
      data={lines}
      keyExtractor={line => line.key!}
      renderItem={({ item }) => item}
      initialNumToRender={9}
      windowSize={5}
      contentContainerStyle={styles.list}
    />
  );
}

/** Shows whether the gateway's scenes are started through the phone's own link or the network; until they are loaded, the progress. */
function gatewayIcon({ state }: SceneBoard, isOwn: boolean): IconName {
  const { dynamic, hasLoadFailed, isSlow } = state.get();
  if (dynamic) return isOwn ? 'SCENE_ICON' : 'ME_ICON_CONNECT';
  if (hasLoadFailed) return 'SCENE_ICON_JS2';
  return isSlow ? 'SCENE_ICON_JS3' : 'SCENE_ICON_JS1';
}

interface KindProps {
  title: MessageKey;
  icon?: IconName;
  isAwaited?: boolean;
  /** Why there are none. */
  fault?: MessageKey;
}

/** The heading of one kind, and its tiles in lines. All tiles appear at once, as "Add" would otherwise move under the finger. */
const sceneSection = (head: KindProps, tiles: readonly ReactElement[]): ReactElement[] => [
  <Head key={head.title} {...head} />,
  ...Array.from({ length: head.isAwaited ? 0 : Math.ceil(tiles.length / IN_LINE) }, (_, line) => (
    <View key={`${head.title} ${line}`} style={sceneGrid}>{tiles.slice(IN_LINE * line, IN_LINE * (line + 1))}</View>
  )),
];

function Head({ title, icon, isAwaited, fault }: KindProps) {
  return (
    <>
      <View style={styles.head}>
        {icon && <Icon name={icon} size={20} />}
        <Text role="heading" style={styles.heading}>{MessageCatalog.t(title)}</Text>
      </View>
      {isAwaited && <WaitingTiles count={4} across={4} height={88} />}
      {fault && <Text style={styles.fault}>{MessageCatalog.t(fault)}</Text>}
    </>
  );
}

/** Memoised, as most changes concern other scenes. */
const Tile = memo(function Tile({ board, scene }: { board: SceneBoard; scene: AnyScene }) {
  const isPressed = usePart(board.state, ({ pressed }) => pressed === scene.sceneId);
  const isRunning = usePart(board.state, ({ running }) => running.has(scene.sceneId));
  return (
    <SceneTile
      name={sceneName(scene)} icon={sceneIcon(scene.icon ?? 0, isPressed || isRunning)} isPressed={isPressed} isRunning={isRunning}
      onPressIn={() => board.press(scene.sceneId)} onPressOut={() => board.press(undefined)}
      onPress={() => board.start(scene)} onLongPress={() => void board.openMenu(scene)}
    />
  );
});

interface SceneDialogsProps {
  board: SceneBoard;
  /** The route that the editors return to. */
  tag: string;
  /** What the page calls the change of name, room and picture. */
  head: MessageKey;
  onSort?: () => void;
}

export function SceneDialogs({ board, tag, head, onSort }: SceneDialogsProps) {
  const { t } = MessageCatalog;
  const { question } = useObservable(board.state);
  const { chosen } = board;
  const close = () => board.ask();
  const icon = (name: 'ICON_BIANJI' | 'ICON_MOVE' | 'ICON_DELETE' | 'IE_ICON_HOME' | 'LAMP_OFFLINE') => <Icon name={name} size={22} />;
  if (question === 'menu' && chosen) {
    const isOwn = isPlain(chosen) && !isFixed(chosen);
    return (
      <ActionSheet
        title={sceneName(chosen)} onClose={close}
        actions={[
          ...(isFixed(chosen) ? [] : [{ name: t('edit'), icon: icon('ICON_BIANJI'), onPress: () => board.edit() }]),
          ...(isOwn ? [
            // The lamps stay as they are meanwhile.
            { name: t('no_time_edit'), icon: icon('LAMP_OFFLINE'), onPress: () => board.editQuietly(tag) },
            { name: t(head), icon: icon(head === 'update_name' ? 'ICON_BIANJI' : 'IE_ICON_HOME'), onPress: () => board.editHead() },
          ] : []),
          ...(onSort && isPlain(chosen) ? [{ name: t('sort'), icon: icon('ICON_MOVE'), onPress: onSort }] : []),
          { name: t('delete'), icon: icon('ICON_DELETE'), isWarning: true, onPress: () => board.ask('delete') },
        ]}
      />
    );
  }
  if (question === 'delete' && chosen) return <Dialog title={sceneName(chosen)} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => void board.delete()} />;
  if (question !== 'help') return null;
  return (
    <Dialog closesOutside onClose={close} buttons={[{ name: t('close'), onPress: close }]}>
      {(['scene_tips1', 'scene_tips2', 'scene_tips3', 'scene_tips4', 'scene_tips5'] as const).map(tip => <Text key={tip} style={styles.tip}>{t(tip)}</Text>)}
    </Dialog>
  );
}

const styles = StyleSheet.create({
  list: { paddingBottom: helpButtonSpace },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 14, marginBottom: 4, marginHorizontal: look.inset },
  heading: { fontSize: 16, fontWeight: '600' },
  fault: { marginHorizontal: look.inset, marginBottom: 4, color: look.faint },
  tip: { marginBottom: 10, lineHeight: 20, color: look.faint },
});

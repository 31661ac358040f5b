import { View } from 'react-native';
import { HelpButton } from '../../../components/HelpButton';
import { Icon } from '../../../components/Icon';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { sceneIcon, sceneName } from '../SceneTiles';
import { SceneBoardView, SceneDialogs } from './SceneBoardView';
import { ScenePage } from './ScenePage';

function ScenePageView({ screen: page, state: { sorted } }: ViewProps<ScenePage>) {
  const { t } = MessageCatalog;
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const hasHelp = isOwnTheme && isProvider() && !isDemo() && !sorted;
  return (
    <Page
      title={t('scene_txt1')}
      right={sorted && <NavButton name={t('add_home_txt1')} onPress={() => void page.sorting.save()} />}
    >
      {sorted ? (
        <View style={{ flex: 1, paddingTop: look.gap }}>
          <SortableList
            items={sorted} keyOf={({ sceneId }) => String(sceneId)} nameOf={sceneName} onMove={(from, to) => page.sorting.move(from, to)}
            renderRow={(scene, isLifted) => <SortRow name={sceneName(scene)} icon={<Icon name={sceneIcon(scene.icon, false)} size={27} />} isLifted={isLifted} />}
          />
        </View>
      ) : <SceneBoardView board={page.board} isShort={!isOwnTheme} />}
      {hasHelp && <HelpButton onPress={() => page.board.ask('help')} />}
      <SceneDialogs board={page.board} tag="Scene" head="room_setting_txt1" onSort={() => page.startSorting()} />
    </Page>
  );
}

export default screen(ScenePage, ScenePageView);

import { View } from 'react-native';
import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SortableList } from '../../../components/SortableList';
import { SORT_ROW_HEIGHT, SortRow } from '../../../components/SortRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BleUtil } from '../../../mesh/BleUtil';
import { TimeRow } from '../../scenes/items/ItemPanel';
import { SwitchChooseSceneDetails } from './SwitchChooseSceneDetails';

const { t } = MessageCatalog;

function SwitchChooseSceneDetailsView({ screen: page, state: { scenes, isSorting } }: ViewProps<SwitchChooseSceneDetails>) {
  return (
    <Page
      title={t('add_scene')}
      onBack={() => page.navigation.goBack()}
      right={<NavButton name={t(isSorting ? 'add_home_txt1' : 'sort')} onPress={() => page.setState({ isSorting: !isSorting })} />}
      foot={!isSorting && <Button title={t('modal_txt2')} onPress={() => page.confirm()} />}
    >
      {isSorting ? (
        <View style={{ flex: 1, paddingTop: look.gap }}>
          <SortableList
            items={[...scenes]} keyOf={({ sceneId }) => String(sceneId)} nameOf={({ name }) => name} rowHeight={SORT_ROW_HEIGHT} onMove={(from, to) => page.move(from, to)}
            renderRow={({ name }, isLifted) => <SortRow name={name} isLifted={isLifted} />}
          />
        </View>
      ) : (
        <Section>
          {scenes.map(scene => {
            const { sceneId, name, sort, delayTime } = scene;
            if (!sort) return <ListRow key={sceneId} title={name} />;
            return <TimeRow key={sceneId} name={name} value={BleUtil.time2Txt(delayTime)} ms={delayTime} hasMinutes onChange={ms => page.delay(scene, ms)} />;
          })}
        </Section>
      )}
    </Page>
  );
}

export default screen(SwitchChooseSceneDetails, SwitchChooseSceneDetailsView);

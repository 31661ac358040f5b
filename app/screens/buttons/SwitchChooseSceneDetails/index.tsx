import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import type { ButtonSceneTarget } from '../../../core/types/vendor';
import { BleUtil } from '../../../mesh/BleUtil';
import { TimeSheet } from '../../scenes/items/ItemPanel';
import { SwitchChooseSceneDetails } from './SwitchChooseSceneDetails';

const { t } = MessageCatalog;

function SwitchChooseSceneDetailsView({ screen: page, state: { scenes, isSorting } }: ViewProps<SwitchChooseSceneDetails>) {
  const [delayed, setDelayed] = useState<ButtonSceneTarget>();
  return (
    <Page
      title={t('add_scene')}
      right={<NavButton name={t(isSorting ? 'add_home_txt1' : 'sort')} onPress={() => page.setState({ isSorting: !isSorting })} />}
      foot={!isSorting && <Button title={t('modal_txt2')} onPress={() => page.confirm()} />}
    >
      {isSorting ? (
        <View style={{ flex: 1, paddingTop: look.gap }}>
          <SortableList
            items={[...scenes]} keyOf={({ sceneId }) => String(sceneId)} nameOf={({ name }) => name} onMove={(from, to) => page.move(from, to)}
            renderRow={({ name }, isLifted) => <SortRow name={name} isLifted={isLifted} />}
          />
        </View>
      ) : (
        <Section>
          {scenes.map(scene => {
            const { sceneId, name, sort, delayTime } = scene;
            return sort ? <ListRow key={sceneId} title={name} subtitle={BleUtil.time2Txt(delayTime)} onPress={() => setDelayed(scene)} /> : <ListRow key={sceneId} title={name} />;
          })}
        </Section>
      )}
      {delayed && <TimeSheet ms={delayed.delayTime} hasMinutes onChange={ms => page.delay(delayed, ms)} onClose={() => setDelayed(undefined)} />}
    </Page>
  );
}

export default screen(SwitchChooseSceneDetails, SwitchChooseSceneDetailsView);

import { FlatList } from 'react-native';
import { ListRow } from '../../../components/ListRow';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { Loop } from './Loop';

function LoopView({ screen: loop, state }: { screen: Loop; state: Loop['state'] }) {
  const goBack = () => loop.navigation.goBack();
  return (
    <Page title={MessageCatalog.t('loop_mode')} onBack={goBack} right={<NavButton name={MessageCatalog.t('add_home_txt1')} onPress={goBack} />}>
      <FlatList
        data={state.data}
        keyExtractor={choice => String(choice.key)}
        renderItem={({ item, index }) => (
          <ListRow title={item.name} checked={item.isChecked} isSingle isPanel onPress={() => loop.choose(index)} />
        )}
      />
    </Page>
  );
}

export default screen(Loop, LoopView);

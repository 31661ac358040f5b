import { FlatList } from 'react-native';
import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { Loop } from './Loop';

function LoopView({ screen: loop, state }: { screen: Loop; state: Loop['state'] }) {
  return (
    <Page title={MessageCatalog.t('loop_mode')} foot={<Button title={MessageCatalog.t('add_home_txt1')} onPress={() => loop.navigation.goBack()} />}>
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

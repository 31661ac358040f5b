import { FlatList, StyleSheet } from 'react-native';
import { Button } from '../../../components/Button';
import { deviceIcon } from '../../../components/deviceIcons';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { tileName } from '../../lights/tiles/names';
import { LampTile } from '../../lights/tiles/TileView';
import { SearchLightsSetting } from './SearchLightsSetting';

function SearchLightsSettingView({ screen: page, state: { lamps, ticked, isLeaving } }: ViewProps<SearchLightsSetting>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('find_light_mode')}
      right={ticked
        ? <NavButton name={t('cancel')} onPress={() => page.setState({ ticked: undefined })} />
        : lamps.length > 0 && <NavButton name={t('batch_edit')} onPress={() => page.setState({ ticked: new Set() })} />}
      foot={ticked && <Button title={t('next_step')} onPress={() => page.chooseRoom()} />}
    >
      {ticked ? (
        <LongSection
          items={lamps}
          keyOf={({ uid }) => uid}
          nameOf={tileName}
          renderRow={lamp => {
            const icon = deviceIcon(lamp);
            return <ListRow title={tileName(lamp)} icon={icon && <Icon name={icon} size={24} />} checked={ticked.has(lamp.uid)} onPress={() => page.tick(lamp)} />;
          }}
        />
      ) : (
        <FlatList
          data={lamps}
          keyExtractor={({ uid }) => uid}
          ListEmptyComponent={<EmptyState />}
          contentContainerStyle={styles.list}
          renderItem={({ item }) => <LampTile tile={item} actions={page} />}
        />
      )}
      {isLeaving && <Dialog message={t('lamp_found_tips1')} onClose={() => page.setState({ isLeaving: false })} onConfirm={() => page.leave()} />}
    </Page>
  );
}

export default screen(SearchLightsSetting, SearchLightsSettingView);

const styles = StyleSheet.create({ list: { flexGrow: 1, paddingTop: look.gap } });

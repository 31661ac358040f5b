import { ActivityIndicator, FlatList, StyleSheet } from 'react-native';
import { Button } from '../../../components/Button';
import { tileLampIcon } from '../../../components/deviceIcons';
import { DeviceTile } from '../../../components/DeviceTile';
import { EmptyState } from '../../../components/EmptyState';
import { look, theme } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { SlideRow } from '../../../components/SlideRow';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { useUnits } from '../../../mesh/devices/useUnits';
import { tileName } from '../../lights/tiles/names';
import { tileState } from '../../lights/tiles/tileState';
import type { UnitTile } from '../../lights/tiles/types';
import { SearchLights } from './SearchLights';

const MOST_LAMPS = 15;

function SearchLightsView({ screen: page, state: { count, lamps } }: ViewProps<SearchLights>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('lamp_found')}
      right={<NavButton name={t('scan_again')} onPress={() => page.search()} />}
      foot={!!lamps?.length && <Button title={t('next_step')} onPress={() => page.edit()} />}
    >
      <Section>
        <SlideRow name={t('find_device_num')} of="distance" value={count} min={1} max={MOST_LAMPS} onRelease={chosen => page.setState({ count: chosen })} />
      </Section>
      {lamps ? (
        <FlatList
          data={lamps}
          keyExtractor={({ uid }) => uid}
          refreshing={false}
          onRefresh={() => page.search()}
          ListEmptyComponent={<EmptyState />}
          contentContainerStyle={styles.list}
          renderItem={({ item }) => <FoundLamp lamp={item} onPress={() => page.toggle(item)} />}
        />
      ) : <EmptyState text={t('lamp_found_tips2')} icon={<ActivityIndicator aria-hidden size="large" color={theme().text.common} />} />}
    </Page>
  );
}

function FoundLamp({ lamp, onPress }: { lamp: UnitTile; onPress: () => void }) {
  const { onOff } = useUnits(tileState, lamp);
  return <DeviceTile name={tileName(lamp)} icon={tileLampIcon({ ...lamp, onOff })} isOn={onOff} onPress={onPress} />;
}

export default screen(SearchLights, SearchLightsView);

const styles = StyleSheet.create({ list: { flexGrow: 1, paddingTop: look.gap } });

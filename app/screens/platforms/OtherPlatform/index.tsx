import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { look, panel } from '../../../components/look';
import { Page } from '../../../components/Page';
import { SectionTitle } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { FoundDevices } from '../../adding/FoundDevices';
import { OtherPlatform } from './OtherPlatform';
import { sectionsOf, type Tile } from './tiles';

function OtherPlatformView({ screen: page }: ViewProps<OtherPlatform>) {
  const { t } = MessageCatalog;
  const { adding } = page;
  const { step } = useObservable(adding.state);
  return (
    <Page title={t('connect_other_platform')} onBack={() => page.navigation.goBack()} scrolls>
      {sectionsOf(page).map(({ title, tiles }) => tiles.length > 0 && (
        <View key={title}>
          <SectionTitle>{t(title)}</SectionTitle>
          <View style={styles.grid}>
            {tiles.map((tile, place) => <TileView key={`${tile.name} ${place}`} tile={tile} />)}
          </View>
        </View>
      ))}
      {step === 'found' && <FoundDevices scan={adding.scan} onClose={() => adding.close()} onConfirm={() => adding.confirm()} />}
    </Page>
  );
}

/** On narrower phones a third of the width has no room for the names. */
const NARROW = 360;

function TileView({ tile: { name: key, icon, isOffline, isQuiet, onPress } }: { tile: Tile }) {
  const { t } = MessageCatalog;
  const { width } = useWindowDimensions();
  const name = t(key);
  const isFaint = isQuiet || !onPress;
  const content = (
    <>
      <Icon name={icon} size={28} color={isFaint ? look.faint : undefined} />
      <Text numberOfLines={2} style={[styles.name, isFaint && styles.faint]}>{name}</Text>
      {isOffline && <Text style={[styles.state, styles.faint]}>{t('offline')}</Text>}
    </>
  );
  const style = [styles.tile, panel(), isQuiet && styles.quiet];
  return (
    <View style={[styles.cell, width < NARROW && styles.wide]}>
      {onPress ? <Touchable role="button" name={name} onPress={onPress} style={style}>{content}</Touchable> : <View style={style}>{content}</View>}
    </View>
  );
}

export default screen(OtherPlatform, OtherPlatformView);

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2, paddingTop: look.gap / 2 },
  cell: { width: '33.33%', padding: look.gap / 2 },
  wide: { width: '50%' },
  tile: { height: 88, paddingTop: 10, paddingHorizontal: 2, borderRadius: look.radius, alignItems: 'center' },
  quiet: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  name: { marginTop: 6, fontSize: look.small, lineHeight: 18, textAlign: 'center' },
  state: { fontSize: 12, lineHeight: 16 },
  faint: { color: look.faint },
});

import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { IconTile } from '../../../components/IconTile';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { SectionTitle } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { FoundDevices } from '../../adding/FoundDevices';
import { OtherPlatform } from './OtherPlatform';
import { sectionsOf } from './tiles';

/** On narrower phones a third of the width has no room for the names. */
const NARROW = 360;

function OtherPlatformView({ screen: page }: ViewProps<OtherPlatform>) {
  const { t } = MessageCatalog;
  const { adding } = page;
  const { step } = useObservable(adding.state);
  const { width } = useWindowDimensions();
  return (
    <Page title={t('connect_other_platform')} scrolls>
      {sectionsOf(page).map(({ title, tiles }) => tiles.length > 0 && (
        <View key={title}>
          <SectionTitle>{t(title)}</SectionTitle>
          <View style={styles.grid}>
            {tiles.map(({ name, isOffline, ...tile }, index) => (
              <View key={`${name} ${index}`} style={[styles.cell, width < NARROW && styles.wide]}>
                <IconTile {...tile} name={t(name)} state={isOffline ? t('offline') : undefined} />
              </View>
            ))}
          </View>
        </View>
      ))}
      {step === 'found' && <FoundDevices scan={adding.scan} onClose={() => adding.close()} onConfirm={() => adding.confirm()} />}
    </Page>
  );
}

export default screen(OtherPlatform, OtherPlatformView);

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2, paddingTop: look.gap / 2 },
  cell: { width: '33.33%', padding: look.gap / 2 },
  wide: { width: '50%' },
});

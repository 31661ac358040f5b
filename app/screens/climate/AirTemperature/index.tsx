import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card } from '../../../components/Card';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Text } from '../../../components/Text';
import { TouchArea, type Point } from '../../../components/TouchArea';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { degrees, modeColours, temperatures } from '../modes';
import { LargeTemperature } from '../TemperatureDial';
import { AirTemperature } from './AirTemperature';

const { t } = MessageCatalog;
const { min, max } = temperatures;

const HEATING = 1;
/** Colour of the slider's lower part, by mode. */
const filled: Partial<Record<number, string>> = { 1: '#5F3B3B', 2: '#0F5488' };

const temperatureAt = ({ y }: Point): number => Math.round(max - y * (max - min));

function AirTemperatureView({ screen: page, state: { unit } }: ViewProps<AirTemperature>) {
  const { name, mode, settingTemperature, environmentTemperature } = unit;
  const [moved, setMoved] = useState<number>();
  const shown = moved ?? Math.trunc(settingTemperature);
  const set = (temperature: number) => {
    setMoved(undefined);
    void page.set('settingTemperature', Math.min(Math.max(temperature, min), max));
  };
  return (
    <Page title={name}>
      <LinearGradient colors={modeColours(mode)} style={StyleSheet.absoluteFill} />
      <Card style={[styles.words, styles.aim]}>
        <Text>{t(mode === HEATING ? 'upgrading_to' : 'down_to')}</Text>
        <LargeTemperature text={degrees(shown)} />
      </Card>
      <TouchArea
        name={t('air_temperature')} value={degrees(shown)} disabled={!page.hasTemperature} style={styles.slider}
        onMove={point => setMoved(temperatureAt(point))} onRelease={point => set(temperatureAt(point))} onStep={(right, up) => set(shown + right + up)}
      >
        <View style={[styles.filled, { height: `${(100 * (shown - min)) / (max - min)}%`, backgroundColor: filled[mode] ?? '#999999' }]}>
          <View style={styles.grip} />
        </View>
      </TouchArea>
      {!page.isEditor && (
        <Card style={[styles.words, styles.room]}>
          <Text>{t('current_room_temperature')}</Text>
          <Text>{degrees(environmentTemperature)}</Text>
        </Card>
      )}
    </Page>
  );
}

const styles = StyleSheet.create({
  words: { alignItems: 'center', borderWidth: 0, backgroundColor: look.mask },
  aim: { paddingVertical: look.inset },
  slider: {
    flex: 1, width: 132, marginVertical: 28, alignSelf: 'center', borderRadius: 44, overflow: 'hidden', justifyContent: 'flex-end',
    backgroundColor: '#E5E4E4', boxShadow: '0 12px 32px rgba(0, 0, 0, 0.25)',
  },
  filled: { minHeight: 32, alignItems: 'center' },
  grip: { width: 44, height: 5, marginTop: 12, borderRadius: 3, backgroundColor: '#FFFFFF' },
  room: { minHeight: look.row, marginTop: 0, marginBottom: 20, paddingHorizontal: look.inset, flexDirection: 'row', justifyContent: 'space-between' },
});

export default screen(AirTemperature, AirTemperatureView);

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
import { AirTemperature } from './AirTemperature';

const { t } = MessageCatalog;
const { min, max } = temperatures;

const HEATING = 1;
/** Of the slider's lower part, by mode. */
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
      <Card style={styles.words}>
        <Text>{t(mode === HEATING ? 'upgrading_to' : 'down_to')}</Text>
        <Text style={styles.large}>{degrees(shown)}</Text>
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
        <Card style={styles.room}>
          <Text>{t('current_room_temperature')}</Text>
          <Text>{degrees(environmentTemperature)}</Text>
        </Card>
      )}
    </Page>
  );
}

const styles = StyleSheet.create({
  words: { paddingVertical: 16, alignItems: 'center', gap: 2, backgroundColor: look.mask },
  large: { fontSize: 44, fontWeight: '300' },
  slider: { flex: 1, width: 120, marginVertical: 24, alignSelf: 'center', borderRadius: 30, overflow: 'hidden', justifyContent: 'flex-end', backgroundColor: '#E5E4E4' },
  filled: { minHeight: 24, alignItems: 'center' },
  grip: { width: 40, height: 4, marginTop: 10, borderRadius: 2, backgroundColor: '#FFFFFF' },
  room: { minHeight: look.row, backgroundColor: look.mask, marginTop: 0, marginBottom: 20, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});

export default screen(AirTemperature, AirTemperatureView);

import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Dial } from '../../components/Dial';
import { Icon } from '../../components/Icon';
import { look } from '../../components/look';
import { Text } from '../../components/Text';
import { Touchable } from '../../components/Touchable';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { AirPage, AirPageParams } from './AirPage';
import { degrees, modeColours, temperatures } from './modes';

interface TemperatureDialProps {
  page: AirPage<AirPageParams>;
  /** Content for the middle. `text` is the temperature that the dial is turned to. */
  children: (text: string) => ReactNode;
}

/** A dial and two buttons to set an air unit's temperature, in the colour of its mode. */
export function TemperatureDial({ page, children }: TemperatureDialProps) {
  const { hasTemperature, state: { unit: { mode, settingTemperature } } } = page;
  const [moved, setMoved] = useState<number>();
  const value = moved ?? settingTemperature;
  const name = MessageCatalog.t('air_temperature');
  const set = (temperature: number) => {
    setMoved(undefined);
    void page.set('settingTemperature', temperature);
  };
  // Some units report halves: each step ends at a whole degree, and none is longer than one.
  const keep = (wanted: number) => (wanted < value ? Math.ceil(wanted) : Math.floor(wanted));
  const step = (by: -1 | 1) => {
    const next = keep(value + by);
    return (
      <Touchable role="button" name={`${name} ${by < 0 ? '−' : '+'}`} disabled={!hasTemperature || next < temperatures.min || next > temperatures.max} onPress={() => set(next)} style={styles.step}>
        <Icon name={by < 0 ? 'KT_ICON_JT_DOWN' : 'KT_ICON_JT_UP'} size={24} />
      </Touchable>
    );
  };
  return (
    <View>
      <Dial
        {...temperatures} gap={90} size={260} colour={modeColours(mode)[1]} disabled={!hasTemperature} centre={<View />}
        handles={[{ name, value, text: degrees(value), keep }]} onMove={setMoved} onRelease={set}
      />
      <View pointerEvents="box-none" style={styles.centre}>{children(degrees(value))}</View>
      <View style={styles.steps}>{step(-1)}{step(1)}</View>
    </View>
  );
}

/** The temperature in the middle of a dial, with a note on what it is. */
export function LargeTemperature({ text, note }: { text: string; note?: string }) {
  return (
    <View style={styles.value}>
      <Text style={styles.large}>{text}</Text>
      {!!note && <Text style={styles.note}>{note}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  steps: { position: 'absolute', bottom: 10, alignSelf: 'center', flexDirection: 'row', gap: 16 },
  step: { width: look.touch, height: look.touch, borderRadius: look.touch / 2, alignItems: 'center', justifyContent: 'center', backgroundColor: look.field },
  value: { minWidth: 150, minHeight: look.touch, alignItems: 'center', gap: 4 },
  large: { fontSize: 44, fontWeight: '300' },
  note: { color: look.faint, textAlign: 'center' },
});

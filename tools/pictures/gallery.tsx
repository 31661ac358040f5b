import { registerRootComponent } from 'expo';
import { useEffect, useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Background } from '../../app/components/Background';
import { Button } from '../../app/components/Button';
import { ColourChart } from '../../app/components/ColourChart';
import { ColourWheel } from '../../app/components/ColourWheel';
import { Dial } from '../../app/components/Dial';
import { EmptyState } from '../../app/components/EmptyState';
import { FieldRow } from '../../app/components/FieldRow';
import { Icon } from '../../app/components/Icon';
import { LevelRow } from '../../app/components/LevelLine';
import { ListRow } from '../../app/components/ListRow';
import { look } from '../../app/components/look';
import { PanelFace } from '../../app/components/PanelFace';
import { ProgressBar } from '../../app/components/ProgressBar';
import { ResultRow } from '../../app/components/ResultRow';
import { RhythmDial } from '../../app/components/RhythmDial';
import { ScanFrame } from '../../app/components/ScanFrame';
import { SearchField } from '../../app/components/SearchField';
import { Section } from '../../app/components/Section';
import { SegmentRow } from '../../app/components/SegmentRow';
import { Choices, ToggleRow, ValueRow } from '../../app/components/SettingRows';
import { SortRow } from '../../app/components/SortRow';
import { SlideRow } from '../../app/components/SlideRow';
import { StepRow } from '../../app/components/StepRow';
import { Text } from '../../app/components/Text';
import { TextField } from '../../app/components/TextField';
import { WaitingRows } from '../../app/components/WaitingRows';
import { MessageCatalog } from '../../app/core/MessageCatalog';
import { OverlayHost } from '../../app/core/Overlay';

/** Every component in its states, side by side. Not part of any build of the app. */

const nothing = () => {};
const lamp = <Icon name="LAMP_BRIGHT_PRE" size={24} />;
const speeds = [{ value: 1, name: 'Low' }, { value: 2, name: 'Medium' }, { value: 3, name: 'High' }];

function Live<Value>({ start, children }: { start: Value; children: (value: Value, set: (value: Value) => void) => ReactNode }) {
  const [value, setValue] = useState(start);
  return children(value, setValue);
}

const shown: Record<string, ReactNode> = {
  'buttons': (
    <View style={{ gap: 10, padding: 10 }}>
      <Button title="Save" onPress={nothing} />
      <Button title="Saving" isBusy onPress={nothing} />
      <Button title="Nothing to save" disabled onPress={nothing} />
      <Button title="Cancel" kind="plain" onPress={nothing} />
      <Button title="Delete" kind="warn" onPress={nothing} />
    </View>
  ),
  'rows': (
    <Section title="Living room" note="What the rows are for.">
      <ListRow title="Floor lamp" subtitle="On" icon={lamp} onPress={nothing} />
      <ListRow title="Reading lamp by the large window" icon={lamp} isOffline onPress={nothing} />
      <ListRow title="Firmware" value="3.9" hasNews onPress={nothing} />
      <ListRow title="Delete" isWarning onPress={nothing} />
    </Section>
  ),
  'settings, read and unread': (
    <Section>
      <ValueRow name="Transition" value="1 s" onPress={nothing} />
      <ValueRow name="Transition" onPress={nothing} />
      <ToggleRow name="Indicator" isOn onChange={nothing} />
      <ToggleRow name="Indicator" onChange={nothing} />
      <FieldRow name="Name" value="Floor lamp" onChangeText={nothing} />
      <StepRow name="Delay" value="30 s" onStep={nothing} />
      <StepRow name="Delay" onStep={nothing} />
    </Section>
  ),
  'choices': (
    <>
      <Section>
        <SegmentRow name="Fan" choices={speeds} chosen={2} onChoose={nothing} />
        <SegmentRow choices={speeds.slice(0, 2)} onChoose={nothing} />
      </Section>
      <Choices choices={speeds} chosen={1} onChoose={nothing} />
    </>
  ),
  'levels': (
    <Section>
      <LevelRow name="Brightness" level={64} onRelease={nothing} />
      <Live start={3000}>{(kelvin, set) => <SlideRow name="Colour temperature" of="temperature" unit="K" value={kelvin} min={2700} max={6500} step={100} onMove={set} onRelease={set} />}</Live>
    </Section>
  ),
  'colour wheel': <Live start={{ hue: 9000, saturation: 40_000 }}>{(colour, set) => <ColourWheel name="Colour" {...colour} onChange={set} onRelease={set} />}</Live>,
  'colour wheel, unread': <ColourWheel name="Colour" onChange={nothing} onRelease={nothing} />,
  'chart': (
    <View style={{ alignItems: 'center', padding: 20 }}>
      <Live start={{ x: 120, y: 60 }}>
        {(at, set) => (
          <ColourChart
            name="Chart" value="" width={300} height={200} marker={{ ...at, colour: '#FFB070' }} onMove={set} onRelease={set} onStep={nothing}
            drawing={<View style={{ width: 300, height: 200, borderRadius: 10, backgroundColor: look.field }} />}
            label={<Text style={{ marginLeft: 20 }}>3000K</Text>}
          />
        )}
      </Live>
    </View>
  ),
  'dial': (
    <Live start={21}>
      {(value, set) => (
        <Dial min={16} max={30} step={0.5} gap={60} handles={[{ name: 'Heating', value, text: `${value} °C` }]} value={`${value}°`} note="Heating" onMove={set} onRelease={set} />
      )}
    </Live>
  ),
  'dial of a rhythm': (
    <Live start={[39, 72, 110, 132]}>
      {(values, set) => {
        const change = (value: number, node: number) => set(values.map((other, place) => (place === node ? value : other)));
        return <RhythmDial names={['Sunrise', 'Noon', 'Sunset', 'Fall asleep']} values={values} onMove={change} onRelease={change} />;
      }}
    </Live>
  ),
  'dial with two handles': (
    <Dial min={0} max={144} handles={[{ name: 'Sunrise', value: 40, text: '06:40' }, { name: 'Sunset', value: 110, text: '18:20' }]} value="06:40" note="Sunrise" onMove={nothing} onRelease={nothing} />
  ),
  'panel': (
    <PanelFace
      rows={[[{ button: 1, name: 'Ceiling' }, { isSlant: true }, { button: 2, name: 'Evening' }], [{ button: 3, name: 'All off', share: 2 }, [{ button: 4, name: '+' }, { button: 5, name: '−' }]]]}
      chosen={2} onPress={nothing}
    />
  ),
  'panel with rockers, gaps and a line': (
    <PanelFace
      rows={[
        [[{ name: '-' }, { button: 1, name: '1' }], [{ name: '-' }, { button: 2, name: '2' }]], [],
        [{}, { button: 3, name: 'Top' }, {}], [{ button: 4, name: 'Left' }, {}, { button: 5 }],
      ]}
      onPress={nothing}
    />
  ),
  'fields': (
    <View style={{ padding: 24, gap: 18 }}>
      <TextField name="Account" value="demo@lumeno.example" onChangeText={nothing} />
      <TextField name="Password" value="secret" secret onChangeText={nothing} />
      <SearchField value="Lamp" onChangeText={nothing} />
    </View>
  ),
  'runs': (
    <>
      <View style={{ paddingHorizontal: 25, paddingTop: 20 }}><ProgressBar name="Copying" share={0.33} text="4/12" /></View>
      <Section>
        <ResultRow name="Floor lamp" state="done" icon={lamp} />
        <ResultRow name="Desk lamp" state="failed" note="Device is offline" icon={lamp} />
        <ResultRow name="Bed light" state="running" icon={lamp} />
        <ResultRow name="Worktop" state="waiting" icon={lamp} />
      </Section>
    </>
  ),
  'sorting': (
    <View style={{ gap: 10, paddingTop: 10 }}>
      <SortRow name="Floor lamp" icon={lamp} isLifted={false} />
      <SortRow name="Under the finger" icon={lamp} isLifted />
      <SortRow name="Cannot be reached" icon={lamp} isOffline isLifted={false} />
    </View>
  ),
  'scan': <ScanFrame hint="Hold the phone to the mark on the driver" icon="LAMP_BRIGHT_PRE" />,
  'first load': <WaitingRows />,
  'empty': <View style={{ height: 260 }}><EmptyState text="No data" /></View>,
};

function Gallery() {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => void MessageCatalog.load(MessageCatalog.locale).then(() => setIsReady(true)), []);
  if (!isReady) return null;
  return (
    <SafeAreaProvider>
      <OverlayHost>
        <ScrollView contentContainerStyle={styles.wall}>
          {Object.entries(shown).map(([name, component]) => (
            <View key={name} style={styles.frame} aria-label={name} role="region">
              <Background />
              <Text style={styles.name}>{name}</Text>
              {component}
            </View>
          ))}
        </ScrollView>
      </OverlayHost>
    </SafeAreaProvider>
  );
}

registerRootComponent(Gallery);

const styles = StyleSheet.create({
  wall: { gap: 16 },
  frame: { minHeight: 120, paddingBottom: 16, overflow: 'hidden' },
  name: { padding: 8, fontSize: 12, color: look.faint },
});

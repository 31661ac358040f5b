import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card } from '../../../components/Card';
import { Dial } from '../../../components/Dial';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Text } from '../../../components/Text';
import { Toggle } from '../../../components/Toggle';
import { Touchable } from '../../../components/Touchable';
import { AirUtil, MODE_OFF } from '../../../commands/AirUtil';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { degrees, modeColours, modeIcon, modeName, temperatures } from '../modes';
import { AirSetting } from './AirSetting';
import { ModeTiles } from './ModeTiles';
import { SpeedBars } from './SpeedBars';

const { t } = MessageCatalog;

function AirSettingView({ screen: page, state: { unit } }: ViewProps<AirSetting>) {
  const { name, roomName, mode, windSpeed, airType, isLine } = unit;
  const { modes, speeds, isEditor } = page;
  return (
    <Page title={name} scrolls right={!isEditor && <NavButton name={t('more')} icon="SET_ICON_SET" onPress={() => page.openMore()} />}>
      <ListRow
        isPanel title={t(modeName(mode, airType))} subtitle={roomName} isOffline={!isEditor && !isLine} icon={<Icon name={modeIcon(mode)} size={28} />}
        right={<Toggle name={t('on_off')} isOn={mode !== MODE_OFF} onChange={() => page.toggle()} />}
      />
      {airType === AirUtil.TYPE_FA ? !isEditor && <Card style={styles.room}><RoomTemperature page={page} /></Card> : <Card style={styles.dial}><Temperature page={page} /></Card>}
      {modes.length > 1 && <ModeTiles modes={modes.map(value => ({ value, name: t(modeName(value, airType)) }))} chosen={mode} onChoose={chosen => void page.set('mode', chosen)} />}
      {speeds && <SpeedBars speeds={speeds} chosen={windSpeed} present={page.nameOfSpeed(windSpeed)} isOn={mode !== MODE_OFF} onChoose={speed => page.setSpeed(speed)} />}
    </Page>
  );
}

/** Turned, stepped, or opened for a larger one. Where none can be set, the room's stands in its place. */
function Temperature({ page }: { page: AirSetting }) {
  const { unit: { mode, settingTemperature, environmentTemperature } } = page.state;
  const { hasTemperature, isEditor } = page;
  const [moved, setMoved] = useState<number>();
  const value = moved ?? settingTemperature;
  const name = t('air_temperature');
  const text = degrees(value);
  const set = (temperature: number) => {
    setMoved(undefined);
    void page.set('settingTemperature', temperature);
  };
  const step = (by: -1 | 1) => {
    // Some panels count halves: each step ends at a whole degree, and none is longer than one.
    const next = by < 0 ? Math.ceil(value) - 1 : Math.floor(value) + 1;
    return (
      <Touchable role="button" name={`${name} ${by < 0 ? '−' : '+'}`} disabled={!hasTemperature || next < temperatures.min || next > temperatures.max} onPress={() => set(next)} style={styles.step}>
        <Icon name={by < 0 ? 'KT_ICON_JT_DOWN' : 'KT_ICON_JT_UP'} size={24} />
      </Touchable>
    );
  };
  return (
    <>
      <Dial
        {...temperatures} gap={90} size={DIAL} colour={modeColours(mode)[1]} disabled={!hasTemperature} centre={<View />}
        handles={[{ name, value, text }]} onMove={setMoved} onRelease={set}
      />
      <View pointerEvents="box-none" style={styles.centre}>
        {hasTemperature ? (
          <Touchable role="button" name={`${name} ${text}`} onPress={() => page.openTemperature()} style={styles.value}>
            <Text style={styles.large}>{text}</Text>
            {!isEditor && <Text style={styles.note}>{`${t('current_room_temperature')}\n${degrees(environmentTemperature)}`}</Text>}
          </Touchable>
        ) : <RoomTemperature page={page} />}
      </View>
      <View style={styles.steps}>{step(-1)}{step(1)}</View>
    </>
  );
}

/** An editor sets what shall be one day; how warm it is now has nothing to do with it. */
const RoomTemperature = ({ page }: { page: AirSetting }) => (page.isEditor ? <Text style={styles.large}>–</Text> : (
  <View style={styles.value}>
    <Text style={styles.large}>{degrees(page.state.unit.environmentTemperature)}</Text>
    <Text style={styles.note}>{t('current_room_temperature')}</Text>
  </View>
));

const DIAL = 260;

const styles = StyleSheet.create({
  dial: { paddingTop: 14 },
  room: { paddingVertical: 24 },
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  steps: { position: 'absolute', bottom: 10, alignSelf: 'center', flexDirection: 'row', gap: 16 },
  step: { width: look.touch, height: look.touch, borderRadius: look.touch / 2, alignItems: 'center', justifyContent: 'center', backgroundColor: look.field },
  value: { minWidth: 150, minHeight: look.touch, alignItems: 'center', gap: 4 },
  large: { fontSize: 44, fontWeight: '300' },
  note: { color: look.faint, textAlign: 'center' },
});

export default screen(AirSetting, AirSettingView);

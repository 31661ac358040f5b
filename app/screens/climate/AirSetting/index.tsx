import { StyleSheet } from 'react-native';
import { Card } from '../../../components/Card';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Touchable } from '../../../components/Touchable';
import { AirUtil, MODE_OFF } from '../../../commands/AirUtil';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { degrees, modeIcon, modeName } from '../modes';
import { LargeTemperature, TemperatureDial } from '../TemperatureDial';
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
        isOn={mode !== MODE_OFF} onPress={() => page.toggle()}
      />
      {airType === AirUtil.TYPE_FA ? !isEditor && <Card style={styles.room}><RoomTemperature page={page} /></Card> : <Card style={styles.dial}><Temperature page={page} /></Card>}
      {modes.length > 1 && <ModeTiles modes={modes.map(value => ({ value, name: t(modeName(value, airType)) }))} chosen={mode} onChoose={chosen => void page.set('mode', chosen)} />}
      {speeds && <SpeedBars speeds={speeds} chosen={windSpeed} present={page.nameOfSpeed(windSpeed)} isOn={mode !== MODE_OFF} onChoose={speed => page.setSpeed(speed)} />}
    </Page>
  );
}

/** Opens the large slider. If the unit has no temperature to set, the room temperature is shown instead. */
function Temperature({ page }: { page: AirSetting }) {
  const room = `${t('current_room_temperature')}\n${degrees(page.state.unit.environmentTemperature)}`;
  return (
    <TemperatureDial page={page}>
      {text => (page.hasTemperature ? (
        <Touchable role="button" name={`${t('air_temperature')} ${text}`} onPress={() => page.openTemperature()}>
          <LargeTemperature text={text} note={page.isEditor ? undefined : room} />
        </Touchable>
      ) : <RoomTemperature page={page} />)}
    </TemperatureDial>
  );
}

/** Editors set a future state, so they don't show the current room temperature. */
const RoomTemperature = ({ page }: { page: AirSetting }) => (page.isEditor ? <LargeTemperature text="–" /> : (
  <LargeTemperature text={degrees(page.state.unit.environmentTemperature)} note={t('current_room_temperature')} />
));

const styles = StyleSheet.create({
  dial: { paddingTop: 14 },
  room: { paddingVertical: 24 },
});

export default screen(AirSetting, AirSettingView);

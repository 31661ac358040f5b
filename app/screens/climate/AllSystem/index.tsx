import { StyleSheet, View } from 'react-native';
import { AirUtil } from '../../../commands/AirUtil';
import type { IconName } from '../../../components/Icon';
import { IconTile } from '../../../components/IconTile';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { MainTab } from '../../../core/mainFrame';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { Timers } from '../../../core/Timers';
import { MeshUtil } from '../../../home/MeshUtil';
import { canAdd, useCanAdd } from '../../adding/canAdd';

interface AirKind {
  name: MessageKey;
  icon: IconName;
  systemType: string;
  airType: number;
}

const { SYSTEM_AIR, AIR_HVAC_TYPE } = AppGlobals;
const kinds: readonly AirKind[] = [
  { name: 'air', icon: 'HOME_ICON_KT', systemType: SYSTEM_AIR, airType: AirUtil.TYPE_AC },
  { name: 'underfloor_heating', icon: 'HOME_ICON_FH', systemType: AIR_HVAC_TYPE, airType: AirUtil.TYPE_FH },
  { name: 'new_wind', icon: 'HOME_ICON_XF', systemType: AIR_HVAC_TYPE, airType: AirUtil.TYPE_FA },
];

/** Time for the tab to open for the first time, as it must receive the event. */
const TAB_MS = 1000;
/** Goes on after the page has closed. */
const timers = new Timers();

/** The kinds of climate that a home has. */
export class AllSystem extends Screen<object> {
  state = {};

  open({ name, systemType, airType }: AirKind): void {
    this.navigation.navigate('AirSystem', { name: MessageCatalog.t(name), systemType, airType, tag: 'AllSystem' });
  }

  /** Opens the lights tab, which adds all panels. */
  addPanel(): void {
    if (!canAdd() || !MeshUtil.authorityAdminOrUser()) return;
    this.navigation.goBack();
    events.emit('tab', MainTab.LIGHTS);
    timers.after('addPanel', TAB_MS, () => events.emit('add_air_hvac', 1));
  }
}

function AllSystemView({ screen: page }: ViewProps<AllSystem>) {
  const { t } = MessageCatalog;
  const hasAdd = useCanAdd();
  return (
    <Page
      title={t('new_air_system')} scrolls
      right={hasAdd && <NavButton name={t('room_details_txt1')} icon="ADD_ICON" onPress={() => page.addPanel()} />}
    >
      <View style={styles.grid}>
        {kinds.map(kind => <View key={kind.name} style={styles.cell}><IconTile name={t(kind.name)} icon={kind.icon} onPress={() => page.open(kind)} /></View>)}
      </View>
    </Page>
  );
}

export default screen(AllSystem, AllSystemView);

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2, paddingTop: look.gap / 2 },
  cell: { width: '50%', padding: look.gap / 2 },
});

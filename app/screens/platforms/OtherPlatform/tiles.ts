import type { IconName } from '../../../components/Icon';
import { AppGlobals } from '../../../core/AppGlobals';
import type { MessageKey } from '../../../core/MessageCatalog';
import { MeshUtil } from '../../../home/MeshUtil';
import { isOnCloud } from '../../../mesh/transport/transport';
import type { Gateway } from './gateways';
import type { OtherPlatform } from './OtherPlatform';

export interface Tile {
  name: MessageKey;
  icon: IconName;
  isOffline?: boolean;
  /** For a tile that adds another item. */
  isAddTile?: boolean;
  /** Missing where nothing can be set up. */
  onPress?: () => void;
}

interface TileSection {
  title: MessageKey;
  tiles: Tile[];
}

type Shown = Tile | false | undefined;

const isTile = (tile: Shown): tile is Tile => !!tile;

/** The selection of tiles differs between the app's own theme and downloaded ones, whose makers decide on it. */
export function sectionsOf(page: OtherPlatform): TileSection[] {
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const { lan, homekit, wifi } = page.state.gateways;

  const gateway = (name: MessageKey, known: Gateway | undefined, online: IconName, offline: IconName): Shown =>
    known && { name, icon: known.isLine ? online : offline, isOffline: !known.isLine, onPress: () => page.open('GateWaySetting', known) };
  const voice = (name: MessageKey, icon: IconName, voiceType: number, hasAddress = false): Tile => ({
    name, icon, onPress: () => page.open('Voice', hasAddress ? { voiceType, btAddr: homekit?.isLine ? homekit.btAddr : '' } : { voiceType }),
  });

  const canAdd = isOwnTheme ? !lan && !homekit && !wifi && !isOnCloud() : !lan || !homekit;
  const gateways: Shown[] = [
    gateway('lan', lan, 'DSF_ICON_LAN_ONLINE', 'DSF_ICON_LAN_OFFLINE'),
    gateway('gateway', homekit, 'DSF_ICON_HOMEKIT_ONLINE', 'DSF_ICON_HOMEKIT_OFFLINE'),
    isOwnTheme && gateway('gateway', wifi, 'DSF_ICON_HOMEKIT_ONLINE', 'DSF_ICON_HOMEKIT_OFFLINE'),
    canAdd && { name: 'add_gateway', icon: 'DSF_ICON_ADD', isAddTile: true, onPress: () => void page.addGateway() },
  ];
  const voices: Shown[] = [
    !isOwnTheme && voice('tian_mao_speaker', 'DSF_ICON_TMJL', 0),
    voice('home_kite', 'DSF_ICON_SIRI', 1, true),
    voice('xiaomi_speaker', 'DSF_ICON_MI', 2),
    voice('xiaodu', 'DSF_ICON_BAIDU', 3),
    !isOwnTheme && voice('huawei_hi_link', 'DSF_ICON_HUAWEI', 4, true),
  ];
  const bus: Tile = { name: 'bus_system', icon: 'DSF_ICON_ZXXT' };
  const air = (isAllowed: () => boolean): Tile =>
    ({ name: 'air_system', icon: 'DSF_ICON_KT', onPress: () => isAllowed() && page.openBehindGateway('AirSwitchChoose', 'air') });
  const systems: Shown[] = isOwnTheme ? [
    bus,
    air(MeshUtil.authorityAdminOrUser),
    { name: 'system_paldrix', icon: 'DSF_ICON_PALDR', onPress: () => page.open('PaldrixSystemDetails') },
    { name: 'brisell_for_music', icon: 'DSF_ICON_HARLUNE', onPress: () => MeshUtil.authorityAdminOrUser() && page.openBehindGateway('MusicSystem', 'brisell') },
    { name: 'other_platform_modules', icon: 'CMP_ICON', onPress: () => page.openModules() },
  ] : [
    bus,
    air(() => true),
    { name: 'new_air_system', icon: 'DSF_ICON_XF', onPress: () => page.open('AirSystemSetting', { systemType: 'newAir' }) },
  ];
  return [
    { title: 'home_gateway', tiles: gateways.filter(isTile) },
    { title: 'voice_third_access', tiles: voices.filter(isTile) },
    { title: 'other_system', tiles: systems.filter(isTile) },
  ];
}

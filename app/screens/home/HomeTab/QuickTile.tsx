import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Glow } from '../../../components/Glow';
import { Icon, type IconName } from '../../../components/Icon';
import { look, panel } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { QuickOperationItem } from '../../../core/types/home';
import { useUnits } from '../../../mesh/devices/useUnits';
import type { HomeTab } from './HomeTab';
import { quickIcon } from './pictures';
import { quickTileState, type ControlTile } from './Tiles';

interface QuickTileProps {
  tile: QuickOperationItem;
  page: HomeTab;
  /** Its texts are drawn again when this changes. */
  locale: string;
}

export const QuickTile = memo(function QuickTile({ tile, page }: QuickTileProps) {
  const t = MessageCatalog.t;
  if ('quickId' in tile) return <ControlTileView tile={tile} page={page} />;
  switch (tile.btAddr) {
    case -1: return <WayTile name={t('page1_txt5')} icon="HOME_ICON_ADD" isAddTile onPress={() => void page.tiles.addQuick()} />;
    case -2: return <WayTile name={t('bus_system')} icon="DSF_ICON_ZXXT" onPress={() => page.navigation.navigate('Devices')} />;
    case -3: return <WayTile name={t('new_air_system')} icon="HOME_ICON_XF" onPress={() => page.navigation.navigate('AllSystem')} />;
  }
});

/** Switches a room, a group or a unit. A tile that glows is on, a dark one off, and one that cannot be reached says so. */
function ControlTileView({ tile, page }: { tile: ControlTile; page: HomeTab }) {
  const { onOff, isKnown, level, colours } = useUnits(quickTileState, tile);
  const { name, isLine } = tile;
  const isLit = onOff && isLine;
  const offline = MessageCatalog.t('offline');
  const text = isKnown ? MessageCatalog.t(onOff ? 'on' : 'off') : '–';
  const status = isLine ? text : offline;
  return (
    <Touchable
      role="switch"
      name={isLine ? name : `${name}, ${offline}`}
      checked={onOff}
      onPress={() => page.tiles.toggle(tile)}
      onLongPress={() => page.tiles.askToDelete(tile)}
      style={[styles.tile, panel()]}
    >
      <Glow isLit={isLit} level={level} colours={colours}>
        <View style={[styles.icon, !isLine && styles.faint]}><Icon name={quickIcon({ ...tile, onOff: isLit })} size={28} light={colours[0]} /></View>
        <View style={styles.words}>
          <Text numberOfLines={2} style={[styles.name, LONG_WORD.test(name) && styles.longName, !isLit && styles.darkName]}>{name}</Text>
          <Text numberOfLines={1} style={[styles.status, !isLit && styles.darkStatus]}>{status}</Text>
        </View>
      </Glow>
    </Touchable>
  );
}

/** Leads to another screen. */
function WayTile({ name, icon, isAddTile = false, onPress }: { name: string; icon: IconName; isAddTile?: boolean; onPress: () => void }) {
  return (
    <Touchable
      role="button"
      name={name}
      onPress={onPress}
      style={[styles.tile, panel(), isAddTile && styles.quiet]}
    >
      <View style={styles.icon}><Icon name={icon} size={26} color={isAddTile ? look.faint : undefined} /></View>
      <Text numberOfLines={2} style={[styles.words, styles.name, LONG_WORD.test(name) && styles.longName, isAddTile && styles.quietName]}>{name}</Text>
    </Touchable>
  );
}

/** On a narrow phone, a word of this length would break in the middle. */
const LONG_WORD = /\S{13}/;

const styles = StyleSheet.create({
  tile: { height: 76, paddingLeft: 8, paddingRight: 4, borderRadius: look.radius, flexDirection: 'row', alignItems: 'center', gap: 4 },
  quiet: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  icon: { width: 28, alignItems: 'center' },
  faint: { opacity: 0.45 },
  words: { flex: 1, minWidth: 0 },
  name: { fontSize: 14, lineHeight: 19, fontWeight: '500' },
  longName: { fontSize: 13 },
  darkName: { color: '#C3C9D0' },
  quietName: { color: look.faint },
  status: { fontSize: 12, lineHeight: 16 },
  darkStatus: { color: look.faint },
});

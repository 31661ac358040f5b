import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { CONTROL_HEIGHT, ControlPanel } from '../../../components/ControlPanel';
import { panelIcon, tileLampIcon } from '../../../components/deviceIcons';
import { Icon } from '../../../components/Icon';
import { LevelEnds, LevelLine } from '../../../components/LevelLine';
import { look, panel } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useUnits } from '../../../mesh/devices/useUnits';
import { colourRoute } from './control';
import { tileName } from './names';
import { standingOf } from './standing';
import type { LightTile } from './types';

/** What a tile's touches do; one object for all tiles of a list, so that unchanged tiles are not drawn again. */
interface TileActions {
  toggle(tile: LightTile, from: 'icon' | 'strip'): void;
  drag(tile: LightTile, level: number): void;
  release(tile: LightTile, level: number): void;
  openMenu(tile: LightTile): void;
  openColour(tile: LightTile): void;
  openSwitch(tile: LightTile): void;
}

interface TileProps {
  tile: LightTile;
  actions: TileActions;
}

const SWITCH_HEIGHT = 50;
const TILE_GAP = look.gap;

export const tileHeight = (tile: LightTile): number => (tile.apperanceType === 'switch' ? SWITCH_HEIGHT : CONTROL_HEIGHT) + TILE_GAP;

export const TileView = memo(function TileView({ tile, actions }: TileProps) {
  return tile.apperanceType === AppGlobals.SWITCH_TYPE ? <SwitchTile tile={tile} actions={actions} /> : <LampTile tile={tile} actions={actions} />;
});

function SwitchTile({ tile, actions }: TileProps) {
  const icon = tile.isGroup ? undefined : panelIcon(tile.buttonIndexs, tile.layout);
  return (
    <Touchable role="button" name={tile.name} onPress={() => actions.openSwitch(tile)} style={[styles.switch, panel()]}>
      <View style={styles.picture}>{icon && <Icon name={icon} size={22} />}</View>
      <Text numberOfLines={1} style={[styles.name, !tile.isLine && styles.offline]}>{tile.name}</Text>
    </Touchable>
  );
}

function LampTile({ tile, actions }: TileProps) {
  const { onOff, level } = useUnits(standingOf, tile);
  const name = tileName(tile);
  return (
    <ControlPanel
      name={name}
      icon={tileLampIcon({ ...tile, onOff })}
      isOn={onOff}
      isOffline={!tile.isLine}
      fault={tile.isHard ? MessageCatalog.t('hard_fault_tips6') : undefined}
      onToggle={() => actions.toggle(tile, 'icon')}
      onLongPress={() => actions.openMenu(tile)}
      onColour={colourRoute(tile) && (() => actions.openColour(tile))}
    >
      {tile.isHsl || tile.isCtl || tile.isLevel ? (
        <LevelLine name={name} level={level} onChange={to => actions.drag(tile, to)} onRelease={to => actions.release(tile, to)} />
      ) : (
        <Touchable role="button" name={`${name}, ${MessageCatalog.t('page2_tips3')}`} onPress={() => actions.toggle(tile, 'strip')}>
          <LevelEnds />
        </Touchable>
      )}
    </ControlPanel>
  );
}

const styles = StyleSheet.create({
  switch: {
    height: SWITCH_HEIGHT, marginHorizontal: look.gap, marginBottom: TILE_GAP, borderRadius: look.radius, paddingHorizontal: look.inset,
    flexDirection: 'row', alignItems: 'center',
  },
  picture: { width: 38 },
  name: { flex: 1, minWidth: 0 },
  offline: { opacity: 0.5 },
});

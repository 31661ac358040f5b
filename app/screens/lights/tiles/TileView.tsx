import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { panelIcon, tileLampIcon } from '../../../components/deviceIcons';
import { Icon } from '../../../components/Icon';
import { LevelEnds, LevelLine } from '../../../components/LevelLine';
import { look, panel, theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { AppSizes } from '../../../core/size';
import { colourRoute } from './control';
import { tileName } from './names';
import type { LightTile } from './types';

/** What a tile's touches do; one object for all tiles of a list, so that unchanged tiles are not drawn again. */
export interface TileActions {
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

export const SWITCH_HEIGHT = 50;
export const LIGHT_HEIGHT = 100;
export const TILE_GAP = 10;

export const tileHeight = (tile: LightTile): number => (tile.apperanceType === 'switch' ? SWITCH_HEIGHT : LIGHT_HEIGHT) + TILE_GAP;

export const TileView = memo(function TileView({ tile, actions }: TileProps) {
  return tile.apperanceType === AppGlobals.SWITCH_TYPE ? <SwitchTile tile={tile} actions={actions} /> : <LampTile tile={tile} actions={actions} />;
});

function SwitchTile({ tile, actions }: TileProps) {
  const icon = tile.isGroup ? undefined : panelIcon(tile.buttonIndexs, tile.layout);
  return (
    <Touchable role="button" name={tile.name} onPress={() => actions.openSwitch(tile)} style={[styles.tile, styles.switch, panel()]}>
      <View style={styles.picture}>{icon && <Icon name={icon} size={22} />}</View>
      <Text numberOfLines={1} style={[styles.name, !tile.isLine && styles.offline]}>{tile.name}</Text>
    </Touchable>
  );
}

function LampTile({ tile, actions }: TileProps) {
  const name = tileName(tile);
  const canDim = tile.isHsl || tile.isCtl || tile.isLevel;
  const toggle = () => actions.toggle(tile, 'icon');
  return (
    <View style={[styles.tile, styles.lamp, panel(tile.onOff && !!tile.isLine && !tile.isHard)]}>
      {tile.isHard && <View style={StyleSheet.absoluteFill}><Icon name="CARD_SHEBEI" width={AppSizes.screen.width - 2 * look.gap} height={LIGHT_HEIGHT} /></View>}
      <View style={styles.line}>
        <Touchable role="switch" name={name} checked={tile.onOff} onPress={toggle} onLongPress={() => actions.openMenu(tile)} style={styles.switcher}>
          <View style={styles.picture}><Icon name={tileLampIcon(tile)} size={27} /></View>
          <Text numberOfLines={tile.isHard ? 2 : 1} style={[styles.name, !tile.isLine && !tile.isHard && styles.offline]}>
            {name}
            {tile.isHard && <Text style={{ color: theme().text.warn }}>{MessageCatalog.t('hard_fault_tips6')}</Text>}
          </Text>
        </Touchable>
        {colourRoute(tile) && <ColourButton name={name} onPress={() => actions.openColour(tile)} />}
      </View>
      {canDim ? (
        <LevelLine name={name} level={tile.level} onChange={level => actions.drag(tile, level)} onRelease={level => actions.release(tile, level)} />
      ) : (
        <Touchable role="button" name={`${name}, ${MessageCatalog.t('page2_tips3')}`} onPress={() => actions.toggle(tile, 'strip')}>
          <LevelEnds />
        </Touchable>
      )}
    </View>
  );
}

export function ColourButton({ name, onPress }: { name: string; onPress: () => void }) {
  return (
    <Touchable role="button" name={`${name}, ${MessageCatalog.t('page2_tips4')}`} onPress={onPress} style={styles.colour}>
      <Icon name="CONTROL_LAMP_ICON_RGB" size={24} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  tile: { marginHorizontal: look.gap, marginBottom: TILE_GAP, borderRadius: look.radius },
  switch: { height: SWITCH_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingHorizontal: look.inset },
  lamp: { height: LIGHT_HEIGHT },
  line: { height: 48, flexDirection: 'row', alignItems: 'center' },
  switcher: { flex: 1, minWidth: 0, height: 48, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  picture: { width: 38, alignItems: 'flex-start' },
  name: { flex: 1, minWidth: 0, paddingRight: look.inset },
  offline: { opacity: 0.5 },
  colour: { width: 58, height: 48, alignItems: 'center', justifyContent: 'center' },
});

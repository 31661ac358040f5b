import { memo, useMemo, type ComponentType } from 'react';
import { CONTROL_HEIGHT, ControlPanel } from '../../../components/ControlPanel';
import { panelIcon, tileLampIcon } from '../../../components/deviceIcons';
import { DEVICE_TILE_HEIGHT, DeviceTile } from '../../../components/DeviceTile';
import type { IconName } from '../../../components/Icon';
import { LevelLine, StateLine } from '../../../components/LevelLine';
import { look } from '../../../components/look';
import { Touchable } from '../../../components/Touchable';
import { hasTile, type TileKind } from '../../../core/deviceKinds';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useUnits } from '../../../mesh/devices/useUnits';
import { CURTAIN_HEIGHT, CurtainTile } from '../../curtains/CurtainTile';
import { curtainIcon } from '../../curtains/product';
import { colourRoute, levelTile, toggleShown } from './control';
import { tileKind, tileName } from './names';
import { lightOf } from './tileState';
import type { LightTile } from './types';
import { useDragged } from './useDragged';

/** The pages that a tile opens. All tiles of a list share one object, so that unchanged tiles are not rendered again. */
interface LampActions {
  openMenu(tile: LightTile): void;
  openColour(tile: LightTile): void;
  /** Called by a tap on the name; then only the icon switches the lamp. */
  openFirmware?(tile: LightTile): void;
}

interface TileActions extends LampActions {
  openSwitch(tile: LightTile): void;
  openCurtain(tile: LightTile): void;
  openSensor(tile: LightTile): void;
}

interface TileProps {
  tile: LightTile;
  actions: TileActions;
}

interface Look {
  Tile: ComponentType<TileProps>;
  height: number;
  /** While tiles are sorted. */
  icon(tile: LightTile, onOff: boolean): IconName;
}

const lampIcon = (tile: LightTile, onOff: boolean): IconName => tileLampIcon({ ...tile, onOff });

const looks: Record<TileKind, Look> = {
  light: { Tile: LampTile, height: CONTROL_HEIGHT, icon: lampIcon },
  curtain: { Tile: CurtainTile, height: CURTAIN_HEIGHT, icon: curtainIcon },
  switch: { Tile: PanelTile, height: DEVICE_TILE_HEIGHT, icon: lampIcon },
  sensor: { Tile: SensorTile, height: DEVICE_TILE_HEIGHT, icon: lampIcon },
};

/** A group looks like its members. */
export function lookOf(tile: LightTile): Look {
  const kind = tileKind(tile);
  return looks[hasTile(kind) ? kind : 'light'];
}

/** With the gap below it. */
export const tileHeight = (tile: LightTile): number => lookOf(tile).height + look.gap;

export const TileView = memo(function TileView({ tile, actions }: TileProps) {
  const { Tile } = lookOf(tile);
  return <Tile tile={tile} actions={actions} />;
});

function PanelTile({ tile, actions }: TileProps) {
  const icon = tile.isGroup ? undefined : panelIcon(tile.buttonIndexs, tile.layout);
  return <DeviceTile name={tile.name} icon={icon} isOffline={!tile.isLine} onPress={() => actions.openSwitch(tile)} />;
}

function SensorTile({ tile, actions }: TileProps) {
  return <DeviceTile name={tileName(tile)} icon="DEVICE_CGQ_ICON" hasArrow onPress={() => actions.openSensor(tile)} />;
}

export function LampTile({ tile, actions }: { tile: LightTile; actions: LampActions }) {
  const { colours, ...shown } = useUnits(lightOf, tile);
  const { onOff, level, ...slide } = useDragged(shown, (to, type) => levelTile(tile, to, type));
  const name = tileName(tile);
  // A group shows the light of its online lamps; an offline lamp has its own tile.
  const isOffline = !tile.isGroup && !tile.isLine;
  const openMenu = () => actions.openMenu(tile);
  const openColour = useMemo(() => colourRoute(tile) && (() => actions.openColour(tile)), [tile, actions]);
  return (
    <ControlPanel
      name={name}
      icon={tileLampIcon({ ...tile, onOff })}
      isOn={onOff}
      light={{ level, colours }}
      isOffline={isOffline}
      fault={tile.isHard ? MessageCatalog.t('hard_fault_tips6') : undefined}
      onToggle={() => toggleShown(tile, 'icon')}
      behindName={actions.openFirmware && { name: `${name}, ${MessageCatalog.t('firmware_upgrade')}`, open: () => actions.openFirmware?.(tile) }}
      onLongPress={openMenu}
      onColour={openColour}
    >
      {tile.isHsl || tile.isCtl || tile.isLevel ? (
        <LevelLine name={name} level={level} colour={colours[0]} {...slide} />
      ) : (
        <Touchable role="button" name={`${name}, ${MessageCatalog.t('page2_tips3')}`} onPress={() => toggleShown(tile, 'strip')} onLongPress={openMenu}>
          <StateLine isOn={onOff} isOffline={isOffline} />
        </Touchable>
      )}
    </ControlPanel>
  );
}

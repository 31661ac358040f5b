import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { CONTROL_HEIGHT, ControlPanel } from '../../components/ControlPanel';
import { CurtainMoves } from '../../components/CurtainMoves';
import { Icon } from '../../components/Icon';
import { LevelLine } from '../../components/LevelLine';
import { look } from '../../components/look';
import { Touchable } from '../../components/Touchable';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useUnits } from '../../mesh/devices/useUnits';
import { requireOnline } from '../lights/tiles/control';
import { tileName } from '../lights/tiles/names';
import { lightOf } from '../lights/tiles/tileState';
import type { LightTile } from '../lights/tiles/types';
import { driveCurtain, moveCurtain, stopCurtain } from './control';
import { curtainIcon, curtainProduct, hasAngle } from './product';

interface CurtainTileProps {
  tile: LightTile;
  actions: {
    /** Opens the page that also turns the slats. */
    openCurtain(tile: LightTile): void;
    openMenu(tile: LightTile): void;
  };
}

/** Higher than other tiles, as the buttons are higher than a name. */
export const CURTAIN_HEIGHT = CONTROL_HEIGHT + 8;

/** A curtain, or a group of them. */
export const CurtainTile = memo(function CurtainTile({ tile, actions }: CurtainTileProps) {
  const { onOff, level, colours } = useUnits(lightOf, tile);
  const name = tileName(tile);
  const isOffline = !tile.isGroup && !tile.isLine;
  const drive = (isOpen: boolean) => () => void (requireOnline(tile) && driveCurtain(tile, isOpen));
  return (
    <ControlPanel
      name={name}
      icon={curtainIcon(tile, onOff)}
      isOn={onOff}
      light={{ level, colours }}
      isOffline={isOffline}
      onOpen={() => actions.openCurtain(tile)}
      onLongPress={() => actions.openMenu(tile)}
      right={<CurtainMoves isInLine {...curtainProduct(tile)} name={name} onOpen={drive(true)} onStop={() => requireOnline(tile) && stopCurtain(tile)} onClose={drive(false)} />}
    >
      <View pointerEvents={isOffline ? 'none' : 'auto'} style={isOffline && styles.offline}>
        <LevelLine name={name} of="position" level={level} colour={colours[0]} onRelease={percent => moveCurtain(tile, percent)} />
        {hasAngle(tile) && (
          <Touchable role="button" name={`${name}, ${MessageCatalog.t('angle')}`} onPress={() => actions.openCurtain(tile)} style={styles.angle}>
            <Icon name="CL_ICON_JD" size={20} />
          </Touchable>
        )}
      </View>
    </ControlPanel>
  );
});

const styles = StyleSheet.create({
  angle: { position: 'absolute', right: 0, top: 1, width: 48, height: 48, paddingRight: look.inset, alignItems: 'flex-end', justifyContent: 'center' },
  offline: { opacity: 0.5 },
});

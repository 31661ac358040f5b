import { memo } from 'react';
import { ControlPanel } from '../../components/ControlPanel';
import { CurtainMoves } from '../../components/CurtainMoves';
import { LevelLine } from '../../components/LevelLine';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useManyUnits } from '../../mesh/devices/useUnits';
import { wholeRoom } from '../lights/tiles/tileState';
import type { UnitTile } from '../lights/tiles/types';
import { driveCurtain, moveCurtain, stopCurtain } from './control';

interface CurtainBarProps {
  /** The group whose curtains are moved. */
  groupId: number;
  /** The curtains whose state is shown. */
  units: UnitTile[];
}

/** Moves all curtains of a room at once. */
export const CurtainBar = memo(function CurtainBar({ groupId, units }: CurtainBarProps) {
  const { allOnOff, allValue, colours } = useManyUnits(wholeRoom, units);
  const all = { isGroup: true, controlId: groupId } as const;
  const name = MessageCatalog.t('page2_txt1');
  return (
    <ControlPanel
      name={name}
      icon="CL_ALL_ICON"
      isOn={allOnOff}
      light={{ level: allValue, colours }}
      right={(
        <CurtainMoves
          isInLine name={name} pid={AppGlobals.CURTAIN1_PID[0]} cid={AppGlobals.CURTAIN1_CID[0]}
          onOpen={() => driveCurtain(all, true)} onStop={() => stopCurtain(all)} onClose={() => driveCurtain(all, false)}
        />
      )}
    >
      <LevelLine name={name} of="position" level={allValue} colour={colours[0]} onRelease={percent => moveCurtain(all, percent)} />
    </ControlPanel>
  );
});

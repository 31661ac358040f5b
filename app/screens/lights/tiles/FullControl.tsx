import { memo } from 'react';
import { ControlPanel } from '../../../components/ControlPanel';
import { LevelLine, StateLine } from '../../../components/LevelLine';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useManyUnits } from '../../../mesh/devices/useUnits';
import { wholeRoom } from './tileState';
import type { TilePage } from './TilePage';
import type { UnitTile } from './types';
import { useDragged } from './useDragged';

/** Switches and dims all lights of the room at once. */
export const FullControl = memo(function FullControl({ page, units }: { page: TilePage; units: UnitTile[] }) {
  const whole = useManyUnits(wholeRoom, units);
  const { onOff, level, ...slide } = useDragged({ onOff: whole.allOnOff, level: whole.allValue }, (to, type) => page.levelAll(to, type));
  const name = MessageCatalog.t('page2_txt1');
  return (
    <ControlPanel
      name={name}
      icon={onOff ? 'LAMP_ON' : 'LAMP_OFF'}
      isOn={onOff}
      light={{ level, colours: whole.colours }}
      onToggle={() => page.toggleAll()}
      onColour={whole.allHsl || whole.allCtl ? () => page.openColourOfAll() : undefined}
    >
      {whole.allLevel
        ? <LevelLine name={name} level={level} colour={whole.colours[0]} {...slide} />
        : <StateLine isOn={onOff} />}
    </ControlPanel>
  );
});

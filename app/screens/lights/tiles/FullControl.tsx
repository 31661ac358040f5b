import { memo } from 'react';
import { ControlPanel } from '../../../components/ControlPanel';
import { LevelLine, StateLine } from '../../../components/LevelLine';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useManyUnits } from '../../../mesh/devices/useUnits';
import { wholeRoom } from './standing';
import type { TilePage } from './TilePage';
import type { UnitTile } from './types';

/** Switches and dims all lights of the room at once. */
export const FullControl = memo(function FullControl({ page, units }: { page: TilePage; units: UnitTile[] }) {
  const whole = useManyUnits(wholeRoom, units);
  const name = MessageCatalog.t('page2_txt1');
  return (
    <ControlPanel
      name={name}
      icon={whole.allOnOff ? 'LAMP_ON' : 'LAMP_OFF'}
      isOn={whole.allOnOff}
      light={{ level: whole.allValue, colours: whole.colours }}
      onToggle={() => page.toggleAll()}
      onColour={whole.allHsl || whole.allCtl ? () => page.openColourOfAll() : undefined}
    >
      {whole.allLevel
        ? <LevelLine name={name} level={whole.allValue} colour={whole.colours[0]} onChange={level => page.levelAll(level, 0)} onRelease={level => page.levelAll(level, 1)} />
        : <StateLine isOn={whole.allOnOff} />}
    </ControlPanel>
  );
});

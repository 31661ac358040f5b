import { memo } from 'react';
import { ControlPanel } from '../../../components/ControlPanel';
import { LevelEnds, LevelLine } from '../../../components/LevelLine';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { WholeRoom } from '../tiles/types';
import type { LightsTab } from './LightsTab';

/** Switches and dims all lights of the room at once. */
export const FullControl = memo(function FullControl({ page, whole }: { page: LightsTab; whole: WholeRoom }) {
  const name = MessageCatalog.t('page2_txt1');
  return (
    <ControlPanel
      name={name}
      icon={whole.allOnOff ? 'LAMP_ON' : 'LAMP_OFF'}
      isOn={whole.allOnOff}
      onToggle={() => page.toggleAll()}
      onColour={whole.allHsl || whole.allCtl ? () => page.openColourOfAll() : undefined}
    >
      {whole.allLevel
        ? <LevelLine name={name} level={whole.allValue} onChange={level => page.dragAll(level)} onRelease={level => page.releaseAll(level)} />
        : <LevelEnds />}
    </ControlPanel>
  );
});

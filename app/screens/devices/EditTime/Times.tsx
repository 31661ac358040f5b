import { useState } from 'react';
import { DurationSheet } from '../../../components/DurationSheet';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { timeText } from '../../scenes/items/timeText';

/** In milliseconds, as 0 stands for the lamp's own time. */
export const AT_ONCE = 1;

const presets = [500, 800, 1000, 2000, 3000, 4000, 5000];
const RECOMMENDED = 3000;

/** Preset times, and a custom one. */
export function Times({ ms, hasDefault = false, onChange }: { ms?: number; hasDefault?: boolean; onChange: (ms: number) => void }) {
  const { t } = MessageCatalog;
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Section>
        {[...(hasDefault ? [0] : []), ...presets].map(preset => (
          <ListRow
            key={preset} title={timeText(preset)} value={preset === RECOMMENDED ? `(${t('recommend')})` : undefined}
            checked={preset === ms} isSingle onPress={() => onChange(preset)}
          />
        ))}
      </Section>
      <Section><ValueRow name={t('customize')} value={ms === undefined ? ms : timeText(ms)} onPress={() => setOpen(true)} /></Section>
      {isOpen && ms !== undefined && (
        <DurationSheet title={t('delay_action')} ms={ms} units={['second', 'millsecond']} onChange={own => onChange(own || AT_ONCE)} onClose={() => setOpen(false)} />
      )}
    </>
  );
}

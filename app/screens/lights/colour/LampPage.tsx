import { useState, type ReactNode } from 'react';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { useCurrentName } from '../../currentName';
import type { Lamp } from './Lamp';
import { LampControls } from './LampControls';
import type { LampMode } from './LampMode';

interface LampPageProps {
  page: Screen<object, { name: string }> & { lamp: Lamp; mode: LampMode };
  /** See `LampControls`. */
  showsDeepest?: boolean;
  /** Sections below the lamp's own. */
  children?: ReactNode;
}

/** One lamp or one group, with everything that it can be set to. */
export function LampPage({ page, showsDeepest, children }: LampPageProps) {
  const { lamp, mode, params } = page;
  const { t } = MessageCatalog;
  const [isProfessional, setIsProfessional] = useState(false);
  const { isPellard } = useObservable(lamp.kind);
  const current = useObservable(mode.current);
  const professional = <NavButton name={t(isProfessional ? 'quit' : 'professional_Mode')} onPress={() => setIsProfessional(!isProfessional)} />;
  return (
    <Page title={useCurrentName(lamp.target, params.name)} right={isPellard && professional} scrolls>
      <LampControls lamp={lamp} isProfessional={isProfessional} mode={current} showsDeepest={showsDeepest} />
      {mode.names.length > 0 && <Section><ValueRow name={t('mode')} value={current === undefined ? undefined : mode.names[current]} onPress={() => mode.choose()} /></Section>}
      {children}
    </Page>
  );
}

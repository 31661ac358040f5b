import type { ReactNode } from 'react';
import { ListRow } from '../../components/ListRow';
import { Section } from '../../components/Section';
import { UNREAD, ValueRow } from '../../components/SettingRows';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import { useScreenState } from '../../core/Screen';
import type { SensorTarget } from '../../core/types/vendor';
import { keyOf } from '../choice/targets';
import { SettingPage } from '../SettingPage';
import { EffectivePeriodRow } from './EffectivePeriodRow';
import type { PresenceMode } from './PresenceMode';
import { modes, ModeSection } from './modes';
import type { TargetMode } from './TargetMode';

type TargetPage = TargetMode<{ targets: readonly SensorTarget[] }>;

interface NumberSectionProps {
  page: TargetPage;
  name: MessageKey;
  note: MessageKey;
  /** Undefined until it has been reported or chosen. */
  value?: number;
  text: (value: number) => string;
  onPress: () => void;
}

/** A value in seconds or lux. Once the sensor has been asked, the user can choose, even if it doesn't answer. */
export function NumberSection({ page, name, note, value, text, onPress }: NumberSectionProps) {
  const isAsked = !!useScreenState(page).value;
  return (
    <Section note={MessageCatalog.t(note)}>
      <ValueRow name={MessageCatalog.t(name)} value={value === undefined ? (isAsked ? UNREAD : undefined) : text(value)} onPress={onPress} />
    </Section>
  );
}

export const seconds = (time: number): string => `${time}s`;

/** The sensor's targets. */
export function TargetSection({ page, name, note }: { page: TargetPage; name: MessageKey; note?: MessageKey }) {
  const { t } = MessageCatalog;
  const { value } = useScreenState(page);
  const home = useObservable(page.home);
  // The one that was added last comes first.
  const targets = page.targets.map(target => home?.get(keyOf(target))?.name ?? target.name ?? String(target.controlId)).filter(Boolean).reverse().join(' , ');
  return (
    <Section note={note && t(note)}>
      <ListRow title={t(name)} explanation={page.areTargetsKnown ? targets : UNREAD} disabled={!value} onPress={() => page.openTargets()} />
    </Section>
  );
}

/** `children`: sections that only this mode has. */
export function PresenceModePage({ page, children }: { page: PresenceMode; children?: ReactNode }) {
  const { t } = MessageCatalog;
  const { value } = useScreenState(page);
  return (
    <SettingPage page={page} title={t(modes[page.mode].name)}>
      <ModeSection page={page} mode={page.mode} />
      <TargetSection page={page} {...page.targetTexts} />
      <NumberSection
        page={page} name="auto_off" note="edit_sensor_new_tips9" value={value?.offTime}
        text={time => (time ? seconds(time) : t('never'))} onPress={() => page.chooseOffTime()}
      />
      {children}
      <Section note={t('edit_sensor_new_tips10')}>
        <EffectivePeriodRow period={value?.limit} isAsked={!!value} onChange={period => page.choosePeriod(period)} />
      </Section>
    </SettingPage>
  );
}

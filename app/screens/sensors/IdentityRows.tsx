import type { ReactNode } from 'react';
import { FieldRow } from '../../components/FieldRow';
import { Section } from '../../components/Section';
import { ValueRow } from '../../components/SettingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import type { SensorIdentity } from './SensorIdentity';

/** `children`: further rows of the section. */
export function IdentityRows({ sensor, title, children }: { sensor: SensorIdentity; title?: string; children?: ReactNode }) {
  useObservable(sensor.values);
  const { t } = MessageCatalog;
  return (
    <Section title={title}>
      <FieldRow name={t('name').trim()} placeholder={t('edit_name')} value={sensor.name} onChangeText={name => sensor.rename(name)} />
      <ValueRow name={t('room')} value={sensor.room?.name} onPress={() => sensor.chooseRoom()} />
      {children}
    </Section>
  );
}

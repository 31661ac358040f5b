import { useState, type ReactNode } from 'react';
import { ActionSheet } from '../../components/ActionSheet';
import { FieldRow } from '../../components/FieldRow';
import { Section } from '../../components/Section';
import { ValueRow } from '../../components/SettingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import { sensitivities, type SensorIdentity } from './SensorIdentity';

/** `children`: what else stands among them. */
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

export function SensitivityRow({ sensor }: { sensor: SensorIdentity }) {
  useObservable(sensor.values);
  const { t } = MessageCatalog;
  const [isOpen, setOpen] = useState(false);
  const { sensitivity: chosen } = sensor;
  return (
    <>
      <ValueRow name={t('sensor_sensitivity')} value={chosen && t(chosen)} onPress={() => sensor.mayChange() && setOpen(true)} />
      {isOpen && (
        <ActionSheet
          title={t('sensor_sensitivity')} onClose={() => setOpen(false)}
          actions={sensitivities.map(({ name, value }) => ({ name: t(name), isChosen: name === chosen, onPress: () => sensor.set({ sensitivity: value }) }))}
        />
      )}
    </>
  );
}

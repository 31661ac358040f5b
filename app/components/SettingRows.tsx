import { ListRow } from './ListRow';
import { Section } from './Section';

/** Rows for the settings of a device. While a value is undefined, the device has not reported it yet: the row shows a dash and is disabled. */

export const UNREAD = '–';

export function ValueRow({ name, value, onPress }: { name: string; value?: string; onPress?: () => void }) {
  return <ListRow title={name} value={value ?? UNREAD} disabled={value === undefined} onPress={onPress} />;
}

export function ToggleRow({ name, isOn, onChange }: { name: string; isOn?: boolean; onChange: (isOn: boolean) => void }) {
  const isUnread = isOn === undefined;
  return <ListRow title={name} value={isUnread ? UNREAD : undefined} isOn={!!isOn} disabled={isUnread} onPress={() => onChange(!isOn)} />;
}

export interface Choice<Value> {
  value: Value;
  name: string;
}

/** A single choice, with one option per row. */
export function Choices<Value>({ choices, chosen, onChoose }: { choices: readonly Choice<Value>[]; chosen?: Value; onChoose: (value: Value) => void }) {
  return (
    <Section>
      {choices.map(({ value, name }) => (
        <ListRow key={String(value)} title={name} checked={value === chosen} isSingle disabled={chosen === undefined} onPress={() => onChoose(value)} />
      ))}
    </Section>
  );
}

import { MessageCatalog } from '../core/MessageCatalog';
import { ListRow } from './ListRow';
import { Section } from './Section';

/** From Sunday on, as in the home's records. */
export const weekdays = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;

interface WeekdaysProps {
  /** 0 is Sunday. */
  days: readonly number[];
  onTurn: (day: number) => void;
}

/** Adds the day, or removes it if it was selected; sorted. */
export const turned = (days: readonly number[], day: number): number[] => (days.includes(day) ? days.filter(other => other !== day) : [...days, day].sort());

/** Any number of weekdays, each in its own row. */
export const Weekdays = ({ days, onTurn }: WeekdaysProps) => (
  <Section>
    {weekdays.map((name, day) => <ListRow key={name} title={MessageCatalog.t(name)} checked={days.includes(day)} onPress={() => onTurn(day)} />)}
  </Section>
);

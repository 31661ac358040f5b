import { Children, Fragment, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Card } from './Card';
import { RowLine } from './ListRow';
import { look } from './look';
import { Text } from './Text';

interface SectionProps {
  title?: string;
  /** Below the rows: what they are for, in small print. */
  note?: string;
  /** Rows. Those that are left out (`condition && <ListRow … />`) leave no line, and a section without any is not drawn. */
  children: ReactNode;
}

/** Above a card, or above a list of them. */
export const SectionTitle = ({ children }: { children: string }) => <Text role="heading" style={styles.title}>{children}</Text>;

/** Rows that belong together, on one card with lines between them. */
export function Section({ title, note, children }: SectionProps) {
  const rows = Children.toArray(children);
  if (rows.length === 0) return null;
  return (
    <>
      {!!title && <SectionTitle>{title}</SectionTitle>}
      <Card>
        {rows.map((row, place) => (
          <Fragment key={place}>
            {place > 0 && <RowLine />}
            {row}
          </Fragment>
        ))}
      </Card>
      {!!note && <Text style={styles.note}>{note}</Text>}
    </>
  );
}

const inset = look.gap + look.inset;

const styles = StyleSheet.create({
  title: { marginTop: 20, marginBottom: -2, marginHorizontal: inset, fontSize: look.small, fontWeight: '600', color: look.faint },
  note: { marginTop: 8, marginHorizontal: inset, fontSize: look.small, lineHeight: 18, color: look.faint },
});

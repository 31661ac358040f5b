import { Children, Fragment, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Card } from './Card';
import { RowLine } from './ListRow';
import { look } from './look';
import { Text } from './Text';

interface SectionProps {
  title?: string;
  /** Small print below the rows: what they are for. */
  note?: string;
  /** Rows. Omitted ones (`condition && <ListRow … />`) leave no line, and a section without rows is not rendered. */
  children: ReactNode;
}

/** Title above a card, or above a list of cards. */
export const SectionTitle = ({ children }: { children: string }) => <Text role="heading" style={styles.title}>{children}</Text>;

/** Related rows on one card, with lines between them. */
export function Section({ title, note, children }: SectionProps) {
  const rows = Children.toArray(children);
  if (rows.length === 0) return null;
  return (
    <>
      {!!title && <SectionTitle>{title}</SectionTitle>}
      <Card>
        {rows.map((row, index) => (
          <Fragment key={index}>
            {index > 0 && <RowLine />}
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

import { useRef, useState, type ReactElement } from 'react';
import { FlatList, type FlatListProps, type ListRenderItem } from 'react-native';
import { EmptyState } from './EmptyState';
import { SearchField } from './SearchField';

/** Shorter lists need no search. */
const LONG_LIST = 20;

/** Whether the name contains every typed word, in any order and case. */
export function matches(name: string, typed: string): boolean {
  const lower = name.toLowerCase();
  return typed.toLowerCase().split(/\s+/).every(word => lower.includes(word));
}

interface SearchListProps<Row> extends Omit<FlatListProps<Row>, 'data' | 'renderItem'> {
  renderItem: ListRenderItem<Row>;
  /** Number of rows without a search, with everything expanded. */
  rowCount: number;
  /** The matching rows; all of them for an empty string. */
  rows: (typed: string) => readonly Row[];
}

/** A `FlatList` that gets a search field above it once it is long. */
export function SearchList<Row>({ rowCount, rows, renderItem, ListEmptyComponent, ...list }: SearchListProps<Row>) {
  const [text, setText] = useState('');
  const shown = useRef<FlatList<Row>>(null);
  const typed = text.trim();
  const search = (to: string) => {
    setText(to);
    shown.current?.scrollToOffset({ offset: 0, animated: false });
  };
  return (
    <>
      {/* Outside the list, so that the keyboard stays open whatever is found. Stays while it contains text, however short the list becomes. */}
      {(rowCount > LONG_LIST || text !== '') && <SearchField value={text} onChangeText={search} />}
      <FlatList
        {...list}
        ref={shown}
        data={rows(typed)}
        renderItem={drawnOnce(renderItem)}
        windowSize={7}
        // The first tap selects a row instead of only closing the keyboard.
        keyboardShouldPersistTaps="handled"
        ListEmptyComponent={typed ? <EmptyState /> : ListEmptyComponent}
      />
    </>
  );
}

/** React Native renders all rows again whenever new ones become visible. For an identical element, React skips the row. */
function drawnOnce<Row>(draw: ListRenderItem<Row>): ListRenderItem<Row> {
  const drawn = new Map<number, ReactElement | null>();
  return row => {
    if (!drawn.has(row.index)) drawn.set(row.index, draw(row));
    return drawn.get(row.index)!;
  };
}

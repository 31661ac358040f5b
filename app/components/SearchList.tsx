import { useRef, useState, type ReactElement } from 'react';
import { FlatList, type FlatListProps, type ListRenderItem } from 'react-native';
import { EmptyState } from './EmptyState';
import { SearchField } from './SearchField';

/** Shorter lists are seen at a glance. */
const LONG_LIST = 20;

/** Whether a name holds all that was typed, whatever the case and the order of the words. */
export function matches(name: string, typed: string): boolean {
  const lower = name.toLowerCase();
  return typed.toLowerCase().split(/\s+/).every(word => lower.includes(word));
}

interface SearchListProps<Row> extends Omit<FlatListProps<Row>, 'data' | 'renderItem'> {
  renderItem: ListRenderItem<Row>;
  /** Without a search, and with all that can be opened. */
  rowCount: number;
  /** Those that match; all for an empty text. */
  rows: (typed: string) => readonly Row[];
}

/** A `FlatList` with a field above it to search in it, once it is long. */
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
      {/* Beside the list, it keeps the keyboard whatever is found. It stays while there is text in it, however short the list becomes. */}
      {(rowCount > LONG_LIST || text !== '') && <SearchField value={text} onChangeText={search} />}
      <FlatList
        {...list}
        ref={shown}
        data={rows(typed)}
        renderItem={drawnOnce(renderItem)}
        windowSize={7}
        // The first touch chooses, and does not only close the keyboard.
        keyboardShouldPersistTaps="handled"
        ListEmptyComponent={typed ? <EmptyState /> : ListEmptyComponent}
      />
    </>
  );
}

/** The toolkit asks for all rows again whenever some come into sight. The same element tells React that nothing about a row is new. */
function drawnOnce<Row>(draw: ListRenderItem<Row>): ListRenderItem<Row> {
  const drawn = new Map<number, ReactElement | null>();
  return row => {
    if (!drawn.has(row.index)) drawn.set(row.index, draw(row));
    return drawn.get(row.index)!;
  };
}

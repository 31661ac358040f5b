import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { EmptyState } from '../../components/EmptyState';
import { FailedDevices } from '../../components/FailedDevices';
import { ListRow } from '../../components/ListRow';
import { SectionPart } from '../../components/LongSection';
import { look } from '../../components/look';
import { Page } from '../../components/Page';
import { DevicePicture } from '../../components/RoomTicks';
import { matches, SearchList } from '../../components/SearchList';
import { Text } from '../../components/Text';
import { WaitingRows } from '../../components/WaitingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { Choice } from '../choice/rooms';
import { LoadFailed } from '../LoadFailed';
import type { GroupPage, GroupParams, GroupSection, GroupState } from './GroupPage';

interface GroupViewProps {
  page: GroupPage<GroupParams>;
  state: GroupState;
  foot?: ReactNode;
  /** Replaces the ticks: returns a function that opens the row's unit, if there is something to open. */
  opener?: (item: Choice) => (() => void) | undefined;
  /** Dialogs. */
  children?: ReactNode;
}

type Row = { title: string } | { item: Choice; isFirst: boolean; isLast: boolean };

function rowsOf({ title, items }: GroupSection, typed: string): Row[] {
  const found = items.filter(({ name }) => matches(name, typed));
  return [
    ...(title && found.length ? [{ title: MessageCatalog.t(title) }] : []),
    ...found.map((item, index) => ({ item, isFirst: index === 0, isLast: index === found.length - 1 })),
  ];
}

export function GroupView({ page, state, foot, opener, children }: GroupViewProps) {
  const { sections, ticked, hasLoadFailed, failed } = state;
  return (
    <Page title={page.params.name} foot={foot}>
      {sections ? (
        <SearchList
          rowCount={sections.flatMap(({ items }) => items).length}
          rows={typed => sections.flatMap(section => rowsOf(section, typed))}
          keyExtractor={row => ('item' in row ? row.item.key : row.title)}
          contentContainerStyle={styles.list}
          ListEmptyComponent={<EmptyState />}
          renderItem={({ item: row }) => {
            if ('title' in row) return <Text role="heading" style={styles.title}>{row.title}</Text>;
            const { item, isFirst, isLast } = row;
            return (
              <SectionPart isFirst={isFirst} isLast={isLast}>
                <ListRow
                  title={item.name}
                  isOffline={item.isOffline}
                  checked={opener ? undefined : ticked.has(item.key)}
                  onPress={opener ? opener(item) : () => page.tickItem(item)}
                  left={<DevicePicture item={item} onFind={found => page.find(found)} />}
                />
              </SectionPart>
            );
          }}
        />
      ) : hasLoadFailed ? (
        <LoadFailed onRetry={() => void page.load()} />
      ) : <WaitingRows />}
      {failed && <FailedDevices devices={failed} onClose={() => page.leave()} />}
      {children}
    </Page>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 1, paddingBottom: 20 },
  title: { marginTop: 20, marginBottom: -2, marginHorizontal: look.gap + look.inset, fontSize: look.small, fontWeight: '600', color: look.faint },
});

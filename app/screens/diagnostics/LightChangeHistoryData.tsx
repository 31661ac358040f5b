import { StyleSheet } from 'react-native';
import { EmptyState } from '../../components/EmptyState';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { LongSection } from '../../components/LongSection';
import { Page } from '../../components/Page';
import { Text } from '../../components/Text';
import { Screen, screen, type ViewProps } from '../../core/Screen';
import type { HistoryEntry } from './LightingProductInfo/history';

interface Params {
  name: string;
  data: readonly HistoryEntry[];
}

declare module '../../core/routes' {
  interface RouteParams {
    LightChangeHistoryData: Params;
  }
}

/** Who has switched a lamp, and when. */
class LightChangeHistoryData extends Screen<object, Params> {
  state = {};
}

function LightChangeHistoryDataView({ screen: { params: { name, data } } }: ViewProps<LightChangeHistoryData>) {
  return (
    <Page title={name}>
      <LongSection
        items={data}
        keyOf={entry => String(data.indexOf(entry))}
        renderRow={({ info, timeInfo }) => <ListRow title={info} right={<Text style={styles.time}>{timeInfo}</Text>} />}
        empty={<EmptyState />}
      />
    </Page>
  );
}

export default screen(LightChangeHistoryData, LightChangeHistoryDataView);

const styles = StyleSheet.create({
  // Date and time below one another.
  time: { width: 80, fontSize: look.small, lineHeight: 18, color: look.faint, textAlign: 'right' },
});

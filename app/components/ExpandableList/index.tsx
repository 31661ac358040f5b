import { Component, Fragment, type ReactNode } from 'react';
import { FlatList, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { log } from '../../core/log';
import { Top } from '../../core/styles';
import { theme } from '../look';
import { initiallyOpen, toggled } from './openGroups';

export interface ExpandableGroup<Header, Row> {
  groupHeaderData: Header;
  groupListData?: readonly Row[];
}

interface GroupHeaderInfo<Header> {
  item: Header;
  groupId: number;
  /** Whether the group is open. */
  status: boolean;
  /** Opens or closes the group; `true` also closes all others. */
  toggleStatus: (closesOthers?: boolean) => void;
}

export interface ExpandableListProps<Header, Row> {
  data?: readonly ExpandableGroup<Header, Row>[];
  renderGroupHeader?: (info: GroupHeaderInfo<Header>) => ReactNode;
  renderGroupListItem?: (info: { item: Row; rowId: number; groupId: number }) => ReactNode;
  /** Indexes of the groups that are open at first. */
  initialOpenGroups?: readonly number[];
  /** Space above each group but the first. */
  groupSpacing?: number;
  groupStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<ViewStyle>;
  /** `view` renders all groups at once, for a list inside a scrolling page. */
  implementedBy?: 'view' | 'list';
}

interface Look {
  isAlwaysOpen: boolean;
  /** Rounded panel behind the rows of each group, or behind the whole list. */
  panel?: 'rows' | 'list';
  panelMargin: number;
  /** Lines between rows: everywhere, or only in groups of the type that is selected on the screen (`SELECT_TYPE`). */
  lines?: 'all' | 'selected';
  hearsFresh: boolean;
}

interface State {
  groupStatus: boolean[];
}

type Header = object;

/** Groups of rows with a header each. The caller renders both; the list stores which groups are open. */
abstract class GroupList<H extends Header, Row> extends Component<ExpandableListProps<H, Row>, State> {
  protected abstract readonly look: Look;
  private stopListening?: () => void;

  override state: State = { groupStatus: this.initial(this.props) };

  private initial({ data = [], initialOpenGroups = [] }: ExpandableListProps<H, Row>): boolean[] {
    return initiallyOpen(data.length, initialOpenGroups);
  }

  override componentDidMount(): void {
    if (!this.look.hearsFresh) return;
    this.stopListening = events.on('fresh_expandable_list', payload => {
      log('ExpandableList3:fresh_expandable_list:', payload);
      this.forceUpdate();
    });
  }

  /** When groups have been added, all return to their initial state. */
  override componentDidUpdate(): void {
    if ((this.props.data?.length ?? 0) > this.state.groupStatus.length) this.setState({ groupStatus: this.initial(this.props) });
  }

  override componentWillUnmount(): void {
    this.stopListening?.();
  }

  toggleGroupStatus(group: number, closesOthers = false): void {
    if (!this.look.isAlwaysOpen) this.setState(({ groupStatus }) => ({ groupStatus: toggled(groupStatus, group, closesOthers) }));
  }

  closeAll(): void {
    if (!this.look.isAlwaysOpen) this.setState(({ groupStatus }) => ({ groupStatus: groupStatus.map(() => false) }));
  }

  private readonly drawGroup = (group: ExpandableGroup<H, Row>, groupId: number): ReactNode => {
    const { renderGroupHeader, groupStyle, groupSpacing } = this.props;
    const status = this.look.isAlwaysOpen || !!this.state.groupStatus[groupId];
    const toggleStatus = (closesOthers?: boolean) => this.toggleGroupStatus(groupId, closesOthers);
    return (
      <View key={`group-${groupId}`} style={[groupStyle, groupId > 0 && groupSpacing !== undefined && { marginTop: groupSpacing }]}>
        {renderGroupHeader?.({ item: group.groupHeaderData, groupId, status, toggleStatus })}
        {status && !!group.groupListData?.length && this.drawRows(group, group.groupListData, groupId)}
      </View>
    );
  };

  private drawRows(group: ExpandableGroup<H, Row>, rows: readonly Row[], groupId: number): ReactNode {
    const { lines, panel } = this.look;
    const kind = (group.groupHeaderData as { apperanceType?: string } | undefined)?.apperanceType;
    const hasLines = lines === 'all' || (lines === 'selected' && kind === AppGlobals.SELECT_TYPE);
    return (
      <View style={panel === 'rows' && this.panel()}>
        {rows.map((item, rowId) => (
          <Fragment key={`gid:${groupId}-rid:${rowId}`}>
            {this.props.renderGroupListItem?.({ item, rowId, groupId })}
            {hasLines && rowId < rows.length - 1 && <View testID="row-line" style={styles.line} />}
          </Fragment>
        ))}
      </View>
    );
  }

  private panel(): ViewStyle {
    return { borderRadius: 10, overflow: 'hidden', marginHorizontal: this.look.panelMargin, backgroundColor: theme().button.commonBackground };
  }

  override render(): ReactNode {
    const { data = [], style, implementedBy } = this.props;
    if (implementedBy === 'view') return <View style={style}>{data.map(this.drawGroup)}</View>;
    const isPanel = this.look.panel === 'list' && data.length > 0;
    return (
      <FlatList
        data={data}
        // A new object each time, as check marks and the selected type are not part of the data.
        extraData={{}}
        keyExtractor={(_, index) => String(index)}
        renderItem={({ item, index }) => <>{this.drawGroup(item, index)}</>}
        ItemSeparatorComponent={isPanel ? GroupLine : undefined}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        style={style}
        contentContainerStyle={isPanel && this.panel()}
      />
    );
  }
}

const GroupLine = () => <View style={Top.itemLine1} />;

/** Always open, with a panel behind the rows of each group. */
export class ExpandableList<H extends Header, Row> extends GroupList<H, Row> {
  protected override readonly look: Look = { isAlwaysOpen: true, panel: 'rows', panelMargin: 5, lines: 'selected', hearsFresh: false };
}

/** Groups can be opened and closed. */
export class ExpandableList2<H extends Header, Row> extends GroupList<H, Row> {
  protected override readonly look: Look = { isAlwaysOpen: false, panelMargin: 0, hearsFresh: false };
}

/** Groups can be opened and closed on one panel. Re-renders on `fresh_expandable_list`. */
export class ExpandableList3<H extends Header, Row> extends GroupList<H, Row> {
  protected override readonly look: Look = { isAlwaysOpen: false, panel: 'list', panelMargin: 5, lines: 'selected', hearsFresh: true };
}

/** Always open, with lines between all rows. */
export class ExpandableList4<H extends Header, Row> extends GroupList<H, Row> {
  protected override readonly look: Look = { isAlwaysOpen: true, panel: 'rows', panelMargin: 10, lines: 'all', hearsFresh: false };
}

const styles = StyleSheet.create({ line: { height: 1, marginHorizontal: 15, backgroundColor: '#787878' } });

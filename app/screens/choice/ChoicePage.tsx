import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '../../components/Button';
import { Dialog } from '../../components/Dialog';
import { EmptyState } from '../../components/EmptyState';
import { HelpButton } from '../../components/HelpButton';
import { look } from '../../components/look';
import { Page } from '../../components/Page';
import { RoomTicks } from '../../components/RoomTicks';
import { TabView } from '../../components/TabView';
import { WaitingRows } from '../../components/WaitingRows';
import { isDemo, isProvider } from '../../core/conditions';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { RunPage } from '../run/RunPage';
import type { Kind } from './rooms';
import type { ChoiceState, TargetChoice } from './TargetChoice';

const tabNames: Record<Kind, MessageKey> = { light: 'bottom2', curtain: 'bottom3', sensor: 'bottom4', air: 'air', scene: 'sensor_scene', switch: 'button0_switch' };

export function ChoicePage<Own>({ screen: page, state }: { screen: TargetChoice<object, Own>; state: ChoiceState<Own> }) {
  const { t } = MessageCatalog;
  const { rooms, tab, isBusy, run } = state;
  if (run) return <RunPage run={run} title={page.heading} failure={page.failure} onBack={() => page.navigation.goBack()} />;
  const tabs = page.kinds.map(kind => t(tabNames[kind]));
  return (
    <Page
      title={page.heading}
      foot={!!rooms?.length && <Button title={t(page.action)} isBusy={isBusy} onPress={() => void page.confirm()} />}
    >
      {tabs.length === 1 ? <Rooms page={page} state={state} kind={page.kinds[0]} /> : (
        <TabView tabs={tabs} page={tab} onPage={chosen => page.setState({ tab: chosen })} isLocked>
          {index => <View style={styles.belowTabs}><Rooms page={page} state={state} kind={page.kinds[index]} /></View>}
        </TabView>
      )}
    </Page>
  );
}

function Rooms<Own>({ page, state: { rooms, ticked }, kind }: { page: TargetChoice<object, Own>; state: ChoiceState<Own>; kind: Kind }) {
  const [isHelping, setHelping] = useState(false);
  const close = () => setHelping(false);
  if (!rooms) return <WaitingRows />;
  const shown = rooms.filter(room => room.kind === kind);
  if (!shown.length) return <EmptyState />;
  const hasGroups = shown.some(({ items }) => items.some(({ members }) => members));
  return (
    <>
      <RoomTicks
        rooms={shown}
        ticked={ticked}
        onRoom={room => page.tickRoom(room)}
        onItem={item => page.tickItem(item)}
        onFind={page.switched.includes(kind) ? item => page.find(item) : undefined}
      />
      {hasGroups && isProvider() && !isDemo() && <HelpButton onPress={() => setHelping(true)} />}
      {isHelping && <Dialog message={MessageCatalog.t('group_help_tips1')} closesOutside onClose={close} buttons={[{ name: MessageCatalog.t('modal_txt2'), onPress: close, kind: 'main' }]} />}
    </>
  );
}

// Removes one of the two margins between the tabs and the first room.
const styles = StyleSheet.create({ belowTabs: { flex: 1, marginTop: -look.gap } });

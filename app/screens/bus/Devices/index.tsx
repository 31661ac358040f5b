import { memo, useState } from 'react';
import { FlatList, ScrollView, View } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { ControlPanel } from '../../../components/ControlPanel';
import { tileLampIcon } from '../../../components/deviceIcons';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { LevelLine, StateLine } from '../../../components/LevelLine';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { TabView } from '../../../components/TabView';
import { Touchable } from '../../../components/Touchable';
import { useInsets } from '../../../components/useInsets';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BUS_MODULE_RELAY } from '../../../mesh/frames/busGateways';
import { NameAndRoom } from '../../rooms/NameAndRoom';
import { shownName, type ShownChannel } from './channels';
import { Devices } from './Devices';

const iconOf = ({ onOff, isLevel, isLine }: ShownChannel) => tileLampIcon({ onOff, isLevel, isLine: Number(isLine), isRhythm: false });
const keyOf = ({ systemName, moduleId, apperanceType, deviceId }: ShownChannel) => [systemName, moduleId, apperanceType, deviceId].join('/');

function DevicesView({ screen: page, state }: ViewProps<Devices>) {
  const { t } = MessageCatalog;
  const { tabs, roomId, sorted } = state;
  const names = tabs.map(({ name }) => name);
  const current = tabs.findIndex(tab => tab.roomId === roomId);
  return (
    <Page
      title={t('bus_system')}
      right={sorted
        ? <NavButton name={t('add_home_txt1')} onPress={() => void page.saveOrder()} />
        : <NavButton name={t('home_details_txt3')} icon="SET_ICON_MORE" onPress={() => page.openRooms()} />}
    >
      {!tabs.length ? <EmptyState /> : (
        // Remounts when the tabs change, as the view would otherwise go to its first one.
        <TabView key={names.join()} tabs={names} page={current} onPage={index => page.openRoom(tabs[index])} isLocked>
          {index => index === current && (sorted ? <SortedChannels page={page} channels={sorted} /> : <Channels page={page} channels={state.channels} />)}
        </TabView>
      )}
      <Dialogs page={page} state={state} />
    </Page>
  );
}

function Channels({ page, channels }: { page: Devices; channels: ShownChannel[] }) {
  const { bottom } = useInsets();
  return (
    <FlatList
      data={channels}
      keyExtractor={keyOf}
      renderItem={({ item }) => <ChannelTile page={page} channel={item} />}
      ListEmptyComponent={<EmptyState />}
      contentContainerStyle={{ flexGrow: 1, paddingBottom: bottom + look.gap }}
    />
  );
}

const ChannelTile = memo(function ChannelTile({ page, channel }: { page: Devices; channel: ShownChannel }) {
  const name = shownName(channel);
  const toggle = () => page.toggle(channel);
  const openMenu = () => page.openMenu(channel);
  return (
    <ControlPanel name={name} icon={iconOf(channel)} isOn={channel.onOff} isOffline={!channel.isLine} onToggle={toggle} onLongPress={openMenu}>
      {channel.apperanceType === BUS_MODULE_RELAY ? (
        <Touchable role="button" name={`${name}, ${MessageCatalog.t('page2_tips3')}`} onPress={toggle} onLongPress={openMenu}><StateLine isOn={channel.onOff} /></Touchable>
      ) : (
        <LevelLine name={name} level={channel.level} onRelease={percent => page.dim(channel, percent)} />
      )}
    </ControlPanel>
  );
});

function SortedChannels({ page, channels }: { page: Devices; channels: ShownChannel[] }) {
  return (
    <SortableList
      items={channels}
      keyOf={keyOf}
      nameOf={shownName}
      onMove={(from, to) => page.sorting.move(from, to)}
      renderRow={(channel, isLifted) => <SortRow name={shownName(channel)} icon={<Icon name={iconOf(channel)} size={27} />} isLifted={isLifted} />}
    />
  );
}

function Dialogs({ page, state: { dialog } }: { page: Devices; state: Devices['state'] }) {
  const { t } = MessageCatalog;
  const { chosen } = page;
  if (!chosen || !dialog) return null;
  if (dialog === 'edit') return <EditChannel page={page} channel={chosen} />;
  return (
    <ActionSheet
      title={shownName(chosen)}
      onClose={() => page.closeDialog()}
      actions={[
        { name: t('edit'), icon: <Icon name="ICON_BIANJI" size={22} />, onPress: () => page.setState({ dialog: 'edit' }) },
        { name: t('sort'), icon: <Icon name="ICON_MOVE" size={22} />, onPress: () => page.startSorting() },
      ]}
    />
  );
}

function EditChannel({ page, channel }: { page: Devices; channel: ShownChannel }) {
  const { tabs, roomId } = page.state;
  const [value, setValue] = useState({ name: channel.name, roomId, newRoom: '' });
  const rooms = tabs.filter(tab => page.canMove || tab.roomId === roomId).map(tab => ({ groupId: tab.roomId, name: tab.name }));
  return (
    <Dialog title={MessageCatalog.t('edit')} onClose={() => page.closeDialog()} onConfirm={() => page.edit({ ...value, name: value.name.trim(), newRoom: value.newRoom.trim() })}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <View style={{ alignItems: 'center' }}><Icon name={iconOf(channel)} size={56} /></View>
        <NameAndRoom value={value} onChange={setValue} rooms={rooms} takesNewRoom={page.canMove} />
      </ScrollView>
    </Dialog>
  );
}

export default screen(Devices, DevicesView);

import type { IconName } from '../../components/Icon';
import { events } from '../../core/events';
import { MainTab } from '../../core/mainFrame';
import { MessageCatalog } from '../../core/MessageCatalog';
import { addingKinds } from '../../home/adding/kinds';
import { baseRoom, roomKinds, type RoomKind } from '../../home/lists/roomLists';
import type { RoomTab } from './RoomTab';

interface Entry {
  name: string;
  icon: IconName;
  onPress: () => void;
}

const entries: Record<RoomKind, Pick<Entry, 'icon'> & { adds: (typeof addingKinds)['curtain' | 'sensor' | 'lightOrSwitch'] }> = {
  light: { icon: 'ADD_ICON_SB', adds: addingKinds.lightOrSwitch },
  curtain: { icon: 'ADD_ICON_CLDJ', adds: addingKinds.curtain },
  sensor: { icon: 'ADD_ICON_CGQ', adds: addingKinds.sensor },
};

/** Each tab adds its own kind of devices, to its own group for the room that is shown here. */
function onOtherTab(page: RoomTab, kind: RoomKind): void {
  const groupId = page.addingRoom.groupId - baseRoom(page.kind) + baseRoom(kind);
  events.emit('tab', MainTab.LIGHTS + roomKinds.indexOf(kind));
  // The tab must be in front before it receives the event.
  page.after('addElsewhere', 1, () => events.emit('add_device_room', { groupId, apperanceType: kind }));
}

export function addingMenu(page: RoomTab): Entry[] {
  const { adding } = page;
  const { t } = MessageCatalog;
  const { airPanel, bridge } = addingKinds;
  const isLights = page.kind === 'light';
  return [
    ...roomKinds.map((kind): Entry => {
      const { icon, adds } = entries[kind];
      return { name: t(adds.name), icon, onPress: () => (kind === page.kind ? adding.addDevice(adds) : onOtherTab(page, kind)) };
    }),
    ...(isLights ? [{ name: t('modal_txt17'), icon: 'ADD_ICON_PLTJ' as const, onPress: () => adding.addDevice() }] : []),
    { name: t(airPanel.name), icon: 'CONTROL_OTC_ICON', onPress: () => adding.addDevice(airPanel) },
    ...(isLights ? [{ name: t(bridge.name), icon: 'DSF_ICON_HOMEKIT_ONLINE' as const, onPress: () => adding.addDevice(bridge) }] : []),
    { name: t('page5_txt4'), icon: 'ADD_ICON_BZ', onPress: () => page.openHelp() },
  ];
}

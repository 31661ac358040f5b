import type { IconName } from '../../../components/Icon';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { addingKinds } from '../../../home/adding/kinds';
import type { LightsTab } from './LightsTab';

const CURTAINS_TAB = 3;
const SENSORS_TAB = 4;

/** Curtains and sensors are added on their own tabs, in their faces of the room that is shown here. */
function onOtherTab(page: LightsTab, tab: number, apperanceType: string, face: number): void {
  const groupId = page.addingRoom.groupId + face;
  events.emit('tab', tab);
  // The tab is in front before it hears of it.
  page.after('addElsewhere', 1, () => events.emit('add_device_room', { groupId, apperanceType }));
}

export function addingMenu(page: LightsTab): { name: string; icon: IconName; onPress: () => void }[] {
  const { adding } = page;
  const { t } = MessageCatalog;
  const { LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM, CURTAIN_TYPE, SENSOR_TYPE } = AppGlobals;
  const { lightOrSwitch, airPanel, bridge } = addingKinds;
  return [
    { name: t(lightOrSwitch.name), icon: 'ADD_ICON_SB', onPress: () => adding.addDevice(lightOrSwitch) },
    { name: t('add_curtain'), icon: 'ADD_ICON_CLDJ', onPress: () => onOtherTab(page, CURTAINS_TAB, CURTAIN_TYPE, LIGHT_GROUP_NUM) },
    { name: t('add_sensor'), icon: 'ADD_ICON_CGQ', onPress: () => onOtherTab(page, SENSORS_TAB, SENSOR_TYPE, CURTAIN_GROUP_NUM) },
    { name: t('modal_txt17'), icon: 'ADD_ICON_PLTJ', onPress: () => adding.addDevice() },
    { name: t(airPanel.name), icon: 'CONTROL_OTC_ICON', onPress: () => adding.addDevice(airPanel) },
    { name: t(bridge.name), icon: 'ADD_ICON_SB', onPress: () => adding.addDevice(bridge) },
    { name: t('page5_txt4'), icon: 'ADD_ICON_BZ', onPress: () => page.open('Help', {}) },
  ];
}

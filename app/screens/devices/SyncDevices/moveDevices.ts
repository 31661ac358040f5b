import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { LoadingKind } from '../../../core/LoadingKind';
import { log } from '../../../core/log';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { sendToAll } from '../../../mesh/control/sendToAll';
import { AreaUtil } from '../../../mesh/road/AreaUtil';
import type { DeviceChoice } from '../../choice/DeviceChoice';

const LONGEST_MS = 5000;

/** The bridge prepares one move at a time. Devices whose turn has not come when the page closes stay. */
export async function moveDevices(page: DeviceChoice<object>, { meshId, pwd }: { meshId: string; pwd: string }): Promise<void> {
  const devices = page.chosenUnits;
  if (!devices.length) return page.navigation.goBack();
  AppGlobals.LOADING_TIME = LONGEST_MS * devices.length;
  events.emit('loading', LoadingKind.CHANGE_AREA);
  await sendToAll(devices, {
    send: ({ controlId }) => AreaUtil.changeArea(controlId, meshId, pwd),
    listen: take => events.on('change_mesh_info', result => {
      log('SyncDeviceschange_mesh_info', result);
      take(result.addr, result.status === 0);
    }),
    onAnswer({ controlId }, isAccepted) {
      if (isAccepted) void DeviceUtil.updateDevice(controlId, { meshId });
      toastShort(MessageCatalog.t(isAccepted ? 'toast28' : 'toast29'));
    },
    isOneByOne: true,
    times: 1,
    waitMs: 2000,
    goesOn: () => page.isMounted,
  });
  events.emit('loading', LoadingKind.NONE);
  if (page.isMounted) page.navigation.goBack();
}

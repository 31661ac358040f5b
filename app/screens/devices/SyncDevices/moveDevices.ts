import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { events } from '../../../core/events';
import { log } from '../../../core/log';
import { AreaUtil } from '../../../mesh/road/AreaUtil';
import type { RunUnit, RunWork } from '../../run/Run';

/** The bridge prepares one move at a time. Devices whose turn has not come when the page closes stay. */
export const moveDevices = (meshId: string, pwd: string): Omit<RunWork<RunUnit>, 'done'> => ({
  send: ({ controlId }) => AreaUtil.changeArea(controlId, meshId, pwd),
  listen: take => events.on('change_mesh_info', result => {
    log('SyncDeviceschange_mesh_info', result);
    take(result.addr, result.status === 0);
  }),
  onAnswer: ({ controlId }, isAccepted) => void (isAccepted && DeviceUtil.updateDevice(controlId, { meshId })),
  isOneByOne: true,
  times: 1,
  waitMs: 2000,
});

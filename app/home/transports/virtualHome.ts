import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID } from '../../core/conditions';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { writeDemoHome } from '../../mesh/demo/demoHome';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { closeHome } from './leaveAccount';

/** Opens the demo home in its initial state. */
export function saveDemo(): void {
  closeHome();
  writeDemoHome();
  Object.assign(AppGlobals, {
    UUID: DEMO_HOME_UID, IS_HOME_LOCK: true, MESH_DEMO: 1, JOIN_MESH: 1, AUTHORITY: AppGlobals.ADMIN, IS_SET_TIME_SWITCH: true,
  } satisfies Partial<typeof AppGlobals>);
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  events.emit('create', HomeChange.DEMO);
}

import { AppGlobals } from './AppGlobals';
import { events } from './events';

/** Payload of the event `loading`. For each kind the home tab's overlay has a text, a timeout and a final step. */
export const LoadingKind = {
  NONE: -1,
  JOIN: 1,
  DELETE: 3,
  ADD_DEVICE: 4,
  ADD_ALL: 6,
  CONFIGURE_GROUPS: 8,
  STORE_SCENES: 9,
  CHANGE_HOME: 10,
  /** The devices are in the mesh and get their rooms. */
  BATCH: 11,
  DEVICE_JOINED: 12,
  GATEWAY_NETWORK: 13,
  DELETE_MANY: 14,
  REPLACE: 15,
  SAVE_SCENE: 16,
  CONNECT_GATEWAY: 17,
  FIND_FAULTS: 18,
  CONNECT_FOR_REPLACEMENT: 19,
  CHANGE_AREA: 21,
} as const;

/** Announces work whose timeout depends on its amount. */
export function announceWork(kind: number, timeMs: number): void {
  AppGlobals.LOADING_TIME = timeMs;
  events.emit('loading', kind);
}

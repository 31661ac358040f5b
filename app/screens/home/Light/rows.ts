import { AppGlobals } from '../../../core/AppGlobals';
import type { UnitState } from '../../../core/types/mesh';
import { unitsNow } from '../../../mesh/devices/units';
import type { BridgeEvents, HomekitAccessory } from '../../../mesh/QxBleApi';
import type { UnitTile } from '../../lights/tiles/types';

export type Rooms = BridgeEvents['onHomekitAllRooms']['rooms'];

/** The gateway, or a lamp that it shows to Apple Home. */
export interface Row extends UnitTile {
  /** Id in Apple Home. */
  uuid: string;
}

const { GATE_WAY, LIGHT_TYPE } = AppGlobals;

/** A lamp that the mesh hasn't reported yet is assumed to be dimmable. */
const unreported: Pick<UnitState, 'isHsl' | 'isCtl' | 'isLevel' | 'group' | 'pid' | 'cid' | 'appId' | 'version'> = {
  isHsl: false, isCtl: true, isLevel: true, group: [], pid: 0, cid: 0, appId: 0, version: '',
};

/** The number of the lamp within its device stands at the end. */
const indexOf = ({ bridged, serialNum = '' }: HomekitAccessory): number => (bridged && /\d$/.test(serialNum) ? Number(serialNum.at(-1)) : 0);

function rowOf(accessory: HomekitAccessory, isGatewayReachable: boolean): Row {
  const { btAddr: controlId, name, uuid, bridged } = accessory;
  const index = indexOf(accessory);
  const unit = unitsNow().unit(controlId, index);
  const { isHsl, isCtl, isLevel, group, pid, cid, appId, version } = unit ?? unreported;
  return {
    uid: uuid, uuid, isGroup: false, controlId, index, name, apperanceType: unit?.apperanceType ?? (bridged ? LIGHT_TYPE : GATE_WAY),
    isHsl, isCtl, isLevel, group, pid, cid, appId, version, isLine: unit && isGatewayReachable ? 1 : 0,
    isRhythm: false, isHard: false, sort: 0, unitCount: -1, groupName: '',
  };
}

export const gatewayIn = (rooms: Rooms): HomekitAccessory | undefined => rooms.flatMap(({ accessories }) => accessories).find(({ bridged }) => !bridged);

/** The accessories in the room: the gateway first, then the lamps. Panels and sensors have nothing to set here. */
export function rowsIn(room: string, rooms: Rooms): Row[] {
  const gateway = gatewayIn(rooms);
  if (!gateway) return [];
  const accessories = rooms.find(({ name }) => name === room)?.accessories ?? [];
  const rows = accessories.filter(({ serialNum }) => serialNum).map(accessory => rowOf(accessory, gateway.reachable));
  return [GATE_WAY, LIGHT_TYPE].flatMap(kind => rows.filter(({ apperanceType }) => apperanceType === kind));
}

import { MeshProfileConst as Profile } from '../../../app/mesh/profile';
import type { BridgeEvents } from '../../../app/mesh/QxBleApi/types';
import type { Device } from '../Device';
import type { Unit } from '../Unit';

/** A lamp stores which devices have switched or dimmed it. */

type History = BridgeEvents['onStatusChangeHistory']['changeHistory'];

const MOST = 10;
const FULL = 65535;

export const historyOf = ({ state }: Device): History => (state.settings.history ?? []) as History;

export function remember({ device, isOn, state: { level } }: Unit, from: Device): void {
  const isDimmed = isOn && level < FULL;
  const change = isDimmed ? { opcode: Profile.QX_PROFILE_CORE_OP_LEVEL_SET, value: level } : { opcode: Profile.QX_PROFILE_CORE_OP_ONOFF_SET, value: Number(isOn) };
  const utcTime = Math.trunc(Date.now() / 1000);
  device.state.settings.history = [...historyOf(device), { addr: from.addressBytes, utcTime, ...change }].slice(-MOST);
}

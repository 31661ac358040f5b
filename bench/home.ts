import { AppGlobals } from '../app/core/AppGlobals';
import { homeKey, writeJson } from '../app/core/ConfigStore';
import type { DeviceUnit } from '../app/core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../app/mesh/devices/DeviceFunctionByPidCidUtil';
import { homeRecord } from '../sim/cloud/rest/seed';
import { homeFromSeed, modelOf, unitsOf, type SimDevice, type SimHome } from '../sim/data/homes';
import { COMPANY } from '../sim/data/models';
import { Device } from '../sim/mesh/Device';
import { newDevice } from '../sim/mesh/state';

/** Number of units that the app shows for a device. Slats, and the second channel of some lamps, aren't shown separately. */
function shownUnits(device: SimDevice): number {
  const { kind, pid } = modelOf(device);
  return kind === 'curtain' || device.model === 'musicLamp' || DeviceFunctionByPidCidUtil.isMultipleLoadsShowOne(pid, COMPANY) ? 1 : unitsOf(device).length;
}

/** The first devices that together have as many units as asked. */
function withUnits(devices: SimDevice[], unitCount: number): SimDevice[] {
  let units = 0;
  return devices.filter(device => {
    const isWanted = units < unitCount;
    if (isWanted) units += shownUnits(device);
    return isWanted;
  });
}

/** A home with `count` lamps, the first of them together in one large room. */
export function homeOfLamps(count: number, inFirstRoom: number): SimHome {
  const home = homeFromSeed(count, count + 1);
  const kinds = ['whiteLamp', 'dimmer', 'colourLamp'] as const;
  const [gateway, ...devices] = home.meshes[0].devices;
  home.meshes[0].devices = [gateway, ...devices.map((device, i): SimDevice => (
    { ...device, name: `Lamp ${i + 1}`, model: kinds[i % kinds.length], room: i < inFirstRoom ? 1 : 2 + (i % 30) }
  ))];
  return home;
}

export interface MeasuredHome {
  /** What the mesh reports, as JSON text. */
  report: string;
  /** Makes it the current home. */
  open(): void;
}

/** A simulated home of this size, with its records in the cache. */
export function makeHome(unitCount: number): MeasuredHome {
  const home = homeFromSeed(unitCount, unitCount);
  const [mesh] = home.meshes;
  mesh.devices = withUnits(mesh.devices, unitCount);
  const { groups, units, unitGroups } = homeRecord(home, []);

  const groupsOf = new Map<string, number[]>(units.map(({ bdAddr, unit }) => [`${bdAddr} ${unit}`, []]));
  for (const { bdAddr, unit, groupId } of unitGroups) groupsOf.get(`${bdAddr} ${unit}`)!.push(Number(groupId));
  const deviceUnits = units.map((unit): DeviceUnit => ({ ...unit, group: groupsOf.get(`${unit.bdAddr} ${unit.unit}`) }));

  writeJson(homeKey(home.uid, 'homeGroup'), { groups });
  writeJson(homeKey(home.uid, 'homeDeviceUnitGroups'), { deviceUnits });
  return {
    report: JSON.stringify(mesh.devices.map(device => new Device(newDevice(device, unitsOf(device))).record())),
    open: () => void Object.assign(AppGlobals, { UUID: home.uid, MESH_DEMO: 0, AUTHORITY: AppGlobals.OWNER }),
  };
}

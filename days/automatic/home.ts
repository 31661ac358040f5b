import { lakeside, type SimDevice, type SimHome } from '../../sim/data/homes';
import type { ModelName } from '../../sim/data/models';
import type { Device } from '../../sim/mesh/Device';
import type { Day } from '../Day';

const [first] = lakeside.meshes;

const more = ([
  ['keySensor', 'Key sensor', 1], ['presenceSensor', 'Presence sensor', 1], ['sensorWithLoad', 'Night light', 3], ['olderSensor', 'Older sensor', 3],
  ['motionSensor', 'Motion sensor', 3], ['twoLoadSwitch', 'Wall switch', 3],
  ['batterySensor', 'Battery sensor', 1], ['musicController', 'Music', 1],
] satisfies [ModelName, string, number][]).map(([model, name, room], i): SimDevice => ({ btAddr: `C8:2B:03:E9:01:0${i}`, name, model, room, groups: [] }));

export const rooms = [1, 3];

/** Two rooms with every kind of panel and sensor. The home is small, so that users often change what others have set. */
export const home: SimHome = {
  ...lakeside,
  rooms: lakeside.rooms.filter(({ id }) => rooms.includes(id)),
  meshes: [{ ...first, devices: [...first.devices.filter(({ room, model }) => rooms.includes(room) || model === 'gateway'), ...more] }],
};

export const meshOf = ({ running: { world } }: Day) => world.meshes.get(first.meshId)!;
export const deviceOf = (day: Day, name: string): Device => [...meshOf(day).devices.values()].find(({ state }) => state.name === name)!;
export const recordOf = ({ running: { cloud } }: Day) => cloud.home(home.uid)!;
/** While false, a device may miss settings that are sent to its group, as groups don't confirm them. */
export const allHavePower = (day: Day): boolean => recordOf(day).devices.every(({ bdAddr }) => !meshOf(day).devices.get(bdAddr)?.isOffline);
export const gatewayOf = ({ running: { lan } }: Day) => lan.gateways.get(home.uid)!;

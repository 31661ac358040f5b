import type { SceneItem } from '../../app/core/types/cloud';
import type { CloudHome } from '../../sim/cloud/rest/data';
import type { Unit } from '../../sim/mesh/Unit';
import type { Day, Kind } from '../Day';
import type { Person } from '../Person';
import { hasHappened } from '../troubles';
import { devicesOf, homeOf, unitsOf, unitsWithRecords } from './home';
import { partsIn } from './parts';

const text = (ids: readonly number[]) => [...ids].sort((a, b) => a - b).join();

const forAll = (contradicts: (person: Person, day: Day) => readonly string[]) => (day: Day) =>
  day.people.flatMap(person => contradicts(person, day).map(found => `${person.name}: ${found}`));

const part = ({ destType, groupId, bdAddr, unit, level, onOff, temperature, hue }: SceneItem) => [destType === 'group' ? groupId : `${bdAddr} ${unit}`, onOff, level, temperature, hue].join();

/** Describes the lists of a home, with one text for each record. */
const records = ({ groups, scenes, devices, units }: Pick<CloudHome, 'groups' | 'scenes' | 'devices' | 'units'>): string[] => [
  ...groups.map(({ groupId, name, parentGroupId = 0 }) => `the group ${groupId} "${name}" in ${parentGroupId}`),
  ...scenes.map(({ sceneId, name, groupId, items = [] }) => `the scene ${sceneId} "${name}" in ${groupId}: ${items.map(part).sort().join(' ')}`),
  ...devices.map(({ bdAddr, name }) => `the device ${bdAddr} "${name}"`),
  ...units.map(({ bdAddr, unit, name, visible }) => `the unit ${bdAddr} ${unit} "${name}"${visible ? '' : ', hidden'}`),
];

export const conditions: Kind['conditions'] = {
  'devices are in the rooms and groups that the server names': day => unitsWithRecords(day.people[0], day).flatMap(({ unit, name, isRecorded, groupIds }) => (
    !isRecorded || text(unit.state.groups) === text(groupIds) ? [] : [`${name} is in ${text(unit.state.groups)}, and for the server in ${text(groupIds)}`]
  )),
  'devices do in a scene what the server says': day => {
    const [who] = day.people;
    const { scenes } = homeOf(who, day);
    // If the server doesn't answer a deletion, the devices keep the scene. They delete it before its number is reused.
    const isAnswered = !hasHappened(day, 'has bad luck with the server');
    return unitsWithRecords(who, day).flatMap(({ unit, name, groupIds }) => {
      const gone = isAnswered ? Object.keys(unit.state.scenes).filter(id => !scenes.some(({ sceneId }) => sceneId === Number(id))) : [];
      return [...gone.map(id => `${name} still has the scene ${id}, which is gone`), ...scenes.flatMap(({ sceneId, name: sceneName, items = [] }) => {
        // In a scene, the item of a sensor applies to the light that the sensor switches.
        const index = unit.device.state.kind === 'sensor' && unit.device.units.length > 1 ? unit.index - 1 : unit.index;
        const { kept, recorded } = partsIn(unit, sceneId, items, who.app.itemFor(items, unit.device.btAddr, index, groupIds));
        // Groups, and lamps that stay as they are during the edit, don't confirm their parts. Without power, they miss them.
        // If its answers are lost, a lamp may store something else than the phone shows.
        return kept === recorded || day.unreached.has(unit.device.btAddr) ? [] : [`${name} has ${kept} in ${sceneName}, and for the server ${recorded}`];
      })];
    });
  },
  'nothing names what is gone': day => {
    const [who] = day.people;
    const { groups, devices, scenes, units, unitGroups, rhythms, sensors } = homeOf(who, day);
    const isGroup = (id: unknown) => groups.some(({ groupId }) => groupId === Number(id));
    const isDevice = (address = '') => devices.some(({ bdAddr }) => bdAddr === address);
    const there = new Set(devicesOf(who, day).map(({ btAddr }) => btAddr));
    const isThere = ({ destType, groupId, bdAddr }: { destType: string; groupId?: number | string; bdAddr?: string }) => (destType === 'group' ? isGroup(groupId) : isDevice(bdAddr));
    return [
      ...devices.filter(({ bdAddr }) => !there.has(bdAddr)).map(({ name }) => `the device ${name}`),
      ...[...there].filter(address => !isDevice(address)).map(address => `no record of ${address}`),
      ...units.filter(({ bdAddr }) => !isDevice(bdAddr)).map(({ name }) => `the unit ${name}`),
      ...groups.filter(({ parentGroupId }) => parentGroupId && !isGroup(parentGroupId)).map(({ name, parentGroupId }) => `the group ${name} is in a room ${parentGroupId}`),
      ...unitGroups.filter(({ bdAddr, groupId }) => !isDevice(bdAddr) || !isGroup(groupId)).map(link => `a link ${JSON.stringify(link)}`),
      ...scenes.filter(({ groupId }) => groupId && !isGroup(groupId)).map(({ name, groupId }) => `the scene ${name} is in a room ${groupId}`),
      ...scenes.flatMap(({ name, items = [] }) => items.filter(item => !isThere(item)).map(item => `the scene ${name} has ${item.name}`)),
      ...rhythms.filter(point => !isThere(point)).map(point => `a rhythm ${JSON.stringify(point)}`),
      ...sensors.filter(({ destType, destGroup, destBdAddr }) => (destType === 'group' && !isGroup(destGroup)) || (destType === 'unit' && !!destBdAddr && !isDevice(destBdAddr))).map(({ bdAddr }) => `the sensor ${bdAddr}`),
    ];
  },
  'what the gateway plays names nothing that is gone': day => {
    const [who] = day.people;
    const { advancedScene = [] } = day.running.lan.gateways.get(who.app.AppGlobals.UUID)?.services.scenes.document ?? {};
    const there = new Set(devicesOf(who, day).map(({ btAddr }) => btAddr.replaceAll(':', '')));
    // A fusion scene may still contain a deleted scene: its number isn't reused, and the app leaves it out.
    return advancedScene.flatMap(({ name, actions }) => (
      (actions ?? []).filter(({ type, target }) => type === 'single' && !there.has(target.slice(0, 12).toUpperCase())).map(({ target }) => `${name} has ${target}`)
    ));
  },
  'a phone has the lists of the server': forAll((person, day) => {
    const { app: { readHome } } = person;
    const home = homeOf(person, day);
    const own = records({
      groups: readHome('homeGroup')?.groups ?? home.groups, scenes: readHome('homeScene')?.scenes ?? home.scenes,
      devices: readHome('homeDevice')?.devices ?? home.devices, units: readHome('homeDeviceUnit')?.deviceUnits ?? home.units,
    });
    const server = records(home);
    return [...own.filter(one => !server.includes(one)).map(one => `has ${one}`), ...server.filter(one => !own.includes(one)).map(one => `lacks ${one}`)];
  }),
  'a phone has its units as they are': forAll((person, day) => {
    const units = unitsOf(person);
    return unitsWithRecords(person, day).filter(({ isRecorded }) => isRecorded).flatMap(({ unit: { device: { btAddr, state: { lowPower } }, index, state }, name }) => {
      const own = units.find(({ controlId, index: place }) => controlId === btAddr && place === index);
      if (!own) return lowPower ? [] : [`${name} is missing`];
      return text(own.group) === text(state.groups) ? [] : [`${name} is in ${text(own.group)}, and not in ${text(state.groups)}`];
    });
  }),
  'a lamp fades as its record says': day => {
    // Lamps use a new fade time even if the server then fails to store it.
    if (hasHappened(day, 'has bad luck with the server')) return [];
    const [who] = day.people;
    const { units } = homeOf(who, day);
    // The app saves a desk lamp as a whole, though each of its parts can get its own fade time.
    const isDeskLamp = ({ device: { state: { pid, cid } } }: Unit) => who.app.DeviceFunctionByPidCidUtil.isLumenoRuveriz159(pid, cid);
    return unitsWithRecords(who, day).filter(({ unit }) => !isDeskLamp(unit)).flatMap(({ unit, name }) => {
      const recorded = units.find(({ bdAddr, unit: index }) => bdAddr === unit.device.btAddr && index === unit.index)?.attr.light?.transitionTime;
      const fade = unit.kept<number | undefined>('transitionMs', undefined);
      return fade === undefined || recorded === undefined || Math.max(fade, 1) === Math.max(recorded, 1) ? [] : [`${name} fades in ${fade} ms, and for the server in ${recorded} ms`];
    });
  },
};

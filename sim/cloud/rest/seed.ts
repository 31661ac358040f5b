import type { DeviceButtonCMDImpl, DeviceUnit, DeviceUnitAttrImpl, GroupRecord, SceneRecord } from '../../../app/core/types/cloud';
import type { SceneDocument } from '../../../app/core/types/gateway';
import { isMultipleLoadsShowOne } from '../../../app/mesh/devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { FIRMWARE, keyTargets, modelOf, SENSOR_LIGHT_S, unitsOf, type SimHome } from '../../data/homes';
import { COMPANY } from '../../data/models';
import { addAccount } from './accounts';
import { newHome, type CloudData, type CloudHome, type Member } from './data';
import { newSensor } from './devices';

const PASSWORD = 'demo1234';

/** Accounts of a fresh installation, what each may do, and their role in each of its homes. */
const people = [
  { userName: 'demo@lumeno.example', name: 'Alex', customerType: 'owner', authorities: ['owner', 'manage', 'user'] },
  { userName: 'member@lumeno.example', name: 'Robin', customerType: 'user', authorities: ['user'] },
  { userName: 'service@lumeno.example', name: 'Service', customerType: 'serviceProvider', authorities: ['server'], rights: ['homeCreate'] },
];

/** Log-in for trying out the app: the owner of the furnished homes. */
export const demoLogin = { account: people[0].userName, password: PASSWORD };

const TRANSITION_MS = 3000;
const GROUP_IDS = 256;

/** Sort values of units that are always at the end of a list. */
const lastPlaces: Record<string, number> = { switch: 2 ** 31 - 1, HVAC: Number.MAX_SAFE_INTEGER };

const attributes: Record<string, DeviceUnitAttrImpl> = {
  light: { light: { maxBrightness: 100, minBrightness: 0, transitionTime: TRANSITION_MS, current: 0, maxPower: 0, rhythmEffective: false } },
  switch: { panel: { bgLevel: 0, bgStartHour: 0, bgStartMinute: 0, bgEndHour: 0, bgEndMinute: 0 } },
  sensor: { sensor: { sensitivity: 0 } },
  gateway: { gateWay: { publicKey: true } },
};

const roomGroups = [['lightGroupType', 0], ['curtainGroupType', 32], ['sensorGroupType', 64]] as const;

const group = (home: SimHome, fields: Pick<GroupRecord, 'groupId' | 'name' | 'groupType' | 'sort'> & Partial<GroupRecord>): GroupRecord => ({
  uid: `${home.uid}-group-${fields.groupId}`, transitionTime: TRANSITION_MS, rhythmEffective: false, quick: false, ...fields,
});

const groupsOf = (home: SimHome): GroupRecord[] => [
  ...[{ id: 0, name: 'All devices' }, ...home.rooms].flatMap(({ id, name }) =>
    roomGroups.map(([groupType, base]) => group(home, { groupId: base + id, name, groupType, sort: id }))),
  ...home.groups.map(({ id, name, room }, index) =>
    group(home, { groupId: id, name, groupType: 'groupGroupType', sort: index, parentGroupId: room, roomType: 'lightRoomType', quick: index === 0 })),
];

const scenesOf = ({ scenes }: SimHome): SceneRecord[] => [
  { sceneId: 256, name: 'ALL ON', icon: 12, sort: 0, quick: true, groupId: 0, items: [] },
  { sceneId: 257, name: 'ALL OFF', icon: 13, sort: 1, quick: true, groupId: 0, items: [] },
  ...scenes.map(({ id, name, icon, items, room = 0 }, index) => ({ sceneId: id, name, icon, items, sort: index + 2, quick: true, groupId: room })),
];

/** Functions of a button. `PLAIN_ON_OFF` is the parameter of a toggle for lamps that play no programme. */
const TOGGLE = 3;
const PLAIN_ON_OFF = 3;

const SCENE = 6;
const noValues = { isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: 0, hue: 0, saturation: 0, onOff: false };

const toggles = ({ btAddr: bdAddr, unit }: { btAddr: string; unit: number }): DeviceButtonCMDImpl =>
  ({ function: TOGGLE, dests: [{ destType: 'unit', bdAddr, unit, percent: PLAIN_ON_OFF, ...noValues }] });

const recalls = (sceneId: number): DeviceButtonCMDImpl => ({ function: SCENE, dests: [{ destType: 'scene', sceneId, percent: 0, ...noValues }] });

function addDevices(record: CloudHome, home: SimHome): void {
  for (const mesh of home.meshes) {
    const { uid, meshId, devices } = mesh;
    for (const device of devices) {
      const { btAddr: bdAddr, name } = device;
      const { appId, pid, cid = COMPANY, kind, special, buttons = 0 } = modelOf(device);
      const units = unitsOf(device);
      const version = `${appId} ${FIRMWARE.major}.${FIRMWARE.minor}`;
      record.devices.push({ bdAddr, name, appId, pid, cid, units: units.length, version, meshId, homeMeshUid: uid, physicalBdAddr: '' });
      // Slats, a sensor's light and a music lamp's second segment are units on the mesh, and no devices of their own in any list.
      const listed = kind === 'curtain' || special === 'music' || isMultipleLoadsShowOne(pid, cid) ? [{ ...units[0], name }] : units;
      record.units.push(...listed.map(({ unit, name: unitName, appearanceType }, index): DeviceUnit => ({
        bdAddr, unit, name: unitName, appearanceType, attr: attributes[appearanceType] ?? {}, pid, cid, appId,
        sort: lastPlaces[appearanceType] ?? record.units.length + index, visible: true, quick: false,
      })));
      record.unitGroups.push(...listed.flatMap(({ unit, groupIds }) => groupIds.map(groupId => ({ bdAddr, unit, groupId }))));
      const commands = keyTargets(device, mesh).map(toggles);
      if (kind === 'switch' && device.scene !== undefined) commands[buttons - 1] = recalls(device.scene);
      record.buttons.push(...Array.from({ length: buttons }, (_, index) => ({
        bdAddr, index, name: String(index + 1), action: 'normal', cmds: commands[index] ? [commands[index]] : [],
      })));
      // The older sensor isn't configured yet.
      if (kind === 'sensor' && device.model !== 'olderSensor') {
        const target = device.scene === undefined ? { destType: 'group' as const, destGroup: device.room } : { destType: 'scene' as const, destScene: device.scene };
        record.sensors.push({ ...newSensor, uid: `${home.uid}-sensor-${bdAddr}`, bdAddr, ...target, step1Time: SENSOR_LIGHT_S, onOff: true });
      }
      if (kind === 'gateway') record.gateways.push({ bdAddr, ip: '', version: '', online: false });
    }
  }
  record.units.filter(({ appearanceType }) => appearanceType === 'light').slice(0, 3).forEach(unit => (unit.quick = true));
}

export function homeRecord(home: SimHome, members: Member[]): CloudHome {
  const record = newHome(home.uid, home.name, members);
  record.customer = { company: 'Lumeno Service', addr: '4 Harbour Road, Building 12', contact: '4008001234', phone: '13800000000', email: 'service@lumeno.example' };
  record.meshes = home.meshes.map(({ uid, meshId, password, name }, index) => ({ uid, homeUid: home.uid, meshId, pwd: password, name, sort: index + 1 }));
  record.groups = groupsOf(home);
  record.groupVersions = Object.fromEntries(Array.from({ length: GROUP_IDS }, (_, groupId) => [groupId, 0]));
  record.scenes = scenesOf(home);
  // As if a phone had been in the home before: the server knows that the gateway has no scenes and timers yet.
  record.advanceSceneDetail = JSON.stringify({ advancedScene: [], schedule: [], devices: [] } satisfies SceneDocument);
  record.advanceSceneSimple = JSON.stringify({ advancedScene: [] });
  addDevices(record, home);
  return record;
}

export function seed(homes: readonly SimHome[]): CloudData {
  const data: CloudData = { accounts: [], sessions: {}, codes: {}, homes: [], invitations: [], shares: {}, nextMeshId: 2001 };
  for (const { userName, customerType, rights } of people) addAccount(data, userName, PASSWORD, customerType, rights);
  data.homes = homes.map(home => {
    const members = people.map(({ userName, name, authorities }, index) => ({ uid: `${home.uid}-user-${index + 1}`, userName, name, authorities }));
    return homeRecord(home, home.hasNoOwner ? members.filter(({ authorities }) => authorities.includes('server')) : members);
  });
  return data;
}

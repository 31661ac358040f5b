import type { homeApiV5 } from '../../../app/cloud/operations';
import type { GroupRecord, GroupType, RhythmPoint, SceneRecord } from '../../../app/core/types/cloud';
import { newUid, Refusal, required } from './cloud';
import type { CloudHome } from './data';
import { drop, matching, type Handlers } from './router';

/** First ids for new groups. A room consists of three groups: one each for lights, curtains and sensors. */
const firstIds: Record<GroupType, number> = { lightGroupType: 1, curtainGroupType: 33, sensorGroupType: 65, groupGroupType: 160 };

const GROUP_VERSIONS = 256;

/** For a new room, the ids of its curtain and sensor groups must be free as well. */
function freeGroupId({ groups }: CloudHome, groupType: GroupType): number {
  const isTaken = (id: number) => groups.some(({ groupId }) => groupId === id);
  for (let id = firstIds[groupType]; ; id++) {
    const ids = groupType === 'lightGroupType' && id < 32 ? [id, id + 32, id + 64] : [id];
    if (!ids.some(isTaken)) return id;
  }
}

function freeSceneId({ scenes }: CloudHome): number {
  let id = 1;
  while (scenes.some(({ sceneId }) => sceneId === id)) id++;
  return id;
}

function addGroup(home: CloudHome, group: Partial<GroupRecord> & { groupType: GroupType }): GroupRecord {
  const groupId = group.groupId ?? freeGroupId(home, group.groupType);
  if (home.groups.some(known => known.groupId === groupId)) throw new Refusal('group exists');
  const created = { name: '', sort: 0, transitionTime: 0, rhythmEffective: false, quick: false, ...group, groupId, uid: newUid() };
  home.groups.push(created);
  return created;
}

const roomType = (roomId: number) => (roomId < 32 ? 'lightRoomType' : roomId < 64 ? 'curtainRoomType' : 'sensorRoomType');

const groupOf = (home: CloudHome, id: string | number): GroupRecord => required(home.groups.find(({ groupId }) => groupId === Number(id)), 'group');
const sceneOf = (home: CloudHome, id: string | number): SceneRecord => required(home.scenes.find(({ sceneId }) => sceneId === Number(id)), 'scene');

const ownPoint = (homes: CloudHome[], uid: string): { home: CloudHome; point: RhythmPoint } => {
  const home = required(homes.find(({ rhythms }) => rhythms.some(point => point.uid === uid)), 'rhythm');
  return { home, point: home.rhythms.find(point => point.uid === uid)! };
};

const version = (home: CloudHome, groupId: string | number) => ({ groupId: Number(groupId), ver: home.groupVersions[groupId] });

export const roomHandlers: Handlers<typeof homeApiV5> = {
  groupCreate({ home, input, notify }) {
    const group = addGroup(home, { ...input, groupType: required(input.groupType, 'group type') });
    notify('Group', 'create', home, { groupId: group.groupId });
    return group;
  },
  groupGroupCreate({ home, input, notify }) {
    const group = addGroup(home, { ...input, groupType: 'groupGroupType', roomType: roomType(input.parentGroupId ?? 0) });
    notify('Group', 'create', home, { groupId: group.groupId });
    return group;
  },
  groupUpdate({ home, values, input, notify }) {
    Object.assign(groupOf(home, values.groupId), input);
    notify('Group', 'update');
    return {};
  },
  groupGetByParam: ({ home, values }) => groupOf(home, values.groupId),
  groupList: ({ home, input: { homeUid: _, ...query } }) => ({ groups: matching(home.groups, query) }),
  groupDeleteByParam({ home, values, notify }) {
    const { groupId } = groupOf(home, values.groupId);
    drop(home.groups, group => group.groupId === groupId);
    drop(home.unitGroups, link => link.groupId === groupId);
    notify('Group', 'delete');
    return {};
  },

  groupVersionCreate({ home, values: { groupId }, input: { ver }, notify }) {
    home.groupVersions[groupId] = ver;
    notify('GroupVersion', 'create');
    return version(home, groupId);
  },
  groupVersionUpdate({ home, values: { groupId }, input: { ver }, notify }) {
    required(home.groupVersions[groupId], 'group version');
    home.groupVersions[groupId] = ver;
    notify('GroupVersion', 'update');
    return {};
  },
  groupVersionGetByParam({ home, values: { groupId } }) {
    required(home.groupVersions[groupId], 'group version');
    return version(home, groupId);
  },
  groupVersionList: ({ home }) => ({
    groupVersions: Array.from({ length: GROUP_VERSIONS }, (_, groupId) => version(home, groupId)).filter(({ ver }) => ver !== undefined),
  }),

  rhythmCreate({ home, input, notify }) {
    const point: RhythmPoint = { destType: 'unit', key: 0, level: 0, temp: 0, time: '', flag: false, ...input, uid: newUid() };
    home.rhythms.push(point);
    notify('Rhythm', 'create');
    return point;
  },
  rhythmUpdate({ homes, values, input, notify }) {
    const { home, point } = ownPoint(homes, values.uid);
    Object.assign(point, input);
    notify('Rhythm', 'update', home);
    return {};
  },
  rhythmList: ({ home, input: { homeUid: _, ...query } }) => ({ rhythms: matching(home.rhythms, query) }),
  rhythmDelete({ homes, values, notify }) {
    const { home } = ownPoint(homes, values.uid);
    drop(home.rhythms, ({ uid }) => uid === values.uid);
    notify('Rhythm', 'delete', home);
    return {};
  },

  sceneCreate({ home, input: { sceneId = freeSceneId(home) }, notify }) {
    if (home.scenes.some(known => known.sceneId === sceneId)) throw new Refusal('scene exists');
    const scene = { sceneId, name: '', icon: 0, sort: 0, quick: false, groupId: 0, items: [] };
    home.scenes.push(scene);
    notify('Scene', 'create');
    return scene;
  },
  sceneUpdate({ home, values, input, notify }) {
    Object.assign(sceneOf(home, values.sceneId), input);
    notify('Scene', 'update');
    return {};
  },
  sceneItemUpdate({ home, values, input: { items }, notify }) {
    sceneOf(home, values.sceneId).items = items;
    notify('Scene', 'update');
    return {};
  },
  sceneGetByParam: ({ home, values }) => sceneOf(home, values.sceneId),
  sceneList: ({ home, input: { homeUid: _, ...query } }) => ({ scenes: matching(home.scenes, query) }),
  sceneDeleteByParam({ home, values, notify }) {
    const { sceneId } = sceneOf(home, values.sceneId);
    drop(home.scenes, scene => scene.sceneId === sceneId);
    notify('Scene', 'delete');
    return {};
  },

  sortsUpdate({ home, input: { sorts }, notify }) {
    const kinds = { group: 'Group', unit: 'DeviceUnit', scene: 'Scene' };
    for (const item of sorts) {
      const record = item.resourceType === 'group' ? home.groups.find(({ groupId }) => groupId === item.groupId)
        : item.resourceType === 'scene' ? home.scenes.find(({ sceneId }) => sceneId === item.sceneId)
        : home.units.find(({ bdAddr, unit }) => bdAddr === item.bdAddr && unit === item.unit);
      if (record) record.sort = item.sort;
    }
    for (const resourceType of new Set(sorts.map(item => kinds[item.resourceType]))) notify(resourceType, 'update');
    return {};
  },

  advanceSceneDetailCreate({ home, input: { text }, notify }) {
    home.advanceSceneDetail = text;
    notify('AdvanceSceneDetail', 'update');
    return {};
  },
  advanceSceneDetailGetByParam: ({ home }) => ({ text: required(home.advanceSceneDetail, 'advance scene') }),
  advanceSceneSimpleCreate({ home, input: { text }, notify }) {
    home.advanceSceneSimple = text;
    notify('AdvanceSceneSimple', 'update');
    return {};
  },
  advanceSceneSimpleGetByParam: ({ home }) => ({ text: required(home.advanceSceneSimple, 'advance scene') }),
};

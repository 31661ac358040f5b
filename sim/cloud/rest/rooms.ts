import type { homeApiV5 } from '../../../app/cloud/operations';
import type { GroupRecord, GroupType, RhythmPoint, SceneRecord } from '../../../app/core/types/cloud';
import { found, newUid, Refusal } from './cloud';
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

const groupOf = (home: CloudHome, id: string | number): GroupRecord => found(home.groups.find(({ groupId }) => groupId === Number(id)), 'group');
const sceneOf = (home: CloudHome, id: string | number): SceneRecord => found(home.scenes.find(({ sceneId }) => sceneId === Number(id)), 'scene');

const ownPoint = (homes: CloudHome[], uid: string): { home: CloudHome; point: RhythmPoint } => {
  const home = found(homes.find(({ rhythms }) => rhythms.some(point => point.uid === uid)), 'rhythm');
  return { home, point: home.rhythms.find(point => point.uid === uid)! };
};

const version = (home: CloudHome, groupId: string | number) => ({ groupId: Number(groupId), ver: home.groupVersions[groupId] });

export const roomHandlers: Handlers<typeof homeApiV5> = {
  groupCreate({ home, sent, changed }) {
    const group = addGroup(home, { ...sent, groupType: found(sent.groupType, 'group type') });
    changed('Group', 'create', home, { groupId: group.groupId });
    return group;
  },
  groupGroupCreate({ home, sent, changed }) {
    const group = addGroup(home, { ...sent, groupType: 'groupGroupType', roomType: roomType(sent.parentGroupId ?? 0) });
    changed('Group', 'create', home, { groupId: group.groupId });
    return group;
  },
  groupUpdate({ home, values, sent, changed }) {
    Object.assign(groupOf(home, values.groupId), sent);
    changed('Group', 'update');
    return {};
  },
  groupGetByParam: ({ home, values }) => groupOf(home, values.groupId),
  groupList: ({ home, sent: { homeUid: _, ...query } }) => ({ groups: matching(home.groups, query) }),
  groupDeleteByParam({ home, values, changed }) {
    const { groupId } = groupOf(home, values.groupId);
    drop(home.groups, group => group.groupId === groupId);
    drop(home.unitGroups, link => link.groupId === groupId);
    changed('Group', 'delete');
    return {};
  },

  groupVersionCreate({ home, values: { groupId }, sent: { ver }, changed }) {
    home.groupVersions[groupId] = ver;
    changed('GroupVersion', 'create');
    return version(home, groupId);
  },
  groupVersionUpdate({ home, values: { groupId }, sent: { ver }, changed }) {
    found(home.groupVersions[groupId], 'group version');
    home.groupVersions[groupId] = ver;
    changed('GroupVersion', 'update');
    return {};
  },
  groupVersionGetByParam({ home, values: { groupId } }) {
    found(home.groupVersions[groupId], 'group version');
    return version(home, groupId);
  },
  groupVersionList: ({ home }) => ({
    groupVersions: Array.from({ length: GROUP_VERSIONS }, (_, groupId) => version(home, groupId)).filter(({ ver }) => ver !== undefined),
  }),

  rhythmCreate({ home, sent, changed }) {
    const point: RhythmPoint = { destType: 'unit', key: 0, level: 0, temp: 0, time: '', flag: false, ...sent, uid: newUid() };
    home.rhythms.push(point);
    changed('Rhythm', 'create');
    return point;
  },
  rhythmUpdate({ homes, values, sent, changed }) {
    const { home, point } = ownPoint(homes, values.uid);
    Object.assign(point, sent);
    changed('Rhythm', 'update', home);
    return {};
  },
  rhythmList: ({ home, sent: { homeUid: _, ...query } }) => ({ rhythms: matching(home.rhythms, query) }),
  rhythmDelete({ homes, values, changed }) {
    const { home } = ownPoint(homes, values.uid);
    drop(home.rhythms, ({ uid }) => uid === values.uid);
    changed('Rhythm', 'delete', home);
    return {};
  },

  sceneCreate({ home, sent: { sceneId = freeSceneId(home) }, changed }) {
    if (home.scenes.some(known => known.sceneId === sceneId)) throw new Refusal('scene exists');
    const scene = { sceneId, name: '', icon: 0, sort: 0, quick: false, groupId: 0, items: [] };
    home.scenes.push(scene);
    changed('Scene', 'create');
    return scene;
  },
  sceneUpdate({ home, values, sent, changed }) {
    Object.assign(sceneOf(home, values.sceneId), sent);
    changed('Scene', 'update');
    return {};
  },
  sceneItemUpdate({ home, values, sent: { items }, changed }) {
    sceneOf(home, values.sceneId).items = items;
    changed('Scene', 'update');
    return {};
  },
  sceneGetByParam: ({ home, values }) => sceneOf(home, values.sceneId),
  sceneList: ({ home, sent: { homeUid: _, ...query } }) => ({ scenes: matching(home.scenes, query) }),
  sceneDeleteByParam({ home, values, changed }) {
    const { sceneId } = sceneOf(home, values.sceneId);
    drop(home.scenes, scene => scene.sceneId === sceneId);
    changed('Scene', 'delete');
    return {};
  },

  sortsUpdate({ home, sent: { sorts }, changed }) {
    const kinds = { group: 'Group', unit: 'DeviceUnit', scene: 'Scene' };
    for (const item of sorts) {
      const record = item.resourceType === 'group' ? home.groups.find(({ groupId }) => groupId === item.groupId)
        : item.resourceType === 'scene' ? home.scenes.find(({ sceneId }) => sceneId === item.sceneId)
        : home.units.find(({ bdAddr, unit }) => bdAddr === item.bdAddr && unit === item.unit);
      if (record) record.sort = item.sort;
    }
    for (const resourceType of new Set(sorts.map(item => kinds[item.resourceType]))) changed(resourceType, 'update');
    return {};
  },

  advanceSceneDetailCreate({ home, sent: { text }, changed }) {
    home.advanceSceneDetail = text;
    changed('AdvanceSceneDetail', 'update');
    return {};
  },
  advanceSceneDetailGetByParam: ({ home }) => ({ text: found(home.advanceSceneDetail, 'advance scene') }),
  advanceSceneSimpleCreate({ home, sent: { text }, changed }) {
    home.advanceSceneSimple = text;
    changed('AdvanceSceneSimple', 'update');
    return {};
  },
  advanceSceneSimpleGetByParam: ({ home }) => ({ text: found(home.advanceSceneSimple, 'advance scene') }),
};

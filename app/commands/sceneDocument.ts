import { AdvanceSceneConstants } from '../cloud/AdvanceSceneConstants';
import { wholeList } from '../cloud/gatewayDocument';
import { MessageCatalog } from '../core/MessageCatalog';
import { list, maybe, number, numbers, record, text } from '../core/shape';
import type { AdvancedSceneAction, AdvancedSceneEntry, CastrelSystem, GatewayScenes, KeyRule, MusicSystem, SceneDocument, ScheduleEntry } from '../core/types/gateway';
import { btAddr2Str } from '../mesh/BleUtil/addresses';

/** The rules of the scene document. Each changes the document that it is given, for `gatewayScenes.change`. */

const {
  ADVANCE_ACTION_SCENE: SCENE, ADVANCE_ACTION_SCENE_AUTO: SCENE_AUTO, ADVANCE_ACTION_CASTREL_SCENE: CASTREL_SCENE,
  ADVANCE_ACTION_BRISELL_MUSIC_PLAY_SCENE: MUSIC_PLAY, ADVANCE_ACTION_BRISELL_MUSIC_LIST_SCENE: MUSIC_LIST,
  ADVANCE_SCENE_STATIC_ID_START: FIRST_SCENE, ADVANCE_MODEL_ID14: FUSION,
} = AdvanceSceneConstants;

/** Scenes from here on are fixed ones, or the gateway's own. */
const PLAIN_SCENES_END = 256;

const action = record<AdvancedSceneAction>({ time: number, type: text, target: text, action: text, parameter: numbers, transitionTime: number });
const ids = maybe(list(number));

export const sceneDocument = record<SceneDocument>({
  advancedScene: wholeList(record<AdvancedSceneEntry>({
    id: number, name: text, icon: number, roomId: number, actionLoopCounter: number, actionRoundEndTime: number,
    actions: maybe(list(action)), advancedScenes: ids, stop: ids, appMode: number, appTime: number, appTemperature: number,
  })),
  schedule: wholeList(record<ScheduleEntry>({ id: number, name: text, dateType: text, date: list(number), hour: number, minute: number, sceneID: number })),
  devices: wholeList(record<KeyRule>({ mac: text, key: number, func: text, sceneID: number })),
});

/** The document as the gateway sends it. */
export const sceneReply = record<{ result?: SceneDocument } & Pick<GatewayScenes, 'running' | 'castrel'>>({
  result: maybe(sceneDocument),
  running: maybe(list(record({ id: number }))),
  castrel: maybe(list(record<CastrelSystem>({ uuid: text, scenes: maybe(list(record({ id: number, name: text }))) }))),
});

// ids

/** Every id that exists or is still referred to: an old timer or key would start a new scene with such an id. */
export function takenSceneIds({ advancedScene, schedule, devices }: SceneDocument): Set<number> {
  const own = advancedScene.flatMap(({ id, advancedScenes, stop }) => [id, ...(advancedScenes ?? []), ...(stop ?? [])]);
  return new Set([...own, ...[...schedule, ...devices].map(({ sceneID }) => sceneID)].map(Number).filter(id => id >= FIRST_SCENE));
}

/** Returns the first free id after one that is taken, and adds it to `taken`. */
export function newSceneId(taken: Set<number>): number {
  const before = [...taken].sort((a, b) => a - b).find(id => !taken.has(id + 1)) ?? FIRST_SCENE - 1;
  taken.add(before + 1);
  return before + 1;
}

// wrappers

type Start = Pick<AdvancedSceneAction, 'type' | 'target' | 'action' | 'parameter'>;

/** A scene or music that is kept elsewhere, and how the gateway starts it. */
interface Source {
  name: string;
  start: Start;
}

type Kind = 'plain' | 'castrel' | 'music';

/** What an action starts; the same text for the same thing. */
function startedBy({ action, target, parameter: [id] }: Start): `${Kind} ${string}` | undefined {
  switch (action) {
    case SCENE:
    case SCENE_AUTO: return id < PLAIN_SCENES_END ? `plain ${id}` : undefined;
    case CASTREL_SCENE: return `castrel ${target} ${id}`;
    case MUSIC_PLAY:
    case MUSIC_LIST: return `music ${action} ${target} ${id}`;
    default: return undefined;
  }
}

const wrappedIn = ({ actions }: AdvancedSceneEntry) => actions?.length ? startedBy(actions[0]) : undefined;

/** Removes all other entries, and the times of timers that were among them. */
function keepOnly(document: SceneDocument, entries: AdvancedSceneEntry[]): void {
  const [before, now] = [document.advancedScene, entries].map(all => new Set(all.map(({ id }) => id)));
  document.advancedScene = entries;
  document.schedule = document.schedule.filter(({ id }) => now.has(id) || !before.has(id));
}

/** Gives the wrappers of one kind their sources' names and removes those without one, if all sources are known. Returns the sources that have no wrapper. */
function matchWrappers(document: SceneDocument, kind: Kind, sources: readonly Source[], areAll = true): Source[] {
  const known = new Map(sources.map(source => [startedBy(source.start), source]));
  const missing = new Set(known.values());
  keepOnly(document, document.advancedScene.filter(entry => {
    const started = wrappedIn(entry);
    if (!started?.startsWith(kind)) return true;
    const source = known.get(started);
    if (!source) return !areAll;
    entry.name = source.name;
    missing.delete(source);
    return true;
  }));
  return [...missing];
}

function wrap(document: SceneDocument, sources: readonly Source[], taken: Set<number>): void {
  for (const { name, start } of sources) {
    document.advancedScene.push({
      id: newSceneId(taken), name, icon: 0, actionLoopCounter: 0, actionRoundEndTime: 1000, actions: [{ time: 0, ...start, transitionTime: 0 }],
      advancedScenes: [], appMode: 0, appTime: 0, appTemperature: 0,
    });
  }
}

/** A pause, or what is left of one. */
export const isBlank = ({ actions, advancedScenes, stop }: AdvancedSceneEntry): boolean => ![actions, advancedScenes, stop].some(list => list?.length);

/**
 * Adds wrappers, so that the gateway can start each of the home's scenes, and each Castrel scene that it has reported.
 * `areAll`: removes wrappers for any other scene.
 */
export function matchScenes(document: GatewayScenes, scenes: readonly { sceneId: number; name: string }[], action = SCENE, areAll = true): GatewayScenes {
  const plain = scenes.filter(({ sceneId }) => sceneId >= 0 && sceneId < PLAIN_SCENES_END);
  const missing = matchWrappers(document, 'plain', plain.map(({ sceneId, name }) => ({ name, start: { type: 'all', target: 'all', action, parameter: [sceneId] } })), areAll);
  const members = new Set(document.advancedScene.flatMap(({ advancedScenes }) => advancedScenes ?? []));
  document.advancedScene = document.advancedScene.filter(entry => !isBlank(entry) || members.has(entry.id));
  const taken = takenSceneIds(document);
  wrap(document, missing, taken);
  if (document.castrel) {
    const partners = document.castrel.flatMap(({ uuid, scenes: own }) => (own ?? []).map(({ id, name }): Source => (
      { name, start: { type: '', target: uuid, action: CASTREL_SCENE, parameter: [id] } }
    )));
    wrap(document, matchWrappers(document, 'castrel', partners), taken);
  }
  return document;
}

/** Removes everything that starts this plain scene, timers included, as its number may be assigned again. */
export function removeStarts(document: GatewayScenes, sceneId: number): GatewayScenes | undefined {
  const others = document.advancedScene.filter(entry => wrappedIn(entry) !== `plain ${sceneId}`);
  if (others.length === document.advancedScene.length) return undefined;
  keepOnly(document, others);
  return document;
}

/**
 * Removes these groups from all timers and dynamic scenes, as their numbers may be assigned again. Dynamic scenes of a deleted room
 * then belong to the whole home, as lists only show the scenes of existing rooms.
 */
export function removeGroups(document: GatewayScenes, groupIds: readonly number[]): GatewayScenes | undefined {
  const isTheirs = ({ type, target }: AdvancedSceneAction) => type === 'group' && groupIds.includes(Number(target));
  const concerned = document.advancedScene.filter(({ actions, roomId = 0 }) => groupIds.includes(roomId) || actions?.some(isTheirs));
  for (const entry of concerned) {
    entry.actions = entry.actions?.filter(action => !isTheirs(action));
    if (groupIds.includes(entry.roomId ?? 0)) entry.roomId = 0;
  }
  return concerned.length ? document : undefined;
}

/** What the gateway can start on the music systems. */
function musicSources(systems: readonly MusicSystem[]): Source[] {
  const { t } = MessageCatalog;
  return systems.flatMap(({ uuid, name, playList }) => {
    const start = (action: string, id: number): Start => ({ type: 'all', target: uuid, action, parameter: [id] });
    return [
      { name: `${name}(${t('play')})`, start: start(MUSIC_PLAY, 1) },
      { name: `${name}(${t('pause')})`, start: start(MUSIC_PLAY, 0) },
      ...(playList ?? []).map(list => ({ name: list.name, start: start(MUSIC_LIST, list.id) })),
    ];
  });
}

export function matchMusic(document: GatewayScenes, systems: readonly MusicSystem[]): GatewayScenes {
  const missing = matchWrappers(document, 'music', musicSources(systems));
  wrap(document, missing, takenSceneIds(document));
  return document;
}

// keys, scenes and timers

/** Sets which scene of the gateway a key starts, if any. The gateway doesn't deal with plain scenes. */
export function setKeyRule(document: GatewayScenes, btAddr: string, key: number, sceneID: number, func: KeyRule['func'] = 'toggle'): GatewayScenes {
  const mac = btAddr2Str(btAddr)!;
  document.devices = document.devices.filter(rule => rule.mac !== mac || rule.key !== key);
  if (sceneID >= FIRST_SCENE) document.devices.push({ mac, key, func, sceneID });
  return document;
}

/** Removes a device that has left the home from all keys, timers and dynamic scenes, so that they don't affect it if it is added again. */
export function removeDevice(document: GatewayScenes, btAddr: string): GatewayScenes {
  const mac = btAddr2Str(btAddr)!;
  document.devices = document.devices.filter(rule => rule.mac !== mac);
  for (const entry of document.advancedScene) if (entry.actions) entry.actions = entry.actions.filter(({ target }) => !target.startsWith(mac));
  return document;
}

/** Removes a scene of the gateway, with the keys and timers that start it. */
export function removeScene(document: GatewayScenes, sceneId: number): GatewayScenes {
  for (const { id, sceneID } of document.schedule) if (sceneID === sceneId) removeTimer(document, id);
  document.advancedScene = document.advancedScene.filter(({ id }) => id !== sceneId);
  document.devices = document.devices.filter(({ sceneID }) => sceneID !== sceneId);
  return document;
}

/** Replaces the entry with the same id, or appends the new one. */
const put = <Entry extends { id: number }>(entries: readonly Entry[], entry: Entry): Entry[] =>
  entries.some(({ id }) => id === entry.id) ? entries.map(other => (other.id === entry.id ? entry : other)) : [...entries, entry];

/** Stores a timer and, under the same id, what it does: it starts the scene with this number, or runs these actions all at once. */
export function putTimer(document: GatewayScenes, timer: Omit<ScheduleEntry, 'sceneID'>, does: number | AdvancedSceneAction[]): GatewayScenes {
  const { id, name } = timer;
  const isScene = typeof does === 'number';
  const actions = isScene ? [{ time: 0, type: 'all', target: String(does), action: SCENE_AUTO, parameter: [does], transitionTime: 0 }] : does;
  document.advancedScene = put(document.advancedScene, { id, name, actionLoopCounter: 0, actionRoundEndTime: 5000, actions });
  document.schedule = put(document.schedule, { ...timer, sceneID: isScene && does >= PLAIN_SCENES_END ? does : id });
  return document;
}

/** Weekdays: none for a timer that runs once, undefined for one that never runs. */
export const daysOf = ({ dateType, date }: ScheduleEntry): readonly number[] | undefined => (dateType === 'once' ? [] : date.length ? date : undefined);

/** Reads a timer as `putTimer` has stored it. */
export function timerIn({ schedule, advancedScene }: SceneDocument, timerId: number) {
  const entry = schedule.find(({ id }) => id === timerId);
  const actions = advancedScene.find(({ id }) => id === timerId)?.actions;
  if (!entry || !actions) return undefined;
  const { name, hour, minute, sceneID } = entry;
  return { name, time: { days: daysOf(entry), hour, minute }, does: sceneID === timerId ? actions : sceneID };
}

/** The first id that no timer has. */
export function newTimerId({ schedule }: Pick<SceneDocument, 'schedule'>): number {
  const taken = new Set(schedule.map(({ id }) => id));
  let id = 0;
  while (taken.has(id)) id++;
  return id;
}

export function removeTimer(document: GatewayScenes, timerId: number): GatewayScenes {
  document.advancedScene = document.advancedScene.filter(({ id }) => id !== timerId);
  document.schedule = document.schedule.filter(({ id }) => id !== timerId);
  return document;
}

const named = ({ id, name, icon, roomId = 0 }: AdvancedSceneEntry) => ({ sceneId: id, name, icon, roomId });

/** The dynamic and fusion scenes, as lists name them. */
export const sceneNames = ({ advancedScene }: SceneDocument) =>
  advancedScene.filter(entry => entry.id >= FIRST_SCENE && !wrappedIn(entry) && !isBlank(entry)).map(named);

/** The fusion scenes alone. */
export const fusionNames = ({ advancedScene }: SceneDocument) =>
  advancedScene.filter(({ id, appMode }) => id >= FIRST_SCENE && appMode === FUSION).map(named);

/** Scenes of another maker's system, or music. They belong to the whole home. */
export const wrapperNames = ({ advancedScene }: SceneDocument, kind: 'castrel' | 'music') =>
  advancedScene.filter(entry => entry.id >= FIRST_SCENE && wrappedIn(entry)?.startsWith(kind)).map(entry => ({ ...named(entry), roomId: 0 }));

/** The home's own scenes in the gateway's document. `plainId` is the number by which the devices know them. */
export const startedScenes = ({ advancedScene }: SceneDocument) =>
  advancedScene.filter(entry => entry.id >= FIRST_SCENE && wrappedIn(entry)?.startsWith('plain')).map(entry => ({ ...named(entry), plainId: entry.actions![0].parameter[0] }));

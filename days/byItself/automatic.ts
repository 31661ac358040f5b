import type { SceneItem } from '../../app/core/types/cloud';
import type { AdvancedSceneAction } from '../../app/core/types/gateway';
import { airItemTypes } from '../../app/mesh/frames/airPanels';
import type { Device } from '../../sim/mesh/Device';
import { changeClimate } from '../../sim/mesh/kinds/airPanel';
import { pause } from '../clock';
import type { Day } from '../Day';
import type { Person } from '../Person';
import { gatewayOf, meshOf, recordOf } from './home';

/** One thing that happens by itself, as a page says it. */
export interface Deed {
  /** What, and when. */
  how: object;
  /** To which units, groups, rooms and scenes, by their ids. */
  whom: readonly string[];
}

/** A key, a sensor or whatever else acts by itself. */
export interface Automatic {
  name: string;
  /** It runs on a battery. While it sleeps nobody can tell it that a number belongs to another group or scene by now: that takes until it has been awake for a while. */
  sleeps?: boolean;
  /** What its page shows. */
  look(who: Person, day: Day): Promise<readonly Deed[]>;
  /** Has it act, and answers what contradicts its page. */
  act(deeds: readonly Deed[], who: Person, day: Day): Promise<readonly string[]>;
}

interface Choice {
  automatic: Automatic;
  deeds: readonly Deed[];
  /** It was refused, with a message, and may hold all the same. */
  isUnsure?: boolean;
  /** By their ids: a number may be given out again. */
  names: ReadonlyMap<string, string | undefined>;
}

export const sceneId = (id: number | string) => `scene ${id}`;

/** Below are the numbers of timers, and of the scenes that the lamps keep. */
const FIRST_OF_GATEWAY = 10_000;
const ofGateway = (day: Day, id: number) => gatewayOf(day).services.scenes.document.advancedScene.find(scene => scene.id >= FIRST_OF_GATEWAY && scene.id === id);

/** Undefined once it is gone. */
function nameOf(day: Day, id: string): string | undefined {
  const { units, groups, scenes } = recordOf(day);
  const [first, second] = id.split(' ');
  if (first === 'scene') return (scenes.find(scene => Number(scene.sceneId) === Number(second)) ?? ofGateway(day, Number(second)))?.name;
  if (first.includes(':')) return units.find(({ bdAddr, unit }) => bdAddr === first && Number(unit) === Number(second))?.name;
  return groups.find(({ groupId }) => Number(groupId) === Number(first))?.name;
}

const chosen = new WeakMap<Day, Map<string, Choice>>();
export const chosenOn = (day: Day): Map<string, Choice> => chosen.get(day) ?? chosen.set(day, new Map()).get(day)!;

const tell = (day: Day, deeds: readonly Deed[]) => deeds.map(({ how, whom }) => [JSON.stringify(how), ...whom.map(id => `${nameOf(day, id) ?? 'gone'} (${id})`)].join(' ')).join(' and ');

/** Somebody has chosen this, and read that it was successful. */
export function remember(day: Day, automatic: Automatic, deeds: readonly Deed[]): string {
  chosenOn(day).set(automatic.name, { automatic, deeds, names: new Map(deeds.flatMap(({ whom }) => whom).map(id => [id, nameOf(day, id)])) });
  return `${automatic.name}: ${tell(day, deeds)}`;
}

/** Somebody has tried to change it, and did not read that it was successful. */
export function doubt(day: Day, automatic: Automatic): void {
  chosenOn(day).set(automatic.name, { automatic, deeds: [], names: new Map(), isUnsure: true });
}

/** What of it is still there. */
const leftOf = (day: Day, { deeds, names }: Choice): Deed[] => {
  const isThere = (id: string) => names.get(id) !== undefined && nameOf(day, id) === names.get(id);
  return deeds.map(({ how, whom }) => ({ how, whom: whom.filter(isThere) }));
};

const isSame = (one: Deed, other: Deed) => String([...one.whom].sort()) === String([...other.whom].sort()) && (!one.whom.length || JSON.stringify(one.how) === JSON.stringify(other.how));

/** What contradicts that a page shows what was chosen on it, less what is gone. */
export async function compare(who: Person, day: Day, choice: Choice): Promise<string[]> {
  const { automatic: { sleeps }, names, isUnsure } = choice;
  if (isUnsure) return [];
  const isOthers = (id: string) => names.get(id) !== nameOf(day, id);
  // What somebody else has deleted while it was being chosen may stand there.
  const isSure = (id: string) => !names.has(id) || (names.get(id) !== undefined && !(sleeps && isOthers(id)));
  const shown = (await choice.automatic.look(who, day)).map(({ how, whom }) => ({ how, whom: whom.filter(isSure) }));
  const left = leftOf(day, choice);
  return left.every((deed, i) => isSame(deed, shown[i])) ? [] : [`${who.name}: ${choice.automatic.name} shows ${tell(day, shown)}, and not ${tell(day, left)}`];
}

// what happens

/** What can be on or off: a lamp, a load, a curtain, or one of the three systems behind an air panel. */
interface Driven {
  id: string;
  level: number;
}

const air = [airItemTypes.TYPE_AC_ONOFF, airItemTypes.TYPE_FH_ONOFF, airItemTypes.TYPE_FA_ONOFF];

function drivenBy(device: Device): Driven[] {
  const { btAddr, state: { kind, settings }, behaviour, units } = device;
  if (kind === 'HVAC') {
    return air.map((type, index) => ({
      id: `${btAddr} ${index}`,
      get level() {
        return (settings.climate as Record<number, number> | undefined)?.[type] ? FULL : 0;
      },
      set level(level) {
        changeClimate(device, { type, value: Number(level > 0) });
      },
    }));
  }
  if (!['light', 'curtain', 'switch'].includes(kind) || !behaviour.units?.onoffSet) return [];
  return units.map(({ index, state }) => ({
    id: `${btAddr} ${index}`,
    get level() {
      return state.level;
    },
    set level(level) {
      Object.assign(state, { level, restoreLevel: FULL, shownScene: -1 });
    },
  }));
}

const drivenOn = (day: Day) => meshOf(day).online.flatMap(drivenBy);

/** A curtain needs three seconds for its way. */
const LONGEST_MS = 5000;
export const FULL = 65535;

/** Those that stand otherwise afterwards, when all stood at this level before. */
export async function changedBy(day: Day, level: number, happens: () => void): Promise<string[]> {
  const driven = drivenOn(day);
  const { scenes } = gatewayOf(day).services;
  // Else a key ends what something else has begun.
  for (const { id } of scenes.document.advancedScene) scenes.control(id, false);
  // The gateway has a light of its own: a toggle counts it, too.
  for (const { state } of meshOf(day).online.flatMap(({ units }) => units)) state.level = level;
  for (const one of driven) one.level = level;
  happens();
  await pause(LONGEST_MS);
  return driven.filter(one => one.level !== level).map(({ id }) => id);
}

/** Of what the gateway does. Its partners' scenes light nothing here. */
function targetOf({ type, target, action, parameter }: AdvancedSceneAction): string[] {
  if (type === 'group') return [`${target} 0`];
  if (type === 'single') return [`${target.slice(0, 12).match(/../g)!.join(':')} ${Math.log2(Number(target.slice(12)))}`];
  return action.startsWith('scene') ? [sceneId(parameter[0])] : [];
}

/** Curtains are sent to 0, and of air panels only their mode is kept: here it is never "off". */
const isGoingOn = ({ onOff, appearanceType, level }: SceneItem) => appearanceType === 'HVAC' || (onOff && (appearanceType !== 'curtain' || level > 0));

/** The lamps, loads and curtains behind the ids, as the home's records say. */
export function unitsOf(day: Day, whom: readonly string[]): string[] {
  const { units, unitGroups, scenes } = recordOf(day);
  const isShown = (id: string) => units.some(({ bdAddr, unit, appearanceType }) => `${bdAddr} ${unit}` === id && ['light', 'curtain'].includes(appearanceType));
  const membersOf = (groupId: number) => unitGroups.filter(one => Number(one.groupId) === groupId).map(({ bdAddr, unit }) => `${bdAddr} ${unit}`).filter(isShown);
  return whom.flatMap(id => {
    const [first, second] = id.split(' ');
    if (first !== 'scene') return first.includes(':') ? [`${first} ${second}`] : membersOf(Number(first));
    const actions = ofGateway(day, Number(second))?.actions;
    if (actions) return unitsOf(day, actions.flatMap(targetOf));
    const items = scenes.find(scene => Number(scene.sceneId) === Number(second))?.items ?? [];
    return items.filter(isGoingOn).flatMap(({ destType, groupId, bdAddr, unit }) => (destType === 'group' ? membersOf(Number(groupId)) : [`${bdAddr} ${unit}`]));
  });
}

/** What contradicts that these were changed and no others. */
export function differences(day: Day, changed: readonly string[], wanted: readonly string[]): string[] {
  const there = new Set(drivenOn(day).map(({ id }) => id));
  const name = (id: string) => `${nameOf(day, id)} (${id})`;
  return [
    ...[...new Set(wanted)].filter(id => there.has(id) && !changed.includes(id)).map(id => `${name(id)} is left out`),
    ...changed.filter(id => !wanted.includes(id)).map(id => `${name(id)} is changed`),
  ];
}

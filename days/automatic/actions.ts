import type { SceneItem } from '../../app/core/types/cloud';
import type { AdvancedSceneAction } from '../../app/core/types/gateway';
import { airItemTypes } from '../../app/mesh/frames/airPanels';
import type { Device } from '../../sim/mesh/Device';
import { changeClimate } from '../../sim/mesh/kinds/airPanel';
import { pause } from '../clock';
import type { Day } from '../Day';
import type { Person } from '../Person';
import { gatewayOf, meshOf, recordOf } from './home';

/** An automatic action, as a page shows it. */
export interface AutomaticAction {
  /** What happens, and when. */
  how: object;
  /** Ids of the units, groups, rooms and scenes that it controls. */
  whom: readonly string[];
}

/** A key, a sensor, a timer or anything else that controls devices automatically. */
export interface Automatic {
  name: string;
  /** A battery device. Until it has been awake for a while, it doesn't know that an id now belongs to another group or scene. */
  sleeps?: boolean;
  /** What its page shows. */
  look(who: Person, day: Day): Promise<readonly AutomaticAction[]>;
  /** Triggers it, and returns the differences from what its page shows. */
  act(deeds: readonly AutomaticAction[], who: Person, day: Day): Promise<readonly string[]>;
}

interface Choice {
  automatic: Automatic;
  deeds: readonly AutomaticAction[];
  /** The app showed an error, but the device may still have accepted the choice. */
  isUnsure?: boolean;
  /** Names of the targets at the time of the choice, by id, as an id may be reused. */
  names: ReadonlyMap<string, string | undefined>;
}

export const sceneId = (id: number | string) => `scene ${id}`;

/** Below are the numbers of timers, and of the scenes that the lamps keep. */
const FIRST_OF_GATEWAY = 10_000;
const ofGateway = (day: Day, id: number) => gatewayOf(day).services.scenes.document.advancedScene.find(scene => scene.id >= FIRST_OF_GATEWAY && scene.id === id);

/** Undefined if it was deleted. */
function nameOf(day: Day, id: string): string | undefined {
  const { units, groups, scenes } = recordOf(day);
  const [first, second] = id.split(' ');
  if (first === 'scene') return (scenes.find(scene => Number(scene.sceneId) === Number(second)) ?? ofGateway(day, Number(second)))?.name;
  if (first.includes(':')) return units.find(({ bdAddr, unit }) => bdAddr === first && Number(unit) === Number(second))?.name;
  return groups.find(({ groupId }) => Number(groupId) === Number(first))?.name;
}

const chosen = new WeakMap<Day, Map<string, Choice>>();
export const chosenOn = (day: Day): Map<string, Choice> => chosen.get(day) ?? chosen.set(day, new Map()).get(day)!;

const tell = (day: Day, deeds: readonly AutomaticAction[]) => deeds.map(({ how, whom }) => [JSON.stringify(how), ...whom.map(id => `${nameOf(day, id) ?? 'gone'} (${id})`)].join(' ')).join(' and ');

/** Remembers a choice that the app has reported as successful. */
export function recordChoice(day: Day, automatic: Automatic, deeds: readonly AutomaticAction[]): string {
  chosenOn(day).set(automatic.name, { automatic, deeds, names: new Map(deeds.flatMap(({ whom }) => whom).map(id => [id, nameOf(day, id)])) });
  return `${automatic.name}: ${tell(day, deeds)}`;
}

/** Remembers that a change wasn't reported as successful, so that its result is unknown. */
export function markUnsure(day: Day, automatic: Automatic): void {
  chosenOn(day).set(automatic.name, { automatic, deeds: [], names: new Map(), isUnsure: true });
}

/** The choice without targets that were deleted. */
const leftOf = (day: Day, { deeds, names }: Choice): AutomaticAction[] => {
  const isThere = (id: string) => names.get(id) !== undefined && nameOf(day, id) === names.get(id);
  return deeds.map(({ how, whom }) => ({ how, whom: whom.filter(isThere) }));
};

const isSame = (one: AutomaticAction, other: AutomaticAction) => String([...one.whom].sort()) === String([...other.whom].sort()) && (!one.whom.length || JSON.stringify(one.how) === JSON.stringify(other.how));

/** Returns the differences between what a page shows and what was chosen on it, without deleted targets. */
export async function compare(who: Person, day: Day, choice: Choice): Promise<string[]> {
  const { automatic: { sleeps }, names, isUnsure } = choice;
  if (isUnsure) return [];
  const isOthers = (id: string) => names.get(id) !== nameOf(day, id);
  // The page may still show a target that another user deleted while it was being chosen.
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

/** A curtain needs three seconds to open or close. */
const LONGEST_MS = 5000;
export const FULL = 65535;

/** Sets all of them to `level`, calls `happens`, and returns the ids of those that have changed. */
export async function changedBy(day: Day, level: number, happens: () => void): Promise<string[]> {
  const driven = drivenOn(day);
  const { scenes } = gatewayOf(day).services;
  // Otherwise a key might end a scene that something else has started.
  for (const { id } of scenes.document.advancedScene) scenes.control(id, false);
  // Includes the gateway, which has its own light: a toggle takes it into account, too.
  for (const { state } of meshOf(day).online.flatMap(({ units }) => units)) state.level = level;
  for (const one of driven) one.level = level;
  happens();
  await pause(LONGEST_MS);
  return driven.filter(one => one.level !== level).map(({ id }) => id);
}

/** Returns the targets of a gateway's action. Scenes of partner systems switch no lamps here. */
function targetOf({ type, target, action, parameter }: AdvancedSceneAction): string[] {
  if (type === 'group') return [`${target} 0`];
  if (type === 'single') return [`${target.slice(0, 12).match(/../g)!.join(':')} ${Math.log2(Number(target.slice(12)))}`];
  return action.startsWith('scene') ? [sceneId(parameter[0])] : [];
}

/** Whether the item switches something on. A curtain is off at level 0. An air panel only stores its mode, which is never "off" here. */
const switchesOn = ({ onOff, appearanceType, level }: SceneItem) => appearanceType === 'HVAC' || (onOff && (appearanceType !== 'curtain' || level > 0));

/** Returns the lamps, loads and curtains to which the ids refer, according to the home's records. */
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
    return items.filter(switchesOn).flatMap(({ destType, groupId, bdAddr, unit }) => (destType === 'group' ? membersOf(Number(groupId)) : [`${bdAddr} ${unit}`]));
  });
}

/** Returns which of the wanted units haven't changed, and which others have. */
export function differences(day: Day, changed: readonly string[], wanted: readonly string[]): string[] {
  const there = new Set(drivenOn(day).map(({ id }) => id));
  const name = (id: string) => `${nameOf(day, id)} (${id})`;
  return [
    ...[...new Set(wanted)].filter(id => there.has(id) && !changed.includes(id)).map(id => `${name(id)} is left out`),
    ...changed.filter(id => !wanted.includes(id)).map(id => `${name(id)} is changed`),
  ];
}

import type { AdvancedSceneAction } from '../../app/core/types/gateway';
import type { Unit } from '../../sim/mesh/Unit';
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
  /** What its page shows. */
  look(who: Person, day: Day): Promise<readonly Deed[]>;
  /** Has it act, and answers what contradicts its page. */
  act(deeds: readonly Deed[], who: Person, day: Day): Promise<readonly string[]>;
}

interface Choice {
  automatic: Automatic;
  deeds: readonly Deed[];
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

/** What of it is still there. */
const leftOf = (day: Day, { deeds, names }: Choice): Deed[] => {
  const isThere = (id: string) => names.get(id) !== undefined && nameOf(day, id) === names.get(id);
  return deeds.map(({ how, whom }) => ({ how, whom: whom.filter(isThere) }));
};

const isSame = (one: Deed, other: Deed) => String([...one.whom].sort()) === String([...other.whom].sort()) && (!one.whom.length || JSON.stringify(one.how) === JSON.stringify(other.how));

/** What contradicts that a page shows what was chosen on it, less what is gone. */
export async function compare(who: Person, day: Day, choice: Choice): Promise<string[]> {
  const shown = await choice.automatic.look(who, day);
  const left = leftOf(day, choice);
  return left.every((deed, i) => isSame(deed, shown[i])) ? [] : [`${who.name}: ${choice.automatic.name} shows ${tell(day, shown)}, and not ${tell(day, left)}`];
}

// what happens

const idOf = ({ device: { btAddr }, index }: Unit) => `${btAddr} ${index}`;
const isDriven = ({ device: { state, behaviour } }: Unit) => ['light', 'curtain', 'switch'].includes(state.kind) && !!behaviour.units?.onoffSet;
const drivenOn = (day: Day) => meshOf(day).online.flatMap(({ units }) => units).filter(isDriven);

/** A curtain needs three seconds for its way. */
const LONGEST_MS = 5000;
export const FULL = 65535;

/** The units that stand otherwise afterwards, when all stood at this level before. */
export async function changedBy(day: Day, level: number, happens: () => void): Promise<string[]> {
  const units = drivenOn(day);
  for (const { state } of units) Object.assign(state, { level, restoreLevel: FULL, shownScene: -1 });
  happens();
  await pause(LONGEST_MS);
  return units.filter(({ state }) => state.level !== level).map(idOf);
}

/** Of what the gateway does. Its partners' scenes light nothing here. */
function targetOf({ type, target, action, parameter }: AdvancedSceneAction): string[] {
  if (type === 'group') return [`${target} 0`];
  if (type === 'single') return [`${target.slice(0, 12).match(/../g)!.join(':')} ${Math.log2(Number(target.slice(12)))}`];
  return action.startsWith('scene') ? [sceneId(parameter[0])] : [];
}

/** The lamps, loads and curtains behind the ids, as the home's records say. */
export function unitsOf(day: Day, whom: readonly string[]): string[] {
  const { units, unitGroups, scenes } = recordOf(day);
  const isShown = (id: string) => units.some(({ bdAddr, unit, appearanceType }) => `${bdAddr} ${unit}` === id && ['light', 'curtain'].includes(appearanceType));
  const membersOf = (groupId: number) => unitGroups.filter(one => Number(one.groupId) === groupId).map(({ bdAddr, unit }) => `${bdAddr} ${unit}`).filter(isShown);
  return whom.flatMap(id => {
    const [first, second] = id.split(' ');
    if (first !== 'scene') return first.includes(':') ? [id] : membersOf(Number(first));
    const actions = ofGateway(day, Number(second))?.actions;
    if (actions) return unitsOf(day, actions.flatMap(targetOf));
    const items = scenes.find(scene => Number(scene.sceneId) === Number(second))?.items ?? [];
    return items.filter(({ onOff }) => onOff).flatMap(({ destType, groupId, bdAddr, unit }) => (destType === 'group' ? membersOf(Number(groupId)) : [`${bdAddr} ${unit}`]));
  });
}

/** What contradicts that these were changed and no others. */
export function differences(day: Day, changed: readonly string[], wanted: readonly string[]): string[] {
  const there = new Set(drivenOn(day).map(idOf));
  const name = (id: string) => `${nameOf(day, id)} (${id})`;
  return [
    ...[...new Set(wanted)].filter(id => there.has(id) && !changed.includes(id)).map(id => `${name(id)} is left out`),
    ...changed.filter(id => !wanted.includes(id)).map(id => `${name(id)} is changed`),
  ];
}

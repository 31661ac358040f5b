/** What sets one kind of device apart from the others. What only one place asks, that place keeps. */
interface Traits {
  /** On which tab its tiles stand, and in which of a room's three lists. */
  tab?: 'light' | 'curtain' | 'sensor';
  /** A person switches it, and so do scenes, timers, keys, sensors, user groups and "Full control". */
  isControlled?: boolean;
  isGateway?: boolean;
}

/** By `apperanceType`. For a new kind begin here: the compiler then asks for its tile and its picture. */
const kinds = {
  light: { tab: 'light', isControlled: true },
  curtain: { tab: 'curtain', isControlled: true },
  switch: { tab: 'light' },
  sensor: { tab: 'sensor' },
  HVAC: {},
  gateway: { isGateway: true },
  gatewayPaldrix: { isGateway: true },
  module485: {},
} as const satisfies Record<string, Traits>;

export type KnownKind = keyof typeof kinds;

/** Records may name none, or one that only a newer app knows. It keeps its name in them, and has no traits. */
export type DeviceKind = KnownKind | '' | (string & { readonly isUnknown: true });

/** Those with tiles. */
export type TileKind = { [Kind in KnownKind]: (typeof kinds)[Kind] extends { tab: string } ? Kind : never }[KnownKind];

const known = new Map<string, Traits>(Object.entries(kinds));
const unknown: Traits = {};

export const traitsOf = (kind: string): Traits => known.get(kind) ?? unknown;

export const hasTile = (kind: string): kind is TileKind => traitsOf(kind).tab !== undefined;

/** Among which others it is chosen. What can be controlled stands with all of its tab. */
export function chosenAmong(kind: string): string {
  const { tab = kind, isControlled } = traitsOf(kind);
  return isControlled ? tab : kind;
}

const names = Object.keys(kinds) as KnownKind[];
export const tileKinds = names.filter(hasTile);
export const controlledKinds = names.filter(kind => traitsOf(kind).isControlled);
export const kindsOn = (tab: Traits['tab']) => names.filter(kind => traitsOf(kind).tab === tab);

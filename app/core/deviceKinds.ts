import { appearances } from './appearances';
import type { MessageKey } from './MessageCatalog';

export type Tab = 'light' | 'curtain' | 'sensor';

/** Properties by which the kinds of devices differ. Those that only one place needs are kept there. */
interface Traits {
  /** The tab that shows its tiles and adds new devices. Also decides which of a room's three lists it belongs to. */
  tab?: Tab;
  /** The number of its products in scans and in the catalogue. */
  appearance?: number;
  /** For a device that has no name yet. */
  name?: MessageKey;
  /** Can be switched by users, scenes, timers, keys, sensors, user groups and "Full control". */
  isControlled?: boolean;
  isGateway?: boolean;
}

/** By `apperanceType`. For a new kind begin here: the compiler then asks for its tile and its pictures. */
const kinds = {
  light: { tab: 'light', appearance: appearances.APPEARANCE_GENERIC_LIGHT_SOURCE, name: 'bottom2', isControlled: true },
  curtain: { tab: 'curtain', appearance: appearances.APPEARANCE_MOTORIZED_CURTAINS, name: 'bottom3', isControlled: true },
  switch: { tab: 'light', appearance: appearances.APPEARANCE_MOTORIZED_SWITCH, name: 'on_off' },
  sensor: { tab: 'sensor', appearance: appearances.APPEARANCE_GENERIC_SENSOR, name: 'bottom4' },
  HVAC: {},
  gateway: { isGateway: true },
  gatewayPaldrix: { isGateway: true },
  module485: {},
} as const satisfies Record<string, Traits & ({ tab?: undefined } | Required<Pick<Traits, 'tab' | 'appearance' | 'name'>>)>;

export type KnownKind = keyof typeof kinds;

/** Records may have an empty kind, or one that only newer app versions know. Such a kind is kept as it is, and has no traits. */
export type DeviceKind = KnownKind | '' | (string & { readonly isUnknown: true });

type KindWith<Row> = { [Kind in KnownKind]: (typeof kinds)[Kind] extends Row ? Kind : never }[KnownKind];

export type TileKind = KindWith<{ tab: Tab }>;
export type ControlledKind = KindWith<{ isControlled: true }>;

const known = new Map<string, Traits>(Object.entries(kinds));
const unknown: Traits = {};

export const traitsOf = (kind: string): Traits => known.get(kind) ?? unknown;

export const hasTile = (kind: string): kind is TileKind => traitsOf(kind).tab !== undefined;
export const isControlled = (kind: string): kind is ControlledKind => !!traitsOf(kind).isControlled;

/** The kind under which pickers offer it: devices that can be controlled with all others of their tab, the rest by themselves. */
export function choiceKindOf(kind: string): string {
  const { tab = kind, isControlled } = traitsOf(kind);
  return isControlled ? tab : kind;
}

const names = Object.keys(kinds) as KnownKind[];
export const tileKinds = names.filter(hasTile);
export const controlledKinds = names.filter(isControlled);
export const kindsOn = (tab: Tab) => names.filter(kind => traitsOf(kind).tab === tab);

/** Undefined for a product that no tab shows. */
export function kindOfProduct(appearance: number): TileKind | undefined {
  return tileKinds.find(kind => kinds[kind].appearance === appearance);
}

export function tabOfProduct(appearance: number): Tab | undefined {
  return traitsOf(kindOfProduct(appearance) ?? '').tab;
}

export function nameOfKind(kind: TileKind): MessageKey {
  return kinds[kind].name;
}

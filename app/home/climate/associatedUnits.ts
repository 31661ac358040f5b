import { hasManyIraccSystems } from '../../cloud/AirSystemConsts';
import { ALL_INDOOR_UNITS } from '../../commands/AirUtil';
import { bindingMac, climateGateway, isBindingOf } from '../../commands/climateGateway';
import { hasGateway, sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { AirUnit } from '../../core/types/air';
import type { DeviceUnit } from '../../core/types/cloud';
import { ask, write } from '../../mesh/control/ask';
import { BOUND_TO_UNIT, panelBindings } from '../../mesh/frames/airPanels';
import { indoorUnitNames } from './panelUnits';

/** What an air panel drives beside its own air conditioner. */
export type AssociatedUnit = Pick<AirUnit, 'id' | 'airIndex' | 'name' | 'type' | 'versionType' | 'airSystemName' | 'visible'>;

/** Where the association is stored: in the panel itself for indoor units of another panel, else in one of the gateway's lists. */
export type BindingStore = AirUnit['versionType'];
export const bindingStoreOf = ({ type, versionType }: AssociatedUnit): BindingStore => (type === 'HVAC' ? type : versionType);

/** A panel with its own air system has one unit that stands for all indoor units. */
export const indoorUnitName = ({ name, airIndex }: Partial<AirUnit> & Pick<AirUnit, 'name'>): string =>
  (airIndex === ALL_INDOOR_UNITS ? `${name}(${MessageCatalog.t('page2_txt1')})` : name);

/** The current name of a panel's air unit; undefined if it has no record. Indoor units behind a gateway panel have names of their own. */
export function panelUnitName(records: readonly Pick<DeviceUnit, 'unit' | 'name'>[], airIndex: number, isIndoor: boolean): string | undefined {
  const record = records.find(({ unit }) => unit === airIndex);
  return record && isIndoor ? indoorUnitName({ name: indoorUnitNames(records)(record), airIndex }) : record?.name;
}

const indoorUnit = (btAddr: string, airIndex: number): AssociatedUnit =>
  ({ id: btAddr, airIndex, name: String(airIndex), type: 'HVAC', versionType: 'HVAC', airSystemName: '', visible: true });
const gatewayUnit = (id: number): AssociatedUnit =>
  ({ id, airIndex: 0, name: String(id), type: 'iracc', versionType: 'system1', airSystemName: '', visible: true });
const gatewayUnit2 = (id: number, airSystemName: string): AssociatedUnit =>
  ({ ...gatewayUnit(id), name: `${id}(${airSystemName})`, versionType: 'system2', airSystemName });

const numbers = (units: readonly AssociatedUnit[]): number[] => units.map(({ id }) => Number(id));

interface StoreAccess {
  isThere(): boolean;
  /** The units are named by their numbers. Undefined if the store doesn't answer. */
  read(btAddr: string): Promise<AssociatedUnit[] | undefined>;
  write(btAddr: string, units: readonly AssociatedUnit[]): Promise<unknown>;
}

const stores: Record<BindingStore, StoreAccess> = {
  HVAC: {
    isThere: () => true,
    async read(btAddr) {
      const reported = await ask(btAddr, panelBindings);
      return reported?.bindings.filter(({ type }) => type === BOUND_TO_UNIT).map(({ btAddr: panel, index }) => indoorUnit(panel, index));
    },
    async write(btAddr, units) {
      const others = (await ask(btAddr, panelBindings))?.bindings.filter(({ type }) => type !== BOUND_TO_UNIT);
      return others && write(btAddr, panelBindings, {
        bindings: [...others, ...units.map(({ id, airIndex }) => ({ type: BOUND_TO_UNIT, btAddr: String(id), index: airIndex }))],
      });
    },
  },
  system1: {
    isThere: hasGateway,
    async read(btAddr) {
      const entries = await climateGateway.bindings.read();
      return entries && (entries.findLast(entry => isBindingOf(btAddr, entry))?.iraccIndex ?? []).map(gatewayUnit);
    },
    write: (btAddr, units) => climateGateway.bindings.change(entries => [
      ...entries.filter(entry => !isBindingOf(btAddr, entry)), { type: 'tcMesh', index: 0, mac: bindingMac(btAddr), iraccIndex: numbers(units) },
    ]),
  },
  system2: {
    isThere: () => hasGateway() && hasManyIraccSystems(),
    async read(btAddr) {
      const entries = await climateGateway.bindings2.read();
      return entries?.filter(entry => isBindingOf(btAddr, entry)).flatMap(({ iraccs }) => iraccs.flatMap(({ name, id }) => id.map(one => gatewayUnit2(one, name))));
    },
    write(btAddr, units) {
      const names = [...new Set(units.map(({ airSystemName }) => airSystemName))];
      const iraccs = names.map(name => ({ name, id: numbers(units.filter(({ airSystemName }) => airSystemName === name)) }));
      return climateGateway.bindings2.change(entries => [
        ...entries.filter(entry => !isBindingOf(btAddr, entry)), ...(iraccs.length ? [{ type: 'tcMesh' as const, mac: bindingMac(btAddr), iraccs }] : []),
      ]);
    },
  },
};

export const bindingStores = (): BindingStore[] => (['HVAC', 'system1', 'system2'] as const).filter(store => stores[store].isThere());

export const readAssociatedUnits = (btAddr: string, store: BindingStore): Promise<AssociatedUnit[] | undefined> => stores[store].read(btAddr);

/** Writes to one store after another, up to the first that rejects the change. True if all have accepted it. */
export async function saveAssociatedUnits(btAddr: string, units: readonly AssociatedUnit[], changed: readonly BindingStore[]): Promise<boolean> {
  const isSameMesh = sameMeshCheck();
  let isSaved = true;
  for (const store of changed) {
    isSaved &&= isSameMesh() && !!(await stores[store].write(btAddr, units.filter(unit => bindingStoreOf(unit) === store)));
  }
  events.emit('hvac_bind_iracc', 1);
  return isSaved;
}

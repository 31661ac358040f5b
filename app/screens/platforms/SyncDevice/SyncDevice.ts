import { airEntry, groupEntry, readEntry, unitEntry, WHOLE_PANEL } from '../../../commands/homeKitDevices';
import { AppGlobals } from '../../../core/AppGlobals';
import { readHome } from '../../../core/homeDocuments';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { UnitView } from '../../../core/types/mesh';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { AirUnits, gatewayUnit, type AirTarget } from '../../choice/AirUnits';
import { choiceOf, NO_ROOM, rowsIn, type Choice, type Kind } from '../../choice/rooms';
import { TargetChoice, type ChoiceState } from '../../choice/TargetChoice';
import { keyOf, recordedUnit, type RoomOrGroup, type Target } from '../../choice/targets';

interface SyncDeviceParams {
  /** Entries of the gateway's list. */
  data: readonly string[];
  /** Gets the new ones once the user has confirmed. */
  callback: (entries: string[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SyncDevice: SyncDeviceParams;
  }
}

function entryOf(target: Target | AirTarget): string {
  if ('versionType' in target) return airEntry(target.airSystemName, target.controlId);
  return target.isGroup ? groupEntry(target.controlId) : unitEntry(target.controlId, target.index);
}

function keyOfEntry(entry: string): string {
  const named = readEntry(entry);
  return named ? keyOf(named) : entry;
}

/** Also true while the home's records can't be read, and for entries that only the gateway knows. */
function isInHome(entry: string): boolean {
  const { controlId } = readEntry(entry) ?? {};
  if (typeof controlId === 'string') return cachedCloudUnits()?.ofDevice.has(controlId) ?? true;
  if (controlId !== undefined) return readHome('homeGroup')?.groups.some(({ groupId }) => Number(groupId) === controlId) ?? true;
  const airUnits = entry.startsWith('iraccs_') ? readHome('homeAirSystemDevices')?.airSystems : undefined;
  return airUnits?.some(record => entryOf(gatewayUnit(record)) === entry) ?? true;
}

/** The wall panels of the home, each once. */
const panelChoices = (): Choice[] => [...(cachedCloudUnits()?.ofDevice.values() ?? [])].flatMap(records => {
  const panel = records.find(({ visible, appearanceType }) => visible && appearanceType === AppGlobals.SWITCH_TYPE);
  return panel ? choiceOf({ ...recordedUnit(panel), isGroup: false, index: WHOLE_PANEL }) : [];
});

/** Rows with the same entry in the gateway's list can't be told apart there, so only the first one is offered. */
const once = <Row extends { key: string }>(rows: readonly Row[]): Row[] =>
  rows.filter(({ key }, index) => rows.findIndex(row => row.key === key) === index);

/** The devices that HomeKit shows. */
export class SyncDevice extends TargetChoice<SyncDeviceParams, AirTarget> {
  override readonly title = 'sync_device';
  override readonly kinds: readonly Kind[] = ['light', 'curtain', 'air', 'switch'];
  protected override readonly hasRoomTargets = false;
  override state: ChoiceState<AirTarget> = { ticked: new Set(this.params.data.map(keyOfEntry)), tab: 0 };
  private readonly air = new AirUnits(this, () => void this.show());

  protected override mounted(): void {
    this.air.listen();
    super.mounted();
  }

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return [...super.arrange(rooms), { groupId: NO_ROOM, name: MessageCatalog.t('devices_no_rooms'), sort: -1 }];
  }

  protected override choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<Target | AirTarget>[] {
    const air = [...this.air.choices(), ...this.air.unreachablePanels()].map(row => ({ ...row, members: undefined, key: keyOfEntry(entryOf(row.target)) }));
    return [...super.choices(units, groups), ...once(air), ...panelChoices()];
  }

  confirm(): void {
    const listed = new Set(this.state.rooms!.flatMap(rowsIn).map(({ key }) => key));
    // Entries without a row, such as a lamp whose list has not been loaded, are kept unless they were unticked before.
    const unlisted = this.params.data.filter(entry => {
      const key = keyOfEntry(entry);
      return !listed.has(key) && this.isTicked({ key }) && isInHome(entry);
    });
    this.params.callback([...this.targets.map(entryOf), ...unlisted]);
    this.navigation.goBack();
  }
}

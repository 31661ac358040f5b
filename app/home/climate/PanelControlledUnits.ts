import { AirSystemService } from '../../cloud/services/AirSystemService';
import { AirUtil } from '../../commands/AirUtil';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import type { VendorReply } from '../../core/types/vendor';
import { senderAddress } from '../../mesh/control/sender';
import { BOUND_TO_UNIT, panelBindings } from '../../mesh/frames/airPanels';
import { ANSWER_ACCEPTED } from '../../mesh/frames/setting';

/** Identifies a unit by the panel or air gateway that it is behind, and its number there. */
interface Place {
  behind: string;
  number: number | string;
}

const keyOf = ({ behind, number }: Place): string => `${behind} ${number}`;

/** The air units that wall panels drive. Lists hide them unless the user has enabled the advanced settings. */
export class PanelControlledUnits {
  /** Keys of the units by the source that has reported them. */
  private readonly told = new Map<string, ReadonlySet<string>>();

  get areHidden(): boolean {
    return isUnset(ConfigStore.getValue('advancedSettings'));
  }

  has(behind: string, number: number | string): boolean {
    return this.areHidden && [...this.told.values()].some(keys => keys.has(keyOf({ behind, number })));
  }

  put(teller: string, units: readonly Place[]): void {
    this.told.set(teller, new Set(units.map(keyOf)));
  }

  /** Loads the units behind the home gateway from the server. */
  async read(): Promise<void> {
    if (!this.areHidden) return;
    const { panels } = await AirSystemService.getBindList({});
    if (panels) this.put('server', panels.map(({ airSystemName, airSystemDeviceIndex }) => ({ behind: airSystemName, number: airSystemDeviceIndex })));
  }

  askPanels(): void {
    if (this.areHidden) AirUtil.getAllTCBindControl();
  }

  /** Handles a panel's reply. True if it says which units the panel drives. */
  hear(reply: VendorReply): boolean {
    const answer = panelBindings.read(reply.data);
    // The panel drives other units now. Asking after a rejection as well would repeat forever.
    if (answer?.status === ANSWER_ACCEPTED) this.askPanels();
    if (!answer?.value) return false;
    const bound = answer.value.bindings.filter(({ type }) => type === BOUND_TO_UNIT);
    this.put(senderAddress(reply), bound.map(({ btAddr, index }) => ({ behind: btAddr, number: index })));
    return true;
  }
}

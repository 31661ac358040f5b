import { AirSystemService } from '../../cloud/services/AirSystemService';
import { AirUtil } from '../../commands/AirUtil';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import type { VendorReply } from '../../core/types/vendor';
import { senderAddress } from '../../mesh/control/sender';
import { BOUND_TO_UNIT, panelBindings } from '../../mesh/frames/airPanels';
import { ANSWER_ACCEPTED } from '../../mesh/frames/setting';

/** By the panel or the air gateway that it is behind, and its number there. */
interface Place {
  behind: string;
  number: number | string;
}

const keyOf = ({ behind, number }: Place): string => `${behind} ${number}`;

/** The air units that panels on the wall drive. Lists leave them out, unless the person has asked for the advanced settings. */
export class DrivenUnits {
  /** By who has told of them. */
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

  /** Those behind the home gateway, as the server knows them. */
  async read(): Promise<void> {
    if (!this.areHidden) return;
    const { panels } = await AirSystemService.getBindList({});
    if (panels) this.put('server', panels.map(({ airSystemName, airSystemDeviceIndex }) => ({ behind: airSystemName, number: airSystemDeviceIndex })));
  }

  askPanels(): void {
    if (this.areHidden) AirUtil.getAllTCBindControl();
  }

  /** Whether a panel has told of other units than before. */
  hear(reply: VendorReply): boolean {
    const answer = panelBindings.read(reply.data);
    // It drives others now. One that refuses would be asked for ever.
    if (answer?.status === ANSWER_ACCEPTED) this.askPanels();
    if (!answer?.value) return false;
    const bound = answer.value.bindings.filter(({ type }) => type === BOUND_TO_UNIT);
    this.put(senderAddress(reply), bound.map(({ btAddr, index }) => ({ behind: btAddr, number: index })));
    return true;
  }
}

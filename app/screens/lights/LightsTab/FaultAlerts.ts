import { atEndOf } from '../../../core/lifetimes';
import type { ReplySource } from '../../../core/types/vendor';
import type { LoadFault } from '../../../home/hub/LoadFaults';
import type { LightsTab } from './LightsTab';

/** Interval for removing outdated fault marks from lamps. */
const SWEEP_MS = 15_000;

/** Tells of short circuits while the tab is in front, and marks the lamps until they have been quiet for a while. */
export class FaultAlerts {
  /** The fault that the dialog shows. */
  fault?: LoadFault;

  constructor(private readonly page: LightsTab) {}

  listen(): void {
    const { page } = this;
    const { faults } = page.room;
    page.addCleanup(atEndOf('mesh', faults.forget));
    page.on('hard_fault', reply => page.isInFront && !page.state.sorted && this.take(reply));
    // Another tab has shown the fault to the user; this tab is brought to the front right after this event.
    page.on('hard_fault_info', ({ data, roomId, roomName }) => {
      faults.join(data);
      this.show(roomId, roomName);
    });
  }

  private take(reply: ReplySource): void {
    const fault = this.page.room.faults.take(reply);
    this.mark();
    if (!fault) return;
    this.fault = fault;
    this.page.setState({ dialog: 'loadFault' });
  }

  private mark(): void {
    const { page } = this;
    page.room.redraw();
    if (!page.room.faults.records.length || page.isPending('faultSweep')) return;
    page.after('faultSweep', SWEEP_MS, () => {
      page.room.faults.forgetQuiet();
      this.mark();
    });
  }

  /** "Confirm": leads to the lamp. */
  follow(): void {
    const { fault, page } = this;
    page.closeDialog();
    if (!fault) return;
    page.room.faults.keepMark();
    // The page of a room may cover the tab.
    if (!page.isFocused) page.navigation.navigate('Main');
    this.show(fault.hardRoomId, fault.hardRoomName);
    page.room.reload();
  }

  private show(groupId: number, name: string): void {
    const { page } = this;
    page.sorting.stop();
    page.setState({ tabIndex: 0 });
    page.room.choose({ groupId, name });
    this.mark();
  }
}
